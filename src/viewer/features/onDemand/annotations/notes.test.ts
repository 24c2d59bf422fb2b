import { beforeEach, expect, it, vi } from 'vitest'
import { isOnNote, type Note } from './Note.ts'
import { NoteBook } from './NoteBook.ts'

const line: Note = { kind: 'brush', colour: '#f00', size: 0.01, points: [0.1, 0.1, 0.2, 0.1] }
const box: Note = { kind: 'rectangle', colour: '#f00', size: 0.01, points: [0.5, 0.5, 0.3, 0.7] }
const stored = new Map<string, string>()
let isFull = false

beforeEach(() => {
  stored.clear()
  isFull = false
  vi.stubGlobal('localStorage', {
    getItem: (name: string) => stored.get(name) ?? null,
    setItem: (name: string, value: string) => {
      if (isFull) throw new Error('full')
      stored.set(name, value)
    }
  })
})

it('takes notes back and puts them on again, and has them the next time', () => {
  const book = new NoteBook('notes')
  book.change(2, [line])
  book.change(2, [line, box])
  book.undo()
  expect(book.on(2)).toEqual([line])
  expect(new NoteBook('notes').on(2)).toEqual([line])
  book.redo()
  expect(book.on(2)).toEqual([line, box])
  book.undo()
  book.change(3, [box])
  expect(book.canRedo).toBe(false)
})

it('says when the browser has no room, and starts anew from damaged notes', () => {
  isFull = true
  expect(new NoteBook('notes').change(1, [line])).toBe(false)
  stored.set('notes', '{"1":')
  expect(new NoteBook('notes').isEmpty).toBe(true)
})

it('finds the note under the eraser', () => {
  expect(isOnNote(line, 0.19, 0.11, 0.02)).toBe(true)
  expect(isOnNote(line, 0.3, 0.1, 0.02)).toBe(false)
  expect(isOnNote(box, 0.4, 0.6, 0.01)).toBe(true)
  expect(isOnNote(box, 0.2, 0.6, 0.01)).toBe(false)
})

it('breaks a text at the edge of the paper, also for the eraser', () => {
  const context = { measureText: (line: string) => ({ width: line.length / 2 }) }
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => context }) })
  const text: Note = {
    ...line,
    kind: 'text',
    size: 0.05,
    points: [0.5, 0.5],
    text: 'twenty letters in each line of it'
  }
  expect(isOnNote(text, 0.6, 0.6, 0.01)).toBe(true)
  expect(isOnNote(text, 0.6, 0.7, 0.01)).toBe(false)
})
