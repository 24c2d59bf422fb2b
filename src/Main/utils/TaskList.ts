/** Long-running tasks that a window creates, follows by their identifiers and releases at last. */
export class TaskList<Kind extends { readonly taskId: string }> {
  readonly taskList: Kind[] = []

  addTask(task: Kind) {
    this.taskList.push(task)
  }

  foundTaskIndex(taskId: string) {
    return this.taskList.findIndex((task) => task.taskId === taskId)
  }

  foundTask(taskId: string) {
    return this.taskList.find((task) => task.taskId === taskId)
  }

  removeTask(taskId: string) {
    const index = this.foundTaskIndex(taskId)
    if (index >= 0) this.taskList.splice(index, 1)
  }
}
