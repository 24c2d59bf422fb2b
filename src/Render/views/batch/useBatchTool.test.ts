// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import '@render/testing/host.ts'
import { getStoreData } from '@render/commonUtils/storeData.ts'
import { store } from '@render/store/index.ts'
import { lastPublishParams } from './useBatchTool.ts'

vi.mock('@render/commonUtils/storeData.ts')

test.each([
  ['is there', import.meta.filename, import.meta.filename],
  ['has gone', `${import.meta.filename}.ico`, undefined]
])("the next batch of programs, when the last one's icon %s", async (_what, ico, used) => {
  store.Home.userPreferences.output = true
  vi.mocked(getStoreData).mockResolvedValue({ type: 'exe', Title: 'Sales', ico })
  expect(await lastPublishParams('exe')).toEqual({ type: 'exe', Title: 'Sales', ico: used })
})

test.each([
  ['html', true, { htmlTitle: 'Sales', customHTMLTitle: true }, { customHTMLTitle: false }],
  ['plugin', true, { isPressTitle: 'Sales', customWordPressTitle: true }, { customWordPressTitle: false }],
  ['plugin', false, { htmlTitle: 'Sales' }, { htmlTitle: '' }],
  ['app', true, { htmlTitle: 'Sales' }, { htmlTitle: 'Sales' }],
  ['app', false, { htmlTitle: 'Sales' }, { htmlTitle: '' }],
  ['exe', false, { Title: 'Sales' }, { Title: '' }]
])(
  'the next batch as %s has the titles that its settings show, output settings remembered: %s',
  async (type, isRemembering, last, next) => {
    store.Home.userPreferences.output = isRemembering
    vi.mocked(getStoreData).mockResolvedValue({ type, ...last })
    expect(await lastPublishParams(type)).toMatchObject(next)
  }
)
