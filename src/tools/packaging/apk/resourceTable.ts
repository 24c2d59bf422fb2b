import { joined, u16, u32, u8 } from '../bytes.ts'
import { chunk, stringPool, typedValue, ValueType } from './chunks.ts'

/** The app's only resource: the first entry of the first type of its own package. */
export const ICON = { id: 0x7f010000, file: 'res/mipmap-xxxhdpi/icon.png', density: 640 }

const Chunk = { table: 0x0002, package: 0x0200, type: 0x0201, typeSpec: 0x0202 }
const PACKAGE_HEADER_SIZE = 288
const CONFIGURATION_SIZE = 64
const TYPE_HEADER_SIZE = 20 + CONFIGURATION_SIZE

export function resourceTable(appId: string) {
  const name = Buffer.alloc(256)
  name.write(appId.slice(0, 127), 'utf16le')
  const types = stringPool(['mipmap'])
  const keys = stringPool(['icon'])

  const configuration = Buffer.alloc(CONFIGURATION_SIZE)
  configuration.writeUInt32LE(CONFIGURATION_SIZE)
  configuration.writeUInt16LE(ICON.density, 14)
  const firstType = u8(1, 0, 0, 0)
  const entry = joined(u16(8, 0), u32(0), typedValue(ValueType.text, 0))

  const ownPackage = chunk(
    Chunk.package,
    joined(u32(ICON.id >>> 24), name, u32(PACKAGE_HEADER_SIZE, 0, PACKAGE_HEADER_SIZE + types.length, 0, 0)),
    types,
    keys,
    chunk(Chunk.typeSpec, joined(firstType, u32(1)), u32(0)),
    chunk(Chunk.type, joined(firstType, u32(1, TYPE_HEADER_SIZE + 4), configuration), u32(0), entry)
  )
  return chunk(Chunk.table, u32(1), stringPool([ICON.file]), ownPackage)
}
