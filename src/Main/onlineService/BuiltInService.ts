import { generateKeyPairSync } from 'node:crypto'
import path from 'node:path'
import { ADDRESS_SETTINGS, keyFingerprint, PRIVATE_KEY_SETTING } from '@share/online/addresses.ts'
import { PUBLIC_PATH, STATIC_FOLDER } from '../filePath/index.ts'
import { logger } from '../logger/index.ts'
import { startProgram } from '../utils/index.ts'

const ADDRESS_LINE = new RegExp(`${ADDRESS_SETTINGS.OnlineHost}=(\\S+)\\s`)

/** The hosting service that runs beside the program, on this machine only, and ends with it. */
export class BuiltInService {
  /** Made here, since the windows must know the key before the service has started. It is never stored. */
  private readonly keys = generateKeyPairSync('ec', {
    namedCurve: 'P-256',
    publicKeyEncoding: { type: 'spki', format: 'der' },
    privateKeyEncoding: { type: 'pkcs8', format: 'pem' }
  })
  readonly fingerprint = keyFingerprint(this.keys.publicKey)
  private running?: Promise<string>

  /** Starts the service unless it is running. */
  address(): Promise<string> {
    return (this.running ??= new Promise((resolve, reject) => {
      // Not below the folders that the preferences move: accounts and books must not stay behind.
      const data = path.join(STATIC_FOLDER().STATIC_A_BASE_PATH, 'service')
      let output = ''
      const { finished } = startProgram(
        path.join(PUBLIC_PATH, 'service', 'hosting.cjs'),
        ['--data', data, '--ends-with', String(process.pid)],
        {
          env: { [PRIVATE_KEY_SETTING]: this.keys.privateKey, NODE_NO_WARNINGS: '1' },
          onOutput: (chunk) => {
            const [, address] = ADDRESS_LINE.exec((output += chunk)) ?? []
            if (address) resolve(address)
          },
          onErrorOutput: (chunk) => logger.error('Hosting service:', chunk.trim())
        }
      )
      finished
        .then(() => reject(new Error('The built-in hosting service did not start.')), reject)
        .finally(() => (this.running = undefined))
    }))
  }
}
