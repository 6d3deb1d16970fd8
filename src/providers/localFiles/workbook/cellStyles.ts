import { createXmlScanner, readAttribute } from './xmlScanner'
import type { ZipArchive } from './zipArchive'

/** The unit in which a format counts days, or how many digits it shows at least: 01067 as a postcode. */
export type CellStyle = 'date' | 'time' | 'hours' | 'minutes' | 'seconds' | number

/** The formats that every workbook has, without naming them. */
const findBuiltInStyle = (id: number): CellStyle | undefined => {
  if (id === 46) return 'hours'
  if ((id >= 18 && id <= 21) || id === 45 || id === 47) return 'time'
  return (id >= 14 && id <= 22) || (id >= 27 && id <= 36) || (id >= 50 && id <= 58) ? 'date' : undefined
}

const UNITS = ['hours', 'minutes', 'seconds'] as const

/** The longest format that spreadsheets accept. */
const LONGEST_FORMAT = 255

export const findCellStyle = (code: string): CellStyle | undefined => {
  if (code.length > LONGEST_FORMAT) return undefined
  const [, unit] = /\[(h+|m+|s+)\]/i.exec(code) ?? []
  if (unit) return UNITS.find((name) => name.startsWith(unit.charAt(0).toLowerCase()))
  if (/^00+$/.test(code)) return code.length
  // Quoted texts, escaped characters, colours and conditions say nothing about the kind of value.
  const letters = code.replace(/"[^"]*"|\\.|[_*].|\[[^\]]*\]/g, '')
  if (/[yd]|mmm/i.test(letters)) return 'date'
  if (/[hs]/i.test(letters)) return 'time'
  return /m/i.test(letters) ? 'date' : undefined
}

/** Returns for each cell style what it makes of a number, if that is no plain one. */
export const readCellStyles = async (
  archive: ZipArchive,
  path: string | undefined,
): Promise<(CellStyle | undefined)[]> => {
  const ownFormats = new Map<number, CellStyle | undefined>()
  const styles: (CellStyle | undefined)[] = []
  let isCellStyle = false
  const scan = createXmlScanner({
    open: (name, attributes) => {
      if (name === 'cellXfs') isCellStyle = true
      if (name !== 'numFmt' && !(isCellStyle && name === 'xf')) return
      const id = Number(readAttribute(attributes, 'numFmtId'))
      if (name === 'numFmt') ownFormats.set(id, findCellStyle(readAttribute(attributes, 'formatCode') ?? ''))
      else styles.push(ownFormats.has(id) ? ownFormats.get(id) : findBuiltInStyle(id))
    },
    close: (name) => {
      if (name === 'cellXfs') isCellStyle = false
    },
  })
  if (path) await archive.readText(path, scan)
  return styles
}
