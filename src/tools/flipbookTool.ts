#!/usr/bin/env node
import { readFileSync, writeFileSync } from 'node:fs'
import { decodeConfig, encodeConfig } from '@share/codec/configCodec.ts'

const USAGE = `flipbook_tool_x64 enc_cfg <record.json> <encoded.txt>
flipbook_tool_x64 dec_cfg <encoded.txt> <record.json>`

const VERBS: Record<string, (input: string) => string> = {
  enc_cfg: (input) => encodeConfig(JSON.parse(input)),
  dec_cfg: (input) => JSON.stringify(decodeConfig(input))
}

const [verb, source, target] = process.argv.slice(2)
if (!Object.hasOwn(VERBS, verb) || !source || !target) {
  console.error(USAGE)
  process.exit(2)
}
try {
  writeFileSync(target, VERBS[verb](readFileSync(source, 'utf8')))
} catch (error) {
  console.error(`${verb} ${source}: ${(error as Error).message}`)
  process.exit(1)
}
