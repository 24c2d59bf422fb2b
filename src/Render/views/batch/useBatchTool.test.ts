// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import '@render/testing/host.ts'
import { getStoreData } from '@render/commonUtils/storeData.ts'
import { lastPublishParams } from './useBatchTool.ts'

vi.mock('@render/commonUtils/storeData.ts')

test.each([
  ['is there', import.meta.filename, import.meta.filename],
  ['has gone', `${import.meta.filename}.ico`, undefined]
])("the next batch of programs, when the last one's icon %s", async (_what, ico, used) => {
  vi.mocked(getStoreData).mockResolvedValue({ type: 'exe', Title: 'Sales', ico })
  expect(await lastPublishParams('exe')).toEqual({ type: 'exe', Title: 'Sales', ico: used })
})
