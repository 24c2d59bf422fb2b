/** deString.js: everything in a book that is encoded, and the checks of its passwords. */
import { decodeConfig } from '@share/codec/configCodec'
import { decodePageImage, pageVariable } from '@share/codec/encodedPage'
import { isReaderAccount, isSinglePassword } from '@share/codec/passwordChecks'

const decoders = { decodeConfig, decodePageImage, pageVariable, isReaderAccount, isSinglePassword }
export type Decoders = typeof decoders

window.deString = decoders
