import { mkdirSync } from 'node:fs'
import path from 'node:path'
import { buildSync } from 'esbuild'
import { expect, test } from 'vitest'
import { useScratchFolders } from '../testing/systemFolders.ts'
import { diskPlugin, fontPlugin, loadNativeModules } from './index.ts'

const root = useScratchFolders()

test('the modules load although they are scripts, and tell of this machine', async () => {
  const folder = path.join(root, 'node/base/x64')
  mkdirSync(folder, { recursive: true })
  for (const name of ['diskusage', 'fontmanager']) {
    buildSync({
      entryPoints: [`src/tools/native/${name}.ts`],
      outfile: path.join(folder, `${name}.node`),
      platform: 'node',
      format: 'cjs'
    })
  }
  loadNativeModules(root)
  const { available, total } = diskPlugin!.getDiskUsage('/')
  expect(available).toBeGreaterThan(0)
  expect(total).toBeGreaterThan(available)
  const fonts = await new Promise((resolve) => fontPlugin!.getAvailableFonts(resolve))
  expect(fonts).toContainEqual(
    expect.objectContaining({ family: expect.any(String), path: expect.any(String) })
  )
})
