import os from 'node:os'
import path from 'node:path'
import { expect, test, vi } from 'vitest'
import { getDiskSize } from './systemInfo.ts'

const getDiskUsage = vi.hoisted(() => vi.fn())
vi.mock('../add-on/index.ts', () => ({ diskPlugin: { getDiskUsage } }))

test.each(['', 'not made/yet'])('free space is asked of the disk that holds the folder "%s"', (below) => {
  getDiskSize(path.join(os.tmpdir(), below))
  expect(getDiskUsage).toHaveBeenLastCalledWith(os.tmpdir())
})
