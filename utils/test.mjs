/** `npm test`: all three editions built, types, lint, formatting, and every test, those of the whole program included. */
import { spawn, spawnSync } from 'node:child_process'
import { readFileSync, rmSync } from 'node:fs'
import path from 'node:path'
import { NODE, ROOT, build, setUp } from './setUp.mjs'

const REPORT = path.join(ROOT, 'node_modules/.cache/test-report.json')

setUp({ virtualDisplay: true, tests: true })
for (const edition of ['base', 'pro', 'corp']) build(edition)

const checks = await Promise.all([
  check('Types', 'vue-tsc', '--noEmit'),
  check('Lint', 'eslint', '.'),
  check('Formatting', 'prettier', '--check', '--cache', '.')
])
const tests = runTests()
const passed = tests.passed + checks.filter(Boolean).length
const failed = tests.failed + checks.filter((isGood) => !isGood).length
console.log(`\n${passed} passed, ${failed} failed`)
process.exit(failed ? 1 : 0)

/** Says whether the check has found nothing. */
function check(name, program, ...args) {
  return new Promise((resolve) => {
    const child = spawn(NODE, [bin(program), ...args], { cwd: ROOT })
    let output = ''
    child.stdout.on('data', (text) => (output += text))
    child.stderr.on('data', (text) => (output += text))
    child.on('close', (code) => {
      console.log(code === 0 ? `${name}: good` : `${name}:\n${output}`)
      resolve(code === 0)
    })
  })
}

function runTests() {
  rmSync(REPORT, { force: true })
  const { status } = spawnSync(
    NODE,
    [bin('vitest'), 'run', '--reporter=default', '--reporter=json', `--outputFile.json=${REPORT}`],
    { cwd: ROOT, stdio: 'inherit' }
  )
  const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(REPORT, 'utf8'))
  // A test file that can't be loaded has no tests to count.
  return { passed: numPassedTests, failed: numFailedTests || Number(status !== 0) }
}

function bin(program) {
  return path.join(ROOT, 'node_modules/.bin', program)
}
