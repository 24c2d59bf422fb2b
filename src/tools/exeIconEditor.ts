/** -open <program> -save <program> -action addoverwrite -res <icon> -mask ICONGROUP,MAINICON,0 */
import { readFileSync } from 'node:fs'
import { readPairs, runProgram } from './commandLine.ts'
import { editProgram } from './packaging/exe/programFile.ts'
import { picturesOfIcon, withIcon } from './packaging/exe/resources.ts'

void runProgram((args) => {
  const option = readPairs(args)
  const pictures = picturesOfIcon(readFileSync(option('-res')))
  editProgram(option('-open'), option('-save'), (program) => withIcon(program, pictures))
})
