/*
 * Converts between A1 text and zero-based coordinates. Reading builds up from column letters to a
 * cell, then a cell with its sheet, then a range of two such cells; text that doesn't fit gives
 * undefined instead of throwing. Writing goes back through the same layers, and a coordinate off
 * the sheet turns the whole reference into #REF!. "$" marks and the sheet name travel with the
 * coordinate, while quotes are dropped on reading and decided afresh on writing.
 */
import type { CellCoord, CellRange } from './cellRange'
import { MAX_EXCEL_COL, MAX_EXCEL_ROW } from './limits'

/** A place as A1 text names it; `absRow` and `absCol` tell where a "$" stands. */
export interface A1Coord extends CellCoord {
  absRow: boolean
  absCol: boolean
}

export interface QualifiedCellRef extends A1Coord {
  sheetName?: string
}

/** Its corners keep the order in which they were written. */
interface QualifiedRangeRef extends CellRange {
  sheetName?: string
  absStartRow: boolean
  absStartCol: boolean
  absEndRow: boolean
  absEndCol: boolean
}

const BROKEN = '#REF!'
const A1_REGEX = /^(\$?)([A-Za-z]{1,4})(\$?)([1-9]\d*)$/
/**
 * A quote inside the name is doubled, and the closing one must stand right before "!".
 */
const QUOTED_SHEET_RE = /^'((?:[^']|'')*)'!/

/** A is 0, Z is 25, AA is 26; -1 for anything but letters. */
export const letterToColIndex = (letters: string): number => {
  let count = 0
  for (let at = 0; at < letters.length; at++) {
    // Setting bit 0x20 folds capitals onto small letters, so "A" and "a" both give 1; digits and
    // accented letters fall outside 1 to 26.
    const place = (letters.charCodeAt(at) | 0x20) - 0x60
    if (place < 1 || place > 26) return -1
    // The digits run from 1 to 26 with no zero: "AA" is 1 * 26 + 1 = 27, and less one that is
    // column 26. Empty text stays at 0 and so gives -1.
    count = count * 26 + place
  }
  return count - 1
}

export const colIndexToLetter = (col: number): string => {
  if (!Number.isInteger(col)) return ''
  let letters = ''
  // One is taken off before each division because Z is 26, not a carry. Column 701 starts at 702,
  // gives Z and leaves 26, which gives Z again and leaves 0: "ZZ". A negative column never enters
  // the loop and gives empty text.
  for (let count = col + 1; count > 0; count = Math.floor((count - 1) / 26))
    letters = String.fromCharCode(65 + ((count - 1) % 26)) + letters
  return letters
}

export const coordToA1 = (row: number, col: number, absRow = false, absCol = false): string => {
  const letters = colIndexToLetter(col)
  return letters && row >= 0 ? `${absCol ? '$' : ''}${letters}${absRow ? '$' : ''}${row + 1}` : BROKEN
}

export const a1ToCoord = (text: string): A1Coord | undefined => {
  const match = A1_REGEX.exec(text.trim())
  if (!match) return undefined
  const [, colMark, letters = '', rowMark, digits] = match
  return {
    row: Number(digits) - 1,
    col: letterToColIndex(letters),
    absRow: rowMark === '$',
    absCol: colMark === '$',
  }
}

/** The cell that a formula means by this text. Beyond XFD1048576 the text is a name. */
export const parseCellPart = (text: string): A1Coord | undefined => {
  const coord = a1ToCoord(text)
  return coord && coord.col <= MAX_EXCEL_COL && coord.row <= MAX_EXCEL_ROW ? coord : undefined
}

export const parseQualifiedCellRef = (text: string): QualifiedCellRef | undefined => {
  const trimmed = text.trim()
  const on = (sheetName: string, cellStart: number) => {
    const coord = a1ToCoord(trimmed.slice(cellStart))
    return coord && { sheetName, ...coord }
  }
  if (trimmed.startsWith("'")) {
    const [prefix, quoted = ''] = QUOTED_SHEET_RE.exec(trimmed) ?? []
    return prefix ? on(quoted.replaceAll("''", "'"), prefix.length) : undefined
  }
  const bang = trimmed.indexOf('!')
  return bang < 0 ? a1ToCoord(trimmed) : on(trimmed.slice(0, bang), bang + 1)
}

export const rangeRefBetween = (start: A1Coord, end: A1Coord, sheetName?: string): QualifiedRangeRef => ({
  ...(sheetName !== undefined && { sheetName }),
  startRow: start.row,
  startCol: start.col,
  endRow: end.row,
  endCol: end.col,
  absStartRow: start.absRow,
  absStartCol: start.absCol,
  absEndRow: end.absRow,
  absEndCol: end.absCol,
})

export const parseQualifiedRangeRef = (text: string): QualifiedRangeRef | undefined => {
  // The last colon parts the corners, since a quoted sheet name may hold one too, as in
  // 'a:b'!B5:$A$1.
  const colon = text.lastIndexOf(':')
  if (colon < 0) return undefined
  const start = parseQualifiedCellRef(text.slice(0, colon))
  const end = parseQualifiedCellRef(text.slice(colon + 1))
  // The sheet written before the first corner holds for the whole range.
  return start && end && rangeRefBetween(start, end, start.sheetName)
}

/** Excel takes a name that begins so for a cell in its other notation, where R1C1 stands for A1. */
const R1C1_START = /^(r|c|rc)(\d|$)/i

/**
 * Quotes are needed where the bare name would read as something else: a cell (Sale2024, but not
 * Sales2024 with its five letters), a row or column mark, or a boolean.
 */
const needsSheetQuoting = (sheetName: string): boolean =>
  !/^[A-Za-z_][\w.]*$/.test(sheetName) ||
  A1_REGEX.test(sheetName) ||
  R1C1_START.test(sheetName) ||
  /^(true|false)$/i.test(sheetName)

export const formatSheetPrefix = (sheetName: string | undefined): string => {
  if (!sheetName) return ''
  return needsSheetQuoting(sheetName) ? `'${sheetName.replaceAll("'", "''")}'!` : `${sheetName}!`
}

export const formatCellRef = (ref: CellCoord & Partial<QualifiedCellRef>): string => {
  const cell = coordToA1(ref.row, ref.col, ref.absRow, ref.absCol)
  return cell === BROKEN ? BROKEN : formatSheetPrefix(ref.sheetName) + cell
}

export const formatRangeRef = (ref: CellRange & Partial<QualifiedRangeRef>): string => {
  const start = coordToA1(ref.startRow, ref.startCol, ref.absStartRow, ref.absStartCol)
  const end = coordToA1(ref.endRow, ref.endCol, ref.absEndRow, ref.absEndCol)
  // One broken corner breaks the range, and the sheet prefix goes with it.
  return start === BROKEN || end === BROKEN ? BROKEN : `${formatSheetPrefix(ref.sheetName)}${start}:${end}`
}
