import { sleep } from './sleep.ts'

export interface TaskState {
  status: string
  /** 0 to 100. */
  progress: number
}

const FINAL_STATUSES = ['success', 'fail', 'cancel']

/** How a window reaches a long task of the main process: a conversion, a publication. */
export interface MainTask<State extends TaskState> {
  /** Gives the task's identifier. */
  create(): Promise<string>
  start(taskId: string): void
  getState(taskId: string): Promise<State>
  /** Milliseconds between an answer and the next question. */
  pollInterval: number
  end(taskId: string): void
}

interface Follower {
  /** From here on the task can be cancelled. What this throws keeps it from starting. */
  onCreated(taskId: string): void
  /** 0 to 100. */
  onProgress(progress: number): void
}

/**
 * Gives the task's last state, also a failed or cancelled one. The main process holds a task and its scratch files
 * until it is ended, so that is done in every case.
 */
export async function runTask<State extends TaskState>(
  task: MainTask<State>,
  { onCreated, onProgress }: Follower
) {
  const taskId = await task.create()
  try {
    onCreated(taskId)
    task.start(taskId)
    for (;;) {
      const state = await task.getState(taskId)
      if (FINAL_STATUSES.includes(state.status)) return state
      onProgress(state.progress)
      await sleep(task.pollInterval)
    }
  } finally {
    task.end(taskId)
  }
}
