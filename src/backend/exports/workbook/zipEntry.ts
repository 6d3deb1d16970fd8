export interface ZipEntry {
  path: string
  crc: number
  size: number
  packedSize: number
  isDeflated: boolean
}

const VERSION = 20
/** 1 January 1980, the first day of the format: the same files give the same bytes. */
const DATE = 0x21

const numbers = (...fields: [value: number, bytes: 2 | 4][]): Buffer =>
  Buffer.concat(
    fields.map(([value, bytes]) => {
      const field = Buffer.alloc(bytes)
      field.writeUIntLE(value, 0, bytes)
      return field
    }),
  )

const describe = ({ path, crc, size, packedSize, isDeflated }: ZipEntry): Buffer =>
  numbers(
    [VERSION, 2],
    [0, 2],
    [isDeflated ? 8 : 0, 2],
    [0, 2],
    [DATE, 2],
    [crc, 4],
    [packedSize, 4],
    [size, 4],
    [Buffer.byteLength(path), 2],
    [0, 2],
  )

/** What stands before an entry's content. Its length depends on the path alone. */
export const entryHeader = (entry: ZipEntry): Buffer =>
  Buffer.concat([Buffer.from('PK\x03\x04'), describe(entry), Buffer.from(entry.path)])

/** What ends an archive whose entries follow each other without a gap. */
export const zipDirectory = (entries: readonly ZipEntry[]): Buffer => {
  let offset = 0
  const lines = entries.map((entry) => {
    const place = numbers([0, 2], [0, 2], [0, 2], [0, 4], [offset, 4])
    offset += entryHeader(entry).length + entry.packedSize
    const facts = [numbers([VERSION, 2]), describe(entry), place]
    return Buffer.concat([Buffer.from('PK\x01\x02'), ...facts, Buffer.from(entry.path)])
  })
  const index = Buffer.concat(lines)
  const count = entries.length
  const end = numbers([0, 2], [0, 2], [count, 2], [count, 2], [index.length, 4], [offset, 4], [0, 2])
  return Buffer.concat([index, Buffer.from('PK\x05\x06'), end])
}
