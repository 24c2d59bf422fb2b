/** Lists the voices (--list <json>), or speaks a text (--voice <name> --input <txt> --output <wav>). */
import { writeFile } from 'node:fs/promises'
import { readPairs, runProgram } from './commandLine.ts'
import { listVoices, speakIntoFile } from './speech/voices.ts'

void runProgram(async (args) => {
  const option = readPairs(args)
  if (args[0] === '--list') await writeFile(option('--list'), JSON.stringify(await listVoices()))
  else await speakIntoFile(option('--voice'), option('--input'), option('--output'))
})
