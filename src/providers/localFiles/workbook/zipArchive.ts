import { createReadStream } from 'node:fs'
import { type FileHandle, open } from 'node:fs/promises'
import { pipeline } from 'node:stream/promises'
import { crc32, createInflateRaw } from 'node:zlib'

interface ZipEntry {
  isDeflated: boolean
  checksum: number
  storedBytes: number
  headerOffset: number
}

export interface ZipArchive {
  /** Hands over the parts of the file's text in their order. A file that is missing has none. */
  readText(name: string, write: (text: string) => void): Promise<void>
}

const END_BYTES = 22
const LONGEST_COMMENT = 65_535
const LONGEST_DIRECTORY = 2 ** 28
const LOCAL_HEADER_BYTES = 30
const UINT32_MAX = 0xff_ff_ff_ff

const DAMAGED = 'The archive is damaged'

const readBytes = async (file: FileHandle, start: number, length: number): Promise<Buffer> => {
  const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, start)
  if (bytesRead < length) throw new Error(DAMAGED)
  return buffer
}

/** Large archives keep the true sizes in a second record. A locator before the first one points to it. */
const readDirectory = async (file: FileHandle): Promise<Buffer> => {
  const { size } = await file.stat()
  const tailStart = Math.max(0, size - END_BYTES - LONGEST_COMMENT)
  const tail = await readBytes(file, tailStart, size - tailStart)
  const end = tail.lastIndexOf('PK\x05\x06', undefined, 'latin1')
  if (end < 0 || end + END_BYTES > tail.length) throw new Error(DAMAGED)
  let length = tail.readUInt32LE(end + 12)
  let start = tail.readUInt32LE(end + 16)
  if (start === UINT32_MAX || length === UINT32_MAX) {
    const record = await readBytes(file, Number(tail.readBigUInt64LE(end - 12)), 56)
    length = Number(record.readBigUInt64LE(40))
    start = Number(record.readBigUInt64LE(48))
  }
  // Asked for 2 GB or more in one read, Node ends the process.
  if (length > LONGEST_DIRECTORY) throw new Error(DAMAGED)
  return readBytes(file, start, length)
}

/** Sizes that don't fit 32 bits stand behind the name, in the order of the fields that they replace. */
const readLongSizes = (extra: Buffer, sizes: readonly number[]): number[] => {
  let position = 0
  while (position + 4 <= extra.length && extra.readUInt16LE(position) !== 1) {
    position += 4 + extra.readUInt16LE(position + 2)
  }
  position += 4
  return sizes.map((size) => {
    if (size !== UINT32_MAX) return size
    position += 8
    return Number(extra.readBigUInt64LE(position - 8))
  })
}

/** Some programs write the names as Windows would, which knows backslashes and no letter case. */
const toEntryKey = (name: string): string => name.replaceAll('\\', '/').toLowerCase()

const readEntries = (directory: Buffer): Map<string, ZipEntry> => {
  const entries = new Map<string, ZipEntry>()
  let position = 0
  while (position < directory.length) {
    const header = directory.subarray(position, position + 46)
    const nameEnd = position + 46 + header.readUInt16LE(28)
    const extraEnd = nameEnd + header.readUInt16LE(30)
    const [, storedBytes = 0, headerOffset = 0] = readLongSizes(directory.subarray(nameEnd, extraEnd), [
      header.readUInt32LE(24),
      header.readUInt32LE(20),
      header.readUInt32LE(42),
    ])
    entries.set(toEntryKey(directory.toString('utf8', position + 46, nameEnd)), {
      isDeflated: header.readUInt16LE(10) === 8,
      checksum: header.readUInt32LE(16),
      storedBytes,
      headerOffset,
    })
    position = extraEnd + header.readUInt16LE(32)
  }
  return entries
}

/** Reads archives of any size piece by piece. */
export const openZipArchive = async (path: string): Promise<ZipArchive> => {
  const file = await open(path)
  const entries = await readDirectory(file)
    .then(readEntries)
    .finally(() => file.close())

  const findContent = async ({ headerOffset, storedBytes }: ZipEntry) => {
    const archive = await open(path)
    const header = await readBytes(archive, headerOffset, LOCAL_HEADER_BYTES).finally(() => archive.close())
    const start = headerOffset + LOCAL_HEADER_BYTES + header.readUInt16LE(26) + header.readUInt16LE(28)
    return { start, end: start + storedBytes - 1 }
  }

  return {
    readText: async (name, write) => {
      const entry = entries.get(toEntryKey(name))
      if (!entry || entry.storedBytes === 0) return
      const content = createReadStream(path, { ...(await findContent(entry)), highWaterMark: 16_384 })
      const decoder = new TextDecoder()
      let checksum = 0
      let failure: unknown
      const readParts = async (parts: AsyncIterable<Buffer>) => {
        for await (const part of parts) {
          checksum = crc32(part, checksum)
          try {
            write(decoder.decode(part, { stream: true }))
          } catch (error) {
            failure = error
            throw error
          }
        }
      }
      const reading = entry.isDeflated
        ? pipeline(content, createInflateRaw({ chunkSize: 65_536 }), readParts)
        : pipeline(content, readParts)
      // If reading stopped midway, the streams only say that they were aborted. `failure` says why.
      await reading.catch((error) => {
        throw failure ?? error
      })
      if (checksum !== entry.checksum) throw new Error(DAMAGED)
    },
  }
}
