/** buildexe -exe <wrapper> -res <folder>: packs a folder into the wrapper program, in place. */
import path from 'node:path'
import { printProgress, readPairs, runProgram } from './commandLine.ts'
import { readProgram, writeWithPayload } from './packaging/exe/programFile.ts'
import { packedFolder } from './packaging/files.ts'

void runProgram(([verb, ...args]) => {
  if (verb !== 'buildexe') throw new Error(`"${verb}" is no known operation.`)
  const option = readPairs(args)
  const [wrapper, folder] = [option('-exe'), option('-res')]
  // The wrapper lies in a folder of its own among what is to be packed.
  const ownFolder = `${path.relative(folder, path.dirname(wrapper))}/`
  const files = packedFolder(folder).filter(({ name }) => !name.startsWith(ownFolder))
  writeWithPayload(wrapper, readProgram(wrapper), files, printProgress('Progress:'))
})
