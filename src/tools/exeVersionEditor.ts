/** <program> --set-file-version V --set-product-version V --set-version-string <name> <text>: edits in place. */
import { readPairs, runProgram } from './commandLine.ts'
import { editProgram } from './packaging/exe/programFile.ts'
import { withVersion } from './packaging/exe/resources.ts'

void runProgram(([program, ...args]) => {
  const option = readPairs(args)
  const version = {
    file: option('--set-file-version'),
    product: option('--set-product-version'),
    texts: { [option('--set-version-string')]: args.at(-1)! }
  }
  editProgram(program, program, (bytes) => withVersion(bytes, version))
})
