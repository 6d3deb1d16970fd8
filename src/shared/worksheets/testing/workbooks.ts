/*
 * Builds small sheets and workbooks for tests from A1 addresses and reads them back the same way.
 * Entries pass through the parsing that typed input gets, but nothing here calculates: a formula
 * keeps an empty result until the test recalculates.
 */
import { isFormulaText, parseRawInputToScalar } from '@/shared/worksheets/cellInput'
import { cellAt, withCells } from '@/shared/worksheets/cellRows'
import { blankSheet, type OpenSheet, type OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import { a1ToCoord } from '@/shared/worksheets/references'
import { formulaCell, getCellDisplayText, type WorksheetCell } from '@/shared/worksheets/worksheetCell'

/** By A1 address: what is typed there, a whole cell, or nothing to empty it. */
export type Entries = Record<string, string | number | WorksheetCell | undefined>

/**
 * Throws on a bad address, so a slip in a test fails at once and isn't taken for an empty cell.
 */
const placeOf = (address: string) => {
  const place = a1ToCoord(address)
  if (!place) throw new Error(`${address} is no address`)
  return place
}

const typedCell = (text: string): WorksheetCell =>
  isFormulaText(text) ? formulaCell(text) : { value: parseRawInputToScalar(text).scalar }

export const withEntries = (sheet: OpenSheet, entries: Entries): OpenSheet => ({
  ...sheet,
  cells: withCells(sheet.cells, (draft) => {
    for (const [address, entry] of Object.entries(entries)) {
      const { row, col } = placeOf(address)
      // Numbers become text first, so 5 and "5" give the same cell. Whole cells and undefined go
      // in untouched.
      draft.set(row, col, entry === undefined || typeof entry === 'object' ? entry : typedCell(String(entry)))
    }
  }),
})

/** Its name is its id too. */
export const sheetOf = (entries: Entries, name = 'Sheet1'): OpenSheet =>
  withEntries(blankSheet(name, name), entries)

/**
 * Identity and times are fixed, so equal sheets give equal workbooks.
 */
export const workbookOf = (...sheets: OpenSheet[]): OpenWorkbook => ({
  id: 'ws_1',
  schemaVersion: 1,
  connectionId: 'connection-1',
  name: 'Plan',
  isDraft: false,
  activeSheetId: sheets[0]?.id ?? 'sheet-1',
  sheets,
  createdAt: '2026-01-01T00:00:00.000Z',
  updatedAt: '2026-01-01T00:00:00.000Z',
})

/**
 * Undefined for an empty cell and also for a sheet index that doesn't exist.
 */
export const cellOf = (
  workbook: OpenWorkbook,
  address: string,
  sheetIndex = 0,
): WorksheetCell | undefined => {
  const { row, col } = placeOf(address)
  return cellAt(workbook.sheets[sheetIndex]?.cells ?? [], row, col)
}

export const shownAt = (workbook: OpenWorkbook, address: string, sheetIndex = 0): string =>
  getCellDisplayText(cellOf(workbook, address, sheetIndex))
