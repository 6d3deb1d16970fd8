import { createReadStream, createWriteStream } from 'node:fs'
import { open } from 'node:fs/promises'
import { pipeline } from 'node:stream/promises'
import { readErrorCode } from '@/shared/errorCode'

const PART_BYTES = 2 ** 20

/** Spreadsheets mark UTF-16. Other files that aren't UTF-8 mostly have the western encoding of Windows. */
const findEncoding = async (path: string): Promise<string> => {
  const file = await open(path)
  const { buffer } = await file.read(Buffer.alloc(2), 0, 2, 0).finally(() => file.close())
  switch (buffer.toString('hex')) {
    case 'fffe':
      return 'utf-16le'
    case 'feff':
      return 'utf-16be'
    default:
      return 'windows-1252'
  }
}

export const isUtf8File = async (path: string): Promise<boolean> => {
  const decoder = new TextDecoder('utf-8', { fatal: true })
  try {
    for await (const part of createReadStream(path, { highWaterMark: PART_BYTES })) {
      decoder.decode(part, { stream: true })
    }
    decoder.decode()
    return true
  } catch (error) {
    if (readErrorCode(error) === 'ERR_ENCODING_INVALID_ENCODED_DATA') return false
    throw error
  }
}

export const convertToUtf8 = async (path: string, copyPath: string): Promise<void> => {
  const decoder = new TextDecoder(await findEncoding(path))
  const decode = async function* (parts: AsyncIterable<Buffer>) {
    for await (const part of parts) yield decoder.decode(part, { stream: true })
    yield decoder.decode()
  }
  await pipeline(
    createReadStream(path, { highWaterMark: PART_BYTES }),
    decode,
    createWriteStream(copyPath, { mode: 0o600 }),
  )
}
