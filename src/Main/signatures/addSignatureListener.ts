import { MessageTypes } from '@share/communicationTypes/messageTypes.ts'
import type { NewSignature } from '@share/moduleTypes/signature.ts'
import type { Channels } from '../channels.ts'
import { limit } from '../utils/index.ts'
import { addSignature, isPasswordOf, readSignatures } from './keyStore.ts'

/** Each of these reads the key store and may write it. */
const inTurn = limit(1)

export function addSignatureListener(channels: Channels) {
  channels.handle(MessageTypes.SET_SIGN, (_from, signature: NewSignature) =>
    inTurn(() => addSignature(signature))
  )
  channels.handle(MessageTypes.GET_SIGN, () => inTurn(readSignatures))
  channels.handle(MessageTypes.CHECK_SIGN_PASSWORD, (_from, name: string, password: string) =>
    inTurn(() => isPasswordOf(name, password))
  )
}
