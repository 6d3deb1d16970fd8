import { crc32 } from 'node:zlib'
import { entryHeader, type ZipEntry, zipDirectory } from './zipEntry'

/** An uncompressed archive of texts, by path, for small files that are needed at once. */
export const zipFiles = (files: Readonly<Record<string, Iterable<string>>>): Buffer => {
  const entries: ZipEntry[] = []
  const contents: Buffer[] = []
  for (const [path, chunks] of Object.entries(files)) {
    const data = Buffer.from([...chunks].join(''))
    const size = data.length
    const entry = { path, crc: crc32(data), size, packedSize: size, isDeflated: false }
    entries.push(entry)
    contents.push(entryHeader(entry), data)
  }
  return Buffer.concat([...contents, zipDirectory(entries)])
}
