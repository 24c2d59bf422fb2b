/** What Windows shows of a program: its icon and its version. */
import { Data, NtExecutable, NtExecutableResource, Resource } from 'resedit'

type Entries = NtExecutableResource['entries']
type Picture = Data.IconItem | Data.RawIconItem

const ENGLISH = { lang: 1033, codepage: 1200 }
/** An icon replaces only one of the same name and language. */
const ICON = { name: 'MAINICON', language: 0 }

function withResources(program: Uint8Array, edit: (entries: Entries) => void) {
  const exe = NtExecutable.from(program)
  const resources = NtExecutableResource.from(exe)
  edit(resources.entries)
  resources.outputResource(exe)
  return Buffer.from(exe.generate())
}

interface Version {
  file: string
  product: string
  texts: Record<string, string>
}

export const withVersion = (program: Uint8Array, { file, product, texts }: Version) =>
  withResources(program, (entries) => {
    const info = Resource.VersionInfo.createEmpty()
    info.lang = ENGLISH.lang
    info.setFileVersion(file, ENGLISH.lang)
    info.setProductVersion(product, ENGLISH.lang)
    // The numbers have four parts of 16 bits; the texts keep what was typed.
    info.setStringValues(ENGLISH, { ...texts, FileVersion: file, ProductVersion: product })
    info.outputToResourceEntries(entries)
  })

export const withIcon = (program: Uint8Array, pictures: Picture[]) =>
  withResources(program, (entries) =>
    Resource.IconGroupEntry.replaceIconsForResource(entries, ICON.name, ICON.language, pictures)
  )

export function picturesOfIcon(ico: Uint8Array): Picture[] {
  try {
    const { icons } = Data.IconFile.from(ico)
    if (icons.length) return icons.map(({ data }) => data)
  } catch {
    // Most files that are no icons just hold no pictures.
  }
  throw new Error('The chosen icon is no ICO file.')
}

export const pictureOfPng = (png: Buffer): Picture =>
  Data.RawIconItem.from(png, png.readUInt32BE(16), png.readUInt32BE(20), 32)
