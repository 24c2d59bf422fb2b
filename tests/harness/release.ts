import { generateKeyPairSync, sign } from 'node:crypto'
import { buffer } from 'node:stream/consumers'
import { ZipFile } from 'yazl'

export const INSTALLER = 'Folionix_99.4.0_x64.exe'
export const SCRIPT = '#!/bin/sh\ntouch "$(dirname "$0")/installed"\n'

/** A maker of updates: the setting for its key, and its signature of the installer or of one with another name. */
export function newMaker() {
  const { publicKey, privateKey } = generateKeyPairSync('ed25519')
  const signatureOf = (name: string) => sign(null, Buffer.from(`${name}\n${SCRIPT}`), privateKey)
  return {
    key: publicKey.export({ type: 'spki', format: 'der' }).toString('base64'),
    signature: signatureOf(INSTALLER),
    signatureOf
  }
}

export function packageOf(files: Record<string, string | Buffer>) {
  const zip = new ZipFile()
  for (const [name, content] of Object.entries(files)) zip.addBuffer(Buffer.from(content), name)
  zip.end()
  return buffer(zip.outputStream)
}
