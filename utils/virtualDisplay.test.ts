import { spawnSync } from 'node:child_process'
import { expect, onTestFinished, test } from 'vitest'
import { startVirtualDisplay } from './virtualDisplay.mjs'

test('only who has its key reaches the screen', async () => {
  const { env, stop } = await startVirtualDisplay({ width: 640, height: 480 })
  onTestFinished(() => void stop())
  const sizeFor = (settings: NodeJS.ProcessEnv) =>
    spawnSync('xdotool', ['getdisplaygeometry'], { env: { PATH: process.env.PATH, ...settings } }).stdout
  expect(String(sizeFor(env))).toBe('640 480\n')
  expect(String(sizeFor({ DISPLAY: env.DISPLAY }))).toBe('')
})
