/** How a window reaches a long task of the main process: a conversion, a publication. */
export interface MainTask<Outcome> {
  /** Gives the task's identifier. */
  create(): Promise<string>
  start(taskId: string): void
  /** Resolves when the task has settled, also as failed or cancelled. */
  poll(taskId: string, onProgress: (progress: number) => void): Promise<Outcome>
  end(taskId: string): void
}

interface Follower {
  /** From here on the task can be cancelled. What this throws keeps it from starting. */
  onCreated(taskId: string): void
  /** 0 to 100. */
  onProgress(progress: number): void
}

/** The main process holds a task and its scratch files until it is ended, so that is done in every case. */
export async function runTask<Outcome>(task: MainTask<Outcome>, { onCreated, onProgress }: Follower) {
  const taskId = await task.create()
  try {
    onCreated(taskId)
    task.start(taskId)
    return await task.poll(taskId, onProgress)
  } finally {
    task.end(taskId)
  }
}
