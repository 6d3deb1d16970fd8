import { createXmlScanner, readAttribute } from './xmlScanner'
import type { ZipArchive } from './zipArchive'

/** Formats of dates and times that every workbook has, without naming them. */
const isBuiltInDateFormat = (id: number): boolean =>
  (id >= 14 && id <= 22) || (id >= 27 && id <= 36) || (id >= 45 && id <= 47) || (id >= 50 && id <= 58)

/** The longest format that spreadsheets accept. */
const LONGEST_FORMAT = 255

/** Quoted texts, escaped characters, colours and conditions say nothing about the kind of value. */
export const isDateFormat = (code: string): boolean =>
  code.length <= LONGEST_FORMAT &&
  (/[ymdhs]/i.test(code.replace(/"[^"]*"|\\.|[_*].|\[[^\]]*\]/g, '')) || /\[(?:h+|m+|s+)\]/i.test(code))

/** Returns for each cell style whether it shows a number as a date. */
export const readDateStyles = async (archive: ZipArchive, path: string | undefined): Promise<boolean[]> => {
  const ownFormats = new Map<number, boolean>()
  const styles: boolean[] = []
  let isCellStyle = false
  const scan = createXmlScanner({
    open: (name, attributes) => {
      if (name === 'cellXfs') isCellStyle = true
      if (name !== 'numFmt' && !(isCellStyle && name === 'xf')) return
      const id = Number(readAttribute(attributes, 'numFmtId'))
      if (name === 'numFmt') ownFormats.set(id, isDateFormat(readAttribute(attributes, 'formatCode') ?? ''))
      else styles.push(ownFormats.get(id) ?? isBuiltInDateFormat(id))
    },
    close: (name) => {
      if (name === 'cellXfs') isCellStyle = false
    },
  })
  if (path) await archive.readText(path, scan)
  return styles
}
