import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'
import { testChannels } from '../testing/channels.ts'
import { useScratchFolders } from '../testing/systemFolders.ts'
import { addLoggerListener, logger, recreateLogger } from './index.ts'

const root = useScratchFolders()

test('the log rolls over at 2 MB and keeps five backups', () => {
  const file = path.join(root, 'log', 'div2odov.log')
  recreateLogger(file)
  const line = 'x'.repeat(512 * 1024)
  for (let entry = 0; entry < 30; entry++) logger.info(entry, line)
  expect(readdirSync(path.dirname(file)).sort()).toEqual([
    'div2odov.1.log',
    'div2odov.2.log',
    'div2odov.3.log',
    'div2odov.4.log',
    'div2odov.5.log',
    'div2odov.log'
  ])
  expect(readFileSync(file, 'utf8')).toContain('[INFO] 29 x')
})

test('loggers handed out earlier follow, and an error shows no more than its message and place', () => {
  const file = path.join(root, 'second.log')
  const earlier = recreateLogger(path.join(root, 'first.log'))
  recreateLogger(file)
  earlier.error('UPLOAD FAIL:', Object.assign(new Error('refused'), { token: 'abc123' }))
  const text = readFileSync(file, 'utf8')
  expect(text).toMatch(/\[ERROR\] UPLOAD FAIL: Error: refused\n/)
  expect(text).not.toContain('abc123')
})

test("a window's line holds what the window sent, and nothing else", async () => {
  const file = path.join(root, 'window.log')
  recreateLogger(file)
  const { channels, ask } = testChannels()
  addLoggerListener(channels)
  await ask('WRITE_LOGGER', 'opened')
  await ask('WRITE_LOGGER', 'render catch:', 'error', 'out of order')
  const lines = readFileSync(file, 'utf8').trimEnd().split('\n')
  expect(lines.map((line) => line.replace(/^.*?(?=\[(INFO|ERROR))/, ''))).toEqual([
    '[INFO] opened',
    '[ERROR] render catch: out of order'
  ])
})
