/** deString.js: everything in a book that is encoded, and the checks of its passwords. */
import { decodeConfig } from '@share/codec/configCodec.ts'
import { decodePageImage, pageVariable } from '@share/codec/encodedPage.ts'
import { isReaderAccount, isSinglePassword } from '@share/codec/passwordChecks.ts'

const decoders = { decodeConfig, decodePageImage, pageVariable, isReaderAccount, isSinglePassword }
export type Decoders = typeof decoders

window.deString = decoders
