import { expect, test } from 'vitest'
import { RenderResourcePath } from './renderResourcePath.ts'

test('the working book lies below the temporary folder, another book where it is told', () => {
  const places = new RenderResourcePath()
  places.TEMP_PATH = '/tmp/'
  expect(places.INDEX_HTML_PATH).toBe('/tmp/com.brightmoss.newfolionix/project/index.html')
  expect(new RenderResourcePath('/books/a').FILES_EXTFILE_DIR).toBe('/books/a/files/extfile')
  expect(new RenderResourcePath('D:\\books').INDEX_HTML_PATH).toBe('D:\\books\\index.html')
})
