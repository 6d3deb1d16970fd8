import { createReadStream, createWriteStream } from 'node:fs'
import { open } from 'node:fs/promises'
import { pipeline } from 'node:stream/promises'
import { readErrorCode } from '@/shared/errorCode'

const PART_BYTES = 2 ** 20

/** The letters beside a to z, by language. Of two languages that read a file equally well the first one holds. */
const ALPHABETS: [encoding: string, letters: string][] = [
  ['windows-1252', 'äöüßéèàáç'],
  ['windows-1252', 'àâæçéèêëîïôœùûüÿ'],
  ['windows-1252', 'áéíñóúüçàèòïºª'],
  ['windows-1252', 'áâãàçéêíóôõúºª'],
  ['windows-1252', 'àèéìíîòóùú'],
  ['windows-1252', 'åäöæøéü'],
  ['windows-1254', 'çğıi̇öşüâîû'],
  ['windows-1252', 'áðéíóúýþæö'],
  ['windows-1250', 'ąćęłńóśźż'],
  ['windows-1250', 'áčďéěíňóřšťúůýž'],
  ['windows-1250', 'áäčďéíĺľňóôŕšťúýž'],
  ['windows-1250', 'áéíóöőúüű'],
  ['windows-1250', 'čćđšž'],
  ['windows-1250', 'ăâîşţ'],
]

/** The same for languages whose words consist of nothing but such letters. */
const OTHER_ALPHABETS: typeof ALPHABETS = [
  ['windows-1253', 'αβγδεζηθικλμνξοπρςστυφχψωάέήίόύώϊϋ'],
  ['windows-1251', 'абвгдежзийклмнопрстуфхцчшщъыьэюяёіїєґў'],
]

/** So many bytes beyond ASCII tell enough. */
const ENOUGH_BYTES = 10_000

/** Windows has an encoding for each group of languages, and no file says which it has. */
const findByLetters = async (path: string): Promise<string> => {
  const counts = new Map<number, number>()
  let total = 0
  let inWholeWords = 0
  for await (const part of createReadStream(path, { highWaterMark: PART_BYTES })) {
    const text = part.toString('latin1')
    for (const { 0: bytes, index } of text.matchAll(/[\x80-\xff]+/g)) {
      total += bytes.length
      const neighbours = text.slice(index - 1, index) + text.charAt(index + bytes.length)
      if (bytes.length > 1 && !/[a-z]/i.test(neighbours)) inWholeWords += bytes.length
      for (const byte of Buffer.from(bytes, 'latin1')) counts.set(byte, (counts.get(byte) ?? 0) + 1)
    }
    if (total > ENOUGH_BYTES) break
  }
  const alphabets = inWholeWords > total / 2 ? OTHER_ALPHABETS : ALPHABETS
  const countRead = ([encoding, alphabet]: [string, string]): number => {
    const decoder = new TextDecoder(encoding)
    const isRead = (byte: number) => alphabet.includes(decoder.decode(Uint8Array.of(byte)).toLowerCase())
    return [...counts].reduce((sum, [byte, count]) => sum + (isRead(byte) ? count : 0), 0)
  }
  const read = alphabets.map(countRead)
  return alphabets[read.indexOf(Math.max(...read))]?.[0] ?? 'windows-1252'
}

/** Spreadsheets mark UTF-16. */
const findEncoding = async (path: string): Promise<string> => {
  const file = await open(path)
  const { buffer } = await file.read(Buffer.alloc(2), 0, 2, 0).finally(() => file.close())
  switch (buffer.toString('hex')) {
    case 'fffe':
      return 'utf-16le'
    case 'feff':
      return 'utf-16be'
    default:
      return findByLetters(path)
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
