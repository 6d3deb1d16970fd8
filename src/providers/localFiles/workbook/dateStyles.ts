import { createXmlScanner, readAttribute } from './xmlScanner'
import type { ZipArchive } from './zipArchive'

/** What a format makes of a number of days. */
export type DateStyle = 'date' | 'time' | 'duration'

/** The formats that every workbook has, without naming them. */
const findBuiltInStyle = (id: number): DateStyle | undefined => {
  if (id === 46) return 'duration'
  if ((id >= 18 && id <= 21) || id === 45 || id === 47) return 'time'
  return (id >= 14 && id <= 22) || (id >= 27 && id <= 36) || (id >= 50 && id <= 58) ? 'date' : undefined
}

/** The longest format that spreadsheets accept. */
const LONGEST_FORMAT = 255

export const findDateStyle = (code: string): DateStyle | undefined => {
  if (code.length > LONGEST_FORMAT) return undefined
  if (/\[(?:h+|m+|s+)\]/i.test(code)) return 'duration'
  // Quoted texts, escaped characters, colours and conditions say nothing about the kind of value.
  const letters = code.replace(/"[^"]*"|\\.|[_*].|\[[^\]]*\]/g, '')
  if (/[yd]|mmm/i.test(letters)) return 'date'
  if (/[hs]/i.test(letters)) return 'time'
  return /m/i.test(letters) ? 'date' : undefined
}

/** Returns for each cell style what it makes of a number, if that is no plain one. */
export const readDateStyles = async (
  archive: ZipArchive,
  path: string | undefined,
): Promise<(DateStyle | undefined)[]> => {
  const ownFormats = new Map<number, DateStyle | undefined>()
  const styles: (DateStyle | undefined)[] = []
  let isCellStyle = false
  const scan = createXmlScanner({
    open: (name, attributes) => {
      if (name === 'cellXfs') isCellStyle = true
      if (name !== 'numFmt' && !(isCellStyle && name === 'xf')) return
      const id = Number(readAttribute(attributes, 'numFmtId'))
      if (name === 'numFmt') ownFormats.set(id, findDateStyle(readAttribute(attributes, 'formatCode') ?? ''))
      else styles.push(ownFormats.has(id) ? ownFormats.get(id) : findBuiltInStyle(id))
    },
    close: (name) => {
      if (name === 'cellXfs') isCellStyle = false
    },
  })
  if (path) await archive.readText(path, scan)
  return styles
}
