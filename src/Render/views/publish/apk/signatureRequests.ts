import { MessageTypes } from '@share/communicationTypes/messageTypes.ts'
import type { NewSignature, StoredSignature } from '@share/moduleTypes/signature.ts'
import { hostChannels } from '@render/commonUtils/hostServices.ts'

export const getSignatures = () => hostChannels.request<StoredSignature[]>(MessageTypes.GET_SIGN)

export const createSignature = (signature: NewSignature) =>
  hostChannels.request(MessageTypes.SET_SIGN, { ...signature })

export const isPasswordOf = (name: string, password: string) =>
  hostChannels.request<boolean>(MessageTypes.CHECK_SIGN_PASSWORD, name, password)
