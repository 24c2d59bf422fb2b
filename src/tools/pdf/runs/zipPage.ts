import { readFile, writeFile } from 'node:fs/promises'
import { packPage } from '@share/tools/packPage.ts'

export async function zipPage(options: Map<string, string>) {
  await writeFile(options.get('-W')!, packPage(await readFile(options.get('-F')!), options.get('-G') ?? ''))
}
