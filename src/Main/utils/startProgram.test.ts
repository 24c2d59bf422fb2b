import { mkdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import { useScratchFolders } from '../testing/systemFolders.ts'
import { startProgram } from './startProgram.ts'

const root = useScratchFolders()

function script(source: string) {
  const file = path.join(root, 'tools', 'helper.exe')
  mkdirSync(path.dirname(file), { recursive: true })
  writeFileSync(path.join(root, 'tools', 'package.json'), '{"type":"commonjs"}')
  writeFileSync(file, source)
  return file
}

test('a script named like a program runs, and its arguments reach it unchanged', async () => {
  const helper = script(
    '#!/usr/bin/env node\nconsole.log(JSON.stringify(process.argv.slice(2))); process.exitCode = 7'
  )
  const args = ['a b', '$(touch x)', '"; rm', 'Bücher']
  const result = await startProgram(helper, args).finished
  expect(JSON.parse(result.output)).toEqual(args)
  expect(result.code).toBe(7)
})

test('hidden arguments reach a script, and stand in no list of running programs', async () => {
  const helper = script(`
    const { execFileSync } = require('node:child_process')
    const seen = require('node:fs').readFileSync('/proc/self/cmdline', 'utf8') + execFileSync('env')
    console.log(process.argv[3], seen.includes(__filename), seen.includes(process.argv[3]))`)
  const { output } = await startProgram(helper, ['-password', 'secret1'], { hidesArguments: true }).finished
  expect(output).toBe('secret1 true false\n')
})

test('a native program runs as it is; a missing one is reported', async () => {
  expect((await startProgram(process.execPath, ['-p', '1+1']).finished).output.trim()).toBe('2')
  await expect(startProgram(path.join(root, 'no-such-tool'), []).finished).rejects.toThrow('no-such-tool')
})

test('a cancel ends the program and what it has started', async () => {
  // The second process shares the output, which closes only when both are gone.
  const helper = script(`
    const wait = 'setInterval(() => {}, 1000)'
    require('node:child_process').spawn(process.execPath, ['-e', wait], { stdio: 'inherit' })
    console.log('started')
    setInterval(() => {}, 1000)`)
  const program = startProgram(helper, [], { onOutput: () => program.cancel() })
  expect((await program.finished).code).toBeNull()
})
