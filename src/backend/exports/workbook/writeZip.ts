import type { FileHandle } from 'node:fs/promises'
import { pipeline } from 'node:stream/promises'
import { crc32, createDeflateRaw } from 'node:zlib'
import { inBatches } from '@/backend/exports/inBatches'
import { entryHeader, type ZipEntry, zipDirectory } from './zipEntry'

const MAX_SIZE = 0xffff_ffff

/** A compressed archive of texts, by path. However long a text is, only a piece of it is in memory. */
export const writeZip = async (
  file: FileHandle,
  files: Readonly<Record<string, Iterable<string>>>,
): Promise<void> => {
  const entries: ZipEntry[] = []
  let position = 0
  const append = async (data: Buffer) => {
    await file.appendFile(data)
    position += data.length
  }

  for (const [path, chunks] of Object.entries(files)) {
    const entry: ZipEntry = { path, crc: 0, size: 0, packedSize: 0, isDeflated: true }
    const start = position
    await append(entryHeader(entry))
    const contentStart = position
    const measure = function* () {
      for (const text of inBatches(chunks)) {
        const data = Buffer.from(text)
        entry.crc = crc32(data, entry.crc)
        entry.size += data.length
        if (entry.size > MAX_SIZE) throw new Error('The data is too large for a workbook.')
        yield data
      }
    }
    await pipeline(measure, createDeflateRaw(), async (packed: AsyncIterable<Buffer>) => {
      for await (const data of packed) await append(data)
    })
    entry.packedSize = position - contentStart
    const header = entryHeader(entry)
    await file.write(header, 0, header.length, start)
    entries.push(entry)
  }
  await append(zipDirectory(entries))
}
