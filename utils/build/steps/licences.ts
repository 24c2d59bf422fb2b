import { appendFile, readdir, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { Metafile } from 'esbuild'
import type { BuildContext } from '../context.ts'

/** Every book has this script and no reader loads it, so the texts in it hold no page up. */
const CARRIER = 'javascript/pdf.sandbox.js'

const HEAD = `Folionix passes on the work of others, under the licences below.

The sources of what is under the GNU General Public License or the GNU Lesser General Public License:

eSpeak NG      https://github.com/espeak-ng/espeak-ng
               built from the branch "fork" of https://github.com/echogarden-project/espeak-ng,
               as node_modules/@echogarden/espeak-ng-emscripten/README.md tells
LAME           https://lame.sourceforge.io
               built by https://github.com/arseneyr/wasm-media-encoders
libvips, and   https://github.com/libvips/libvips
its libraries  built by https://github.com/lovell/sharp-libvips, which names the sources of each

Our speech programs, Win_TTS.exe and Text2Audio.exe in resources/resources/voice, load eSpeak NG. So they are under the
GNU General Public License, too, version 3 or any later one, and come without any warranty. Their sources lie beside
them in the folder "source", where "npm install" and "npm run build" make both anew. The copies there are offered under
this licence, also those of files that other parts of Folionix use. Nothing else of ours is under it, and no published
book is, with or without a spoken voice.

Every published book brings the texts for what is in it along, behind the code of ${CARRIER}.
`

const PACKAGE = /^.*[\\/]node_modules[\\/]((?:@[^\\/]+[\\/])?[^\\/.@][^\\/]*)/
const OWN_TEXTS = /^(licen[cs]e|copying|notice)/i
const SYSTEM = /-(linux|linuxmusl|darwin|win32)-\w+$/

/** The files that esbuild has made bundles from. */
export const filesOf = (bundles: { metafile: Metafile }[]) =>
  bundles.flatMap(({ metafile }) => Object.keys(metafile.inputs))

/**
 * Bundlers drop the texts that the packages' licences ask to be passed on. Both lists name the files that others have
 * written, for what is in every book, and for all the rest.
 */
export async function writeLicences(
  { root, outDir, resourcesDir }: BuildContext,
  inBooks: string[],
  others: string[]
) {
  await writeFile(
    path.join(outDir, 'LICENSES.txt'),
    `${HEAD}\n${await licencesOf(root, [...inBooks, ...others])}`
  )
  const texts = (await licencesOf(root, inBooks)).replaceAll('*/', '* /')
  await appendFile(path.join(resourcesDir, 'staticResource', CARRIER), `/*\n${texts}*/\n`)
}

/** The texts of all packages that these files come from, each once. */
async function licencesOf(root: string, files: string[]) {
  const folders = new Map(
    files.flatMap((file) => {
      const [folder, name] = PACKAGE.exec(path.resolve(file)) ?? []
      return folder ? [[folder, name.replace('\\', '/')] as const] : []
    })
  )
  const holders = new Map<string, Set<string>>()
  for (const [folder, name] of [...folders].sort(([, a], [, b]) => (a < b ? -1 : 1))) {
    const text = await licenceOf(root, folder, name)
    // Whoever asks for the sources needs those of this version.
    const { version } = JSON.parse(await readFile(path.join(folder, 'package.json'), 'utf8'))
    holders.set(text, (holders.get(text) ?? new Set()).add(`${name} ${version}`))
  }
  const line = '='.repeat(80)
  return [...holders]
    .map(([text, names]) => `${line}\n${[...names].join(', ')}\n${line}\n\n${text}\n`)
    .join('\n')
}

/** What packages leave out lies in our resources, above all the texts of what is compiled into them. */
async function licenceOf(root: string, folder: string, name: string) {
  const own = (await readdir(folder)).filter((file) => OWN_TEXTS.test(file)).sort()
  const further = path.join(root, 'resources/licences', `${name.replace(SYSTEM, '')}.txt`)
  const texts = await Promise.all([
    ...own.map((file) => readFile(path.join(folder, file), 'utf8')),
    readFile(further, 'utf8').catch(() => '')
  ])
  const text = texts.map((text) => text.replaceAll('\r', '').trim()).filter(Boolean)
  if (!text.length) throw new Error(`The package ${name} has no licence text. It belongs into ${further}.`)
  return text.join('\n\n')
}
