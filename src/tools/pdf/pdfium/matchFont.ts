import { execFileSync } from 'node:child_process'
import { MessageChannel, type MessagePort, receiveMessageOnPort } from 'node:worker_threads'

// Starting a program from a process that holds large pictures costs far more than the program itself, and all threads
// need the same fonts. So they ask the main thread, which asks fontconfig once.

interface FontMatch {
  path: string
  index: number
  families: string[]
  languages: string[]
}

/** A thread's line to the main thread. It waits for each answer, since PDFium can't be put off. */
export interface FontLine {
  port: MessagePort
  answered: Int32Array
}

const known = new Map<string, FontMatch | null>()
let line: FontLine | undefined

/** Has fontconfig pick a font; null on a system without it. */
export function matchFont(family: string, wishes: string) {
  const pattern = family.replace(/[\\:,-]/g, '\\$&') + wishes
  return line ? askMainThread(line, pattern) : askFontconfig(pattern)
}

/** In the main thread. The line ends with the thread that is given it. */
export function openFontLine(): FontLine {
  const { port1, port2 } = new MessageChannel()
  const answered = new Int32Array(new SharedArrayBuffer(4))
  port1.on('message', (pattern: string) => {
    port1.postMessage(askFontconfig(pattern))
    Atomics.store(answered, 0, 1)
    Atomics.notify(answered, 0)
  })
  return { port: port2, answered }
}

export function useFontLine(given: FontLine) {
  line = given
}

function askMainThread({ port, answered }: FontLine, pattern: string): FontMatch | null {
  Atomics.store(answered, 0, 0)
  port.postMessage(pattern)
  // The call to wake up for the answer before may come late.
  while (!Atomics.load(answered, 0)) Atomics.wait(answered, 0, 0)
  return receiveMessageOnPort(port)!.message
}

function askFontconfig(pattern: string) {
  if (!known.has(pattern)) known.set(pattern, runMatch(pattern))
  return known.get(pattern)!
}

function runMatch(pattern: string): FontMatch | null {
  try {
    const [path, index, families, languages] = execFileSync(
      'fc-match',
      ['-f', '%{file}\t%{index}\t%{family}\t%{lang}', pattern],
      { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }
    ).split('\t')
    return {
      path,
      index: Number(index) & 0xffff,
      families: families.split(','),
      languages: languages.split('|')
    }
  } catch {
    return null
  }
}
