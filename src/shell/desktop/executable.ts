import { accessSync, constants } from 'node:fs'
import path from 'node:path'

/** The first of these programs that is installed: names are looked up on PATH, full paths taken as they are. */
export function findProgram(...programs: string[]): string | undefined {
  const folders = (process.env.PATH ?? '').split(path.delimiter).filter(Boolean)
  return programs
    .flatMap((program) =>
      path.isAbsolute(program) ? program : folders.map((folder) => path.join(folder, program))
    )
    .find(canRun)
}

function canRun(file: string) {
  try {
    accessSync(file, constants.X_OK)
    return true
  } catch {
    return false
  }
}
