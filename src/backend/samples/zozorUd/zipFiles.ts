/*
 * Builds a ZIP archive in memory: the entries first, then a directory that points back to each of
 * them, then a closing record that locates the directory.
 */
import { crc32 } from 'node:zlib'

const VERSION = 20
/** 1 January 1980, the first day of the format: the same files give the same bytes. */
const DATE = 0x21

/**
 * Fields are little-endian. writeUIntLE throws if a value does not fit, so more than 65535 files
 * fail instead of wrapping round.
 */
const numbers = (...fields: [value: number, bytes: 2 | 4][]): Buffer =>
  Buffer.concat(
    fields.map(([value, bytes]) => {
      const field = Buffer.alloc(bytes)
      field.writeUIntLE(value, 0, bytes)
      return field
    }),
  )

/** An uncompressed archive of texts, by path. */
export const zipFiles = (files: Readonly<Record<string, string>>): Buffer => {
  const contents: Buffer[] = []
  const directory: Buffer[] = []
  let offset = 0
  for (const [path, text] of Object.entries(files)) {
    const name = Buffer.from(path)
    const data = Buffer.from(text)
    // Both headers of a file share this run of fields. The length appears twice because stored
    // data is as large packed as unpacked.
    const facts = numbers(
      [VERSION, 2],
      [0, 2],
      [0, 2],
      [0, 2],
      [DATE, 2],
      [crc32(data), 4],
      [data.length, 4],
      [data.length, 4],
      [name.length, 2],
      [0, 2],
    )
    const entry = Buffer.concat([Buffer.from('PK\x03\x04'), facts, name, data])
    const place = numbers([0, 2], [0, 2], [0, 2], [0, 4], [offset, 4])
    contents.push(entry)
    directory.push(Buffer.from('PK\x01\x02'), numbers([VERSION, 2]), facts, place, name)
    // An entry takes 30 bytes plus name and data: after a file 'a' of 5 bytes, the next starts at
    // 36.
    offset += entry.length
  }
  const count = Object.keys(files).length
  const index = Buffer.concat(directory)
  const end = numbers([0, 2], [0, 2], [count, 2], [count, 2], [index.length, 4], [offset, 4], [0, 2])
  return Buffer.concat([...contents, index, Buffer.from('PK\x05\x06'), end])
}
