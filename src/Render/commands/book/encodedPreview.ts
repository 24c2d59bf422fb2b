import { encodedPageScript } from '@share/codec/encodedPage.ts'
import { renderResourcePath } from '@share/paths/renderResourcePath.ts'
import { store } from '@render/store/index.ts'
import { fs, path } from '@render/commonUtils/hostServices.ts'

/** The protected preview shows the first protected page and the two after it. */
const PREVIEWED_PAGES = 3

/** Any other picture stays plain, so that no script is ever written over a picture. */
const PICTURE = /\.(jpg|png)$/i

const scriptOf = (picture: string) => picture.replace(PICTURE, '.js')

/** Pages in high-definition text are never encoded. */
const previewedPages = (firstPage: number) =>
  store.Main.leafcast_pages
    .map((page, index) => ({ page, pageNumber: index + 1 }))
    .filter(({ pageNumber }) => pageNumber >= firstPage && pageNumber < firstPage + PREVIEWED_PAGES)
    .filter(({ page }) => page.n === undefined)

/** Writes the scripts of the previewed pages beside their pictures. A page that fails is passed over. */
export async function toBase64Js(firstPage: number, randomString: string) {
  // Pages that look the same share one picture, whose script then stands for them all.
  const scripts = new Map<string, string[]>()
  for (const { page, pageNumber } of previewedPages(firstPage)) {
    const write = async (kind: 'thumb' | 'page', picture: string) => {
      if (!PICTURE.test(picture)) return
      const place = path.join(renderResourcePath.PROJECT_DIR, picture)
      const script = encodedPageScript(kind, pageNumber, await fs.readFile(place), randomString)
      scripts.set(picture, [...(scripts.get(picture) ?? []), script])
      await fs.writeFile(scriptOf(place), scripts.get(picture)!.join('\n'))
    }
    try {
      await write('thumb', page.t)
      await write('page', page.l)
    } catch (error) {
      console.error(`ERROR IN FUNCTION TO_BASE64_JS AND DETAIL: ${(error as Error).message}`)
    }
  }
}

/** Lets the previewed pages name those scripts, and remember how their pictures were called. */
export function dealPagesArr(firstPage: number) {
  for (const { page } of previewedPages(firstPage)) {
    const { l, t } = page
    Object.assign(page, {
      lS: PICTURE.exec(l)?.[0],
      tS: PICTURE.exec(t)?.[0],
      l: scriptOf(l),
      t: scriptOf(t)
    })
  }
  return store.Main.leafcast_pages
}

/** Gives those pages the names of their pictures back. */
export function restorePagesArr() {
  for (const page of store.Main.leafcast_pages) {
    if (page.lS) page.l = page.l.replace(/\.js$/, page.lS)
    if (page.tS) page.t = page.t.replace(/\.js$/, page.tS)
    delete page.lS
    delete page.tS
  }
  return store.Main.leafcast_pages
}
