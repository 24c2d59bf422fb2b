import { spawn } from 'node:child_process'
import { once } from 'node:events'
import path from 'node:path'
import { createInterface } from 'node:readline'
import { expect, test } from 'vitest'

/** An instance that says whether it has the lock, and when a later one starts. It runs until its input ends. */
function start(lock: string, goesOn = true) {
  const module = path.join(import.meta.dirname, 'singleInstance.ts')
  const script = `import { lockSingleInstance } from ${JSON.stringify(module)}
    const hear = () => (console.log('heard'), ${goesOn})
    console.log(await lockSingleInstance(${JSON.stringify(lock)}, hear))
    process.stdin.resume()`
  const { stdin, stdout } = spawn(process.execPath, ['--input-type=module', '--eval', script])
  const lines = createInterface(stdout)
  return { end: () => stdin.end(), says: async () => (await once(lines, 'line'))[0] }
}

test.each([
  [true, 'false'],
  [false, 'true']
])(
  'a later start gives way to an instance that goes on (%s), or waits for its end',
  async (goesOn, answer) => {
    const lock = `${import.meta.filename}-${process.pid}-${goesOn}`
    const first = start(lock, goesOn)
    expect(await first.says()).toBe('true')
    const second = start(lock)
    const secondSays = second.says()
    expect(await first.says()).toBe('heard')
    first.end()
    expect(await secondSays).toBe(answer)
    second.end()
  }
)
