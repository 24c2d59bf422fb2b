import { remember, remembered } from '@viewer/book/storage.ts'
import type { Note } from './Note.ts'

interface Step {
  page: number
  before: Note[]
  after: Note[]
}

/** The reader's notes on all pages of one book, with a way back and forward. */
export class NoteBook {
  private readonly pages: Record<number, Note[]>
  private done: Step[] = []
  private undone: Step[] = []

  constructor(private readonly name: string) {
    this.pages = read(name)
  }

  get isEmpty() {
    return Object.values(this.pages).every((notes) => !notes.length)
  }

  on(page: number): Note[] {
    return this.pages[page] ?? []
  }

  /** Replaces a page's notes. False when the browser has no room for them. */
  change(page: number, after: Note[]): boolean {
    this.done.push({ page, before: this.on(page), after })
    this.undone = []
    return this.put(page, after)
  }

  undo() {
    const step = this.done.pop()
    if (step) this.put(step.page, step.before)
    if (step) this.undone.push(step)
  }

  redo() {
    const step = this.undone.pop()
    if (step) this.put(step.page, step.after)
    if (step) this.done.push(step)
  }

  get canUndo() {
    return this.done.length > 0
  }

  get canRedo() {
    return this.undone.length > 0
  }

  private put(page: number, notes: Note[]): boolean {
    this.pages[page] = notes
    return remember(this.name, JSON.stringify(this.pages))
  }
}

function read(name: string): Record<number, Note[]> {
  try {
    return JSON.parse(remembered(name)) ?? {}
  } catch {
    return {}
  }
}
