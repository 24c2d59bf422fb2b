import type { NewSignature } from '@share/moduleTypes/signature.ts'
import { hostChannels } from '@render/commonUtils/hostServices.ts'

export const getSignatures = () => hostChannels.request('GET_SIGN')

export const createSignature = (signature: NewSignature) => hostChannels.request('SET_SIGN', { ...signature })

export const isPasswordOf = (name: string, password: string) =>
  hostChannels.request('CHECK_SIGN_PASSWORD', name, password)
