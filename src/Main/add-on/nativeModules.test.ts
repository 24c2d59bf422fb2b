import { mkdirSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { buildSync } from 'esbuild'
import { expect, test } from 'vitest'
import { useScratchFolders } from '../testing/systemFolders.ts'
import { fontPlugin, getDiskSize, loadNativeModules } from './index.ts'

const root = useScratchFolders()
const folder = path.join(root, 'node/base/x64')
mkdirSync(folder, { recursive: true })

test('the modules load although they are scripts, and tell of this machine', async () => {
  for (const name of ['diskusage', 'fontmanager']) {
    buildSync({
      entryPoints: [`src/tools/native/${name}.ts`],
      outfile: path.join(folder, `${name}.node`),
      platform: 'node',
      format: 'cjs'
    })
  }
  loadNativeModules(root)
  const { available, total } = getDiskSize('/')
  expect(available).toBeGreaterThan(0)
  expect(total).toBeGreaterThan(available)
  const fonts = await new Promise((resolve) => fontPlugin!.getAvailableFonts(resolve))
  expect(fonts).toContainEqual(
    expect.objectContaining({ family: expect.any(String), path: expect.any(String) })
  )
})

test.each(['', 'not made/yet'])('free space is asked of the disk that holds the folder "%s"', (below) => {
  writeFileSync(path.join(folder, 'diskusage.node'), 'exports.getDiskUsage = (drive) => drive')
  loadNativeModules(root)
  expect(getDiskSize(path.join(os.tmpdir(), below))).toBe(os.tmpdir())
})
