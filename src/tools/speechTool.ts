/** Lists the voices (--list <json>), or speaks a text (--voice <name> --input <txt> --output <wav>). */
import { writeFile } from 'node:fs/promises'
import { readOptions, runProgram } from './speech/program.ts'
import { listVoices, speakIntoFile } from './speech/voices.ts'

runProgram(async (args) => {
  if (args[0] !== '--list') return speakIntoFile(...readOptions(args, ['--voice', '--input', '--output']))
  const [listFile] = readOptions(args, ['--list'])
  await writeFile(listFile, JSON.stringify(await listVoices()))
})
