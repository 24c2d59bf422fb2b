/**
 * -operate CreateKey -dir D -name N -password P -validity YEARS -OU … -CN … -O … -L … -ST … -C …
 * -operate CreateApk -source <book> -dest <apk> -appname … -appid … -appicon <png> -vcode … -vname …
 *          -sdir D -sname N -spassword P
 *
 * Lines that begin with a digit are percentages.
 */
import { readFileSync } from 'node:fs'
import path from 'node:path'
import { keyFileName } from '@share/moduleTypes/signature.ts'
import { createKeyFile, openKeyFile, OWNER_FIELDS } from './packaging/apk/keyFile.ts'
import { writeApk } from './packaging/apk/writeApk.ts'
import { printProgress, readPairs, runProgram, type Options } from './commandLine.ts'
import { writeAside } from './packaging/files.ts'

const ACTIVITY = path.join(process.argv[1], '../android/classes.dex')

void runProgram((args) => {
  const option = readPairs(args)
  const operation = option('-operate')
  if (operation === 'CreateKey') return createKey(option)
  if (operation === 'CreateApk') return createApk(option)
  throw new Error(`"${operation}" is no known operation.`)
})

function createKey(option: Options) {
  const name = option('-name')
  const file = path.join(option('-dir'), keyFileName(name))
  const owner = Object.fromEntries(OWNER_FIELDS.map((field) => [field, option(`-${field}`)]))
  const content = createKeyFile({
    name,
    password: option('-password'),
    years: Number(option('-validity')),
    owner
  })
  writeAside(file, (write) => write(content), 0o600)
}

function createApk(option: Options) {
  const keyFile = readFileSync(path.join(option('-sdir'), keyFileName(option('-sname'))))
  writeApk(option('-dest'), {
    app: {
      id: option('-appid'),
      name: option('-appname'),
      versionCode: Number(option('-vcode')),
      versionName: option('-vname')
    },
    icon: readFileSync(option('-appicon')),
    activity: readFileSync(ACTIVITY),
    bookFolder: option('-source'),
    signer: openKeyFile(keyFile, option('-spassword')),
    onProgress: printProgress()
  })
}
