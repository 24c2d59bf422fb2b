import { readFile } from 'node:fs/promises'
import path from 'node:path'
import { XMLParser } from 'fast-xml-parser'
import type { OutlineEntry } from '@share/book/blocks.ts'
import { errorText } from '../convertErrors.ts'

interface LibraryItems {
  pageWidth: string
  pageHeight: string
  link: string
  ols: string
}

/** Page size, links and outline, as the inner library leaves them beside its images. */
export async function readXml(tempPath: string, isGetOls: boolean) {
  const text = await readFile(path.join(tempPath, 'FXMLSTR.xml'), 'utf8').catch((error) => {
    throw new Error(`${errorText(error)} FXMLSTR Error`)
  })
  const { pageWidth, pageHeight, link, ols } = parseItems(text)
  const links = link ? JSON.parse(link) : {}
  const outline: OutlineEntry[] = isGetOls && ols ? JSON.parse(ols) : []
  return {
    size: { width: Number(pageWidth), height: Number(pageHeight) },
    ols: outline,
    pageEditor: Object.keys(links).length ? links : { setting: {}, pageAnnos: [] }
  }
}

function parseItems(text: string) {
  const parser = new XMLParser({ parseTagValue: false, trimValues: false })
  const items = parser.parse(text, true).Items ?? {}
  const firstText = (name: keyof LibraryItems) => {
    const value: unknown = [items[name]].flat()[0]
    if (typeof value !== 'string') throw new Error(`FXMLSTR.xml has no text for "${name}".`)
    return value
  }
  return {
    pageWidth: firstText('pageWidth'),
    pageHeight: firstText('pageHeight'),
    link: firstText('link'),
    ols: firstText('ols')
  }
}
