import { readFile } from 'node:fs/promises'
import path from 'node:path'
import { toFileProtocolPath } from '@share/misc/addresses.ts'
import type { SystemFontInfo } from '@share/moduleTypes/editor.ts'
import { fontPlugin } from '../add-on/index.ts'
import { FILE_PATH, PUBLIC_PATH } from '../filePath/index.ts'
import { logger } from '../logger/index.ts'
import { FsUtils, startProgram } from '../utils/index.ts'

/** The installed font families, from the font tool or else from the native module. */
export async function getSystemFonts(): Promise<SystemFontInfo[]> {
  try {
    const fonts = fontsDuplicateRemoval(await getSystemFontByExe())
    logger.info('EDITOR_GET_OS_FONT_LIST success, use exe -----')
    return fonts
  } catch (error) {
    logger.error((error as Error).message)
  }
  try {
    return fontsDuplicateRemoval(await getSystemFontByNativeModule())
  } catch (error) {
    logger.error(`Both methods failed to load fonts${(error as Error).message}`)
    throw error
  }
}

async function getSystemFontByExe(): Promise<SystemFontInfo[]> {
  const output = FILE_PATH().EXEFONT_JSON
  const cwd = path.join(PUBLIC_PATH, 'font')
  const { code } = await startProgram(path.join(cwd, 'FontManager.exe'), [output], { cwd }).finished.catch(
    () => {
      throw new Error('fail to create porcess to load system fonts')
    }
  )
  if (!(await FsUtils.ISEXIS_FILE(output))) throw new Error(`exe methods failed to load fonts ${code}`)
  const list = await readFile(output, 'utf8')
  await FsUtils.DELEET_FILE(output).catch((error) => logger.error(`ERROR IN DELEET_FILE: ${error.message}`))
  return JSON.parse(list)
}

async function getSystemFontByNativeModule(): Promise<SystemFontInfo[]> {
  const fonts = await new Promise<SystemFontInfo[]>((resolve) =>
    fontPlugin ? fontPlugin.getAvailableFonts(resolve) : resolve([])
  )
  if (!fonts.length) throw new Error('The font module knows no fonts.')
  return fonts
}

/** The first font of each family, ordered by the family's first character alone. */
export function fontsDuplicateRemoval(fonts: SystemFontInfo[]): SystemFontInfo[] {
  const families = new Map<string, SystemFontInfo>()
  for (const { family, path: file, postscriptName, style, weight, width, italic, monospace } of fonts) {
    if (!family || families.has(family)) continue
    const names = { family: family.replaceAll('"', ''), path: toFileProtocolPath(file), postscriptName }
    families.set(family, { ...names, style, weight, width, italic, monospace })
  }
  return [...families.values()].sort((one, other) => one.family.charCodeAt(0) - other.family.charCodeAt(0))
}
