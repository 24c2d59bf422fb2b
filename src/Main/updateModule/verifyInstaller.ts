import { createPublicKey, verify } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { UPDATE_KEY_SETTING } from '@share/online/addresses.ts'

/** Fails unless the file "<installer>.sig" is the maker's Ed25519 signature of the installer's bytes. */
export async function verifyInstaller(installer: string) {
  // A key that was built in can't be replaced from outside.
  const setting = APP_ONLINE_SETTINGS[UPDATE_KEY_SETTING] || process.env[UPDATE_KEY_SETTING]
  if (!setting) throw new Error(`The installer can't be verified without ${UPDATE_KEY_SETTING}.`)
  const key = createPublicKey({ key: Buffer.from(setting, 'base64'), format: 'der', type: 'spki' })

  const signature = await readFile(`${installer}.sig`).catch(() => undefined)
  if (!signature) throw new Error('The installer is not signed.')
  if (!verify(null, await readFile(installer), key, signature)) {
    throw new Error("The installer's signature is not the maker's.")
  }
}
