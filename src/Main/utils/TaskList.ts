interface Task {
  readonly taskId: string
  status: string
  progress: number
}

const FINAL = ['success', 'fail', 'cancel']

/** Long-running tasks that a window creates, follows by their identifiers and releases at last. */
export class TaskList<Kind extends Task> {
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

  getTaskProgress(taskId: string) {
    return this.foundTask(taskId)?.progress
  }

  get allTaskFinish() {
    return this.taskList.every(({ status }) => FINAL.includes(status))
  }

  get someTaskFail() {
    return this.taskList.some(({ status }) => status === 'fail')
  }

  get allTaskSuccess() {
    return this.taskList.every(({ status }) => status === 'success')
  }
}
