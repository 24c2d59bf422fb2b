import { readFile } from 'node:fs/promises'

/** Reads one of a book's small scripts as data. What can't be understood fails with the file's name. */
export async function readSideFile<T>(
  file: string,
  parse: (text: string) => unknown
): Promise<T | undefined> {
  const text = await readFile(file, 'utf8')
  try {
    return (parse(text) ?? undefined) as T | undefined
  } catch (error) {
    throw new SyntaxError(`${file} cannot be read as data: ${(error as Error).message}`, { cause: error })
  }
}
