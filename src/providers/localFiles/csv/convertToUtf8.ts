import { createReadStream, createWriteStream } from 'node:fs'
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
  ['windows-1257', 'ąčęėįšųūž'],
  ['windows-1257', 'āčēģīķļņšūž'],
  ['windows-1257', 'äõöüšž'],
]

/** The same for languages whose words consist of nothing but such letters. */
const OTHER_ALPHABETS: typeof ALPHABETS = [
  ['windows-1255', 'אבגדהוזחטיךכלםמןנסעףפץצקרשת'],
  ['windows-1253', 'αβγδεζηθικλμνξοπρςστυφχψωάέήίόύώϊϋ'],
  ['windows-1251', 'абвгдежзийклмнопрстуфхцчшщъыьэюяёіїєґў'],
  ['windows-1256', 'ءآأؤإئابةتثجحخدذرزسشصضطظعغـفقكلمنهوىيپچژگ'],
  ['windows-874', 'กขคฆงจฉชซฌญฎฏฐฑฒณดตถทธนบปผฝพฟภมยรฤลวศษสหฬอฮฯะัาำิีึืฺุูเแโใไๅๆ็่้๊๋์ํ'],
]

/** Two bytes a character, and with which ones the common characters begin. Kana tell Japanese from Chinese. */
const ASIAN_ENCODINGS: [encoding: string, pair: string, usual: RegExp, needed?: RegExp][] = [
  ['shift_jis', String.raw`[\x81-\x9f\xe0-\xfc][\x40-\xfc]`, /^[\x81-\x83\x88-\x97]/],
  ['euc-kr', String.raw`[\x81-\xfe]{2}`, /^[\xa1\xa3\xb0-\xc8]/],
  ['euc-jp', String.raw`[\x81-\xfe]{2}`, /^[\x8e\xa1\xa3-\xa5\xb0-\xcf]/, /^[\x8e\xa4\xa5]/],
  ['gb18030', String.raw`[\x81-\xfe]{2}`, /^[\xa1\xa3\xb0-\xd7]/],
  ['big5', String.raw`[\x81-\xfe][\x40-\xfe]`, /^[\xa1-\xc6]/],
]

const FEWEST_PAIRS = 5

const findAsianEncoding = (sample: string): string | undefined => {
  const decodes = (encoding: string): boolean => {
    try {
      // The sample may end within a character.
      new TextDecoder(encoding, { fatal: true }).decode(Buffer.from(sample, 'latin1'), { stream: true })
      return true
    } catch {
      return false
    }
  }
  return ASIAN_ENCODINGS.find(([encoding, pair, usual, needed = usual]) => {
    // One by one, as in "it’s", they belong to other languages.
    const words = sample.match(new RegExp(`(?:${pair}){2,50}`, 'g')) ?? []
    const pairs = words.flatMap((word) => word.match(new RegExp(pair, 'g')) ?? [])
    const isUsual = pairs.filter((bytes) => usual.test(bytes)).length >= pairs.length * 0.9
    const isNeeded = pairs.some((bytes) => needed.test(bytes))
    return pairs.length >= FEWEST_PAIRS && isUsual && isNeeded && decodes(encoding)
  })?.[0]
}

const BEYOND_ASCII = /[\x80-\xff]/

/** Spreadsheets mark UTF-16. */
const MARKS = new Map([
  ['\xff\xfe', 'utf-16le'],
  ['\xfe\xff', 'utf-16be'],
])

/** So many bytes beyond ASCII tell enough. */
const ENOUGH_BYTES = 10_000

/** Windows has an encoding for each group of languages, and no file says which it has. */
const findEncoding = async (path: string): Promise<string> => {
  let sample = ''
  let total = 0
  for await (const part of createReadStream(path, { highWaterMark: PART_BYTES })) {
    const lines: string[] = part.toString('latin1').split('\n')
    const telling = lines.filter((line) => BEYOND_ASCII.test(line)).join('\n')
    sample += telling
    const marked = MARKS.get(sample.slice(0, 2))
    if (marked) return marked
    total += telling.replace(/[^\x80-\xff]+/g, '').length
    if (total > ENOUGH_BYTES) break
  }
  const asian = findAsianEncoding(sample)
  if (asian) return asian
  const words = (sample.match(/[a-z\x80-\xff]+/gi) ?? []).filter((word) => BEYOND_ASCII.test(word))
  const whole = words.filter((word) => word.length > 1 && !/[a-z]/i.test(word))
  const bytes = Buffer.from(words.join(' '), 'latin1')
  const countRead = ([encoding, alphabet]: [string, string]): number => {
    const text = new TextDecoder(encoding).decode(bytes)
    // Nobody writes capitals behind small letters.
    const letters = text
      .replace(/(?<=\p{Ll})\p{Lu}/gu, '')
      .toLowerCase()
      .replace(/[a-z]/g, '')
    return Array.from(letters).filter((letter) => alphabet.includes(letter)).length
  }
  const alphabets = whole.join('').length > total / 2 ? OTHER_ALPHABETS : ALPHABETS
  const read = alphabets.map(countRead)
  return alphabets[read.indexOf(Math.max(...read))]?.[0] ?? 'windows-1252'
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
