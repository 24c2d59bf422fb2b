/** Speaks a text for callers of the older command line, whose first option is spelt so. */
import { readOptions, runProgram } from './speech/program.ts'
import { speakIntoFile } from './speech/voices.ts'

runProgram((args) => speakIntoFile(...readOptions(args, ['--vioce', '--source', '--output'])))
