import { readFile } from 'node:fs/promises'
import path from 'node:path'
import { joinFiles } from '../joining/joinFiles.ts'

/** Joins the files that a list names, one a line, into the one after -F, which is read in all other runs. */
export async function join(options: Map<string, string>) {
  const list = await readFile(options.get('-merge_pdf')!, 'utf8')
  const names = list.split(/\r?\n/).filter(Boolean)
  await joinFiles(
    names.map((name) => path.resolve(options.get('-W')!, name)),
    options.get('-F')!
  )
}
