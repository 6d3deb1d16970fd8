/*
 * Turns JSON of unknown shape into workbooks and summaries that keep to the types and limits of
 * this program. `normalizeWorkbookDocument` settles the identity first and then reads sheet by
 * sheet, and each sheet passes its cells through `readCell`. A broken identity refuses the whole
 * workbook with null, whereas a broken sheet, cell, width or binding is left out and the rest is
 * kept. Sound scalars, formats and bindings are passed on without a copy, so the result shares
 * them with the JSON it was read from.
 */
import { clamp } from '@/shared/clamp'
import { isRecord } from '@/shared/isRecord'
import { isStored, timeOr, trimmed } from '@/shared/storedValues'
import { CELL_ALIGNS, type CellFormat, FILL_TOKENS, NUMBER_FORMATS } from './cellFormat'
import { parseCellKey } from './cellRange'
import { type CellScalar, EMPTY, ERROR_LITERALS } from './cellScalar'
import {
  WORKSHEET_DEFAULT_COL_COUNT,
  WORKSHEET_DEFAULT_ROW_COUNT,
  WORKSHEET_HARD_ROW_CAP,
  WORKSHEET_MAX_COL_COUNT,
  WORKSHEET_SCHEMA_VERSION,
} from './limits'
import type { SourceRangeBinding } from './sourceRangeBinding'
import type { WorkbookDocument, WorksheetSheet } from './workbookDocument'
import type { WorksheetCell } from './worksheetCell'
import type { WorksheetSummary } from './worksheetSummary'

/** It names the workbook's file, so it can hold no path. */
export const isWorksheetId = (id: unknown): id is string => typeof id === 'string' && /^[\w-]{1,64}$/.test(id)

/**
 * `||` rather than `??`, so that an empty text gives way to the default name too.
 */
export const workbookNameOr = (name: unknown): string => trimmed(name) || 'Untitled Worksheet'

const isText = (value: unknown): value is string => typeof value === 'string'
/**
 * `Number.isFinite` converts nothing: the text "5" fails, and so do NaN and Infinity.
 */
const isNumber = (value: unknown): value is number => Number.isFinite(value)
const isBoolean = (value: unknown): value is boolean => typeof value === 'boolean'
const isAmong = (known: readonly unknown[]) => (value: unknown) => known.includes(value)
/**
 * The limit itself is out: below 3, the values 0, 1 and 2 pass, while 3, -1 and 1.5 fail.
 */
const isIndexBelow = (limit: number, value: unknown): value is number =>
  isNumber(value) && Number.isInteger(value) && value >= 0 && value < limit

const isScalar = (stored: unknown): stored is CellScalar => {
  if (!isRecord(stored)) return false
  switch (stored.kind) {
    case 'empty':
      return true
    case 'number':
      return isNumber(stored.value)
    case 'string':
      return isText(stored.value)
    case 'boolean':
      return isBoolean(stored.value)
    case 'date':
      return isNumber(stored.serial) && isText(stored.iso)
    case 'error':
      // `detail` may be absent or null, but anything else there has to be text.
      return isAmong(ERROR_LITERALS)(stored.code) && isText(stored.detail ?? '')
    default:
      return false
  }
}

/**
 * A Map inherits no names, so a stored member called "constructor" finds no check here and counts
 * as unsound.
 */
const FORMAT_MEMBERS = new Map<string, (value: unknown) => boolean>([
  ['numberFormat', isAmong(NUMBER_FORMATS)],
  ['decimals', isNumber],
  ['bold', isBoolean],
  ['italic', isBoolean],
  ['align', isAmong(CELL_ALIGNS)],
  ['fillToken', isAmong(FILL_TOKENS)],
  ['customNumFmt', isText],
])

const isSoundMember = (name: string, value: unknown): boolean => FORMAT_MEMBERS.get(name)?.(value) === true

/** Copies a format only to correct it, because up to 500,000 cells have one each. */
const readFormat = (stored: Record<string, unknown>): CellFormat => {
  // One unsound or unknown member is enough for a filtered copy: { bold: true, decimals: "2" }
  // becomes { bold: true }.
  for (const name in stored)
    if (!isSoundMember(name, stored[name]))
      return Object.fromEntries(
        Object.entries(stored).filter(([other, value]) => isSoundMember(other, value)),
      )
  return stored
}

/**
 * Builds a new cell from the members it knows, so others are dropped. Undefined tells `readSheet`
 * to leave the cell out.
 */
const readCell = (stored: unknown): WorksheetCell | undefined => {
  if (!isRecord(stored)) return undefined
  const { value, formula, format, isSourceCell } = stored
  const cell: WorksheetCell = {}
  if (isScalar(value)) cell.value = value
  // A readable formula keeps the cell even when its value is broken, and a broken result becomes
  // EMPTY until it is calculated again. Without one, a formula or value that is present but
  // unreadable costs the whole cell, which would otherwise pass for an empty one. A cell with just
  // a format stays.
  if (isRecord(formula) && isText(formula.raw))
    cell.formula = { raw: formula.raw, cached: isScalar(formula.cached) ? formula.cached : EMPTY }
  else if (formula || (value && !cell.value)) return undefined
  if (isRecord(format)) cell.format = readFormat(format)
  if (isBoolean(isSourceCell)) cell.isSourceCell = isSourceCell
  return cell
}

const isBinding = (stored: unknown): stored is SourceRangeBinding => {
  if (!isRecord(stored) || !Array.isArray(stored.columns)) return false
  const { startRow, endRow, rowCount, startCol, endCol, columns } = stored
  // Rows may reach the cap itself, hence the + 1, since a count of rows can equal it. Columns are
  // indexes and stay below their limit.
  return (
    [startRow, endRow, rowCount].every((row) => isIndexBelow(WORKSHEET_HARD_ROW_CAP + 1, row)) &&
    [startCol, endCol].every((col) => isIndexBelow(WORKSHEET_MAX_COL_COUNT, col)) &&
    [stored.connectionId, stored.connectionName, stored.sourceLabel, stored.sql, stored.tableName].every(
      (text) => isText(text ?? ''),
    ) &&
    columns.every(
      (column) =>
        isRecord(column) && isText(column.name) && isIndexBelow(WORKSHEET_MAX_COL_COUNT, column.colOffset),
    )
  )
}

/**
 * Rounds down before clamping: 12.7 gives 12, and 0 gives 1 where `least` is 1.
 */
const sizeOr = (stored: unknown, fallback: number, least: number, most: number): number =>
  isNumber(stored) ? clamp(Math.floor(stored), least, most) : fallback

/** A sheet may come from someone else's file: what could not be shown, calculated or exported is left out. */
const readSheet = (stored: Record<string, unknown>, index: number): WorksheetSheet => {
  // Taken out of `rest`, because the spread below would otherwise let an unsound binding or totals
  // row through.
  const { sourceBinding, totalsRowIndex, ...rest } = stored
  const cells: WorksheetSheet['cells'] = {}
  // The extent of the kept cells, but never less than the default size. It matters when the stored
  // counts are no numbers.
  let rowsInUse = WORKSHEET_DEFAULT_ROW_COUNT
  let colsInUse = WORKSHEET_DEFAULT_COL_COUNT
  const storedCells = isRecord(stored.cells) ? stored.cells : {}
  for (const key in storedCells) {
    const place = parseCellKey(key)
    const cell = readCell(storedCells[key])
    // Checked before the extent grows, so a key far beyond the limits can't stretch the sheet.
    if (!cell || !place || place.row >= WORKSHEET_HARD_ROW_CAP || place.col >= WORKSHEET_MAX_COL_COUNT)
      continue
    cells[key] = cell
    // Rows count from 0, so a cell in row 120 needs 121 rows.
    rowsInUse = Math.max(rowsInUse, place.row + 1)
    colsInUse = Math.max(colsInUse, place.col + 1)
  }
  const colWidths: WorksheetSheet['colWidths'] = {}
  for (const [col, width] of Object.entries(isRecord(stored.colWidths) ? stored.colWidths : {}))
    if (isIndexBelow(WORKSHEET_MAX_COL_COUNT, Number(col)) && isNumber(width) && width > 0)
      colWidths[Number(col)] = width
  // Settled before the sheet is put together, because the frozen rows and columns are clamped to
  // these counts.
  const rowCount = sizeOr(stored.rowCount, rowsInUse, 1, WORKSHEET_HARD_ROW_CAP)
  const colCount = sizeOr(stored.colCount, colsInUse, 1, WORKSHEET_MAX_COL_COUNT)
  return {
    ...rest,
    id: (isText(stored.id) && stored.id) || `sheet-${index + 1}`,
    name: (isText(stored.name) && stored.name) || `Sheet${index + 1}`,
    rowCount,
    colCount,
    frozenRows: sizeOr(stored.frozenRows, 0, 0, rowCount),
    frozenCols: sizeOr(stored.frozenCols, 0, 0, colCount),
    colWidths,
    cells,
    ...(isBinding(sourceBinding) && { sourceBinding }),
    ...(isIndexBelow(WORKSHEET_HARD_ROW_CAP, totalsRowIndex) && { totalsRowIndex }),
  }
}

/** What a workbook and its summary have in common. */
const readIdentity = ({ id, connectionId, name, isDraft, ...times }: Partial<WorksheetSummary>) => {
  // A connection of nothing but spaces is refused like a missing one, though a good one is kept as
  // it was stored.
  if (!isWorksheetId(id) || !connectionId || !trimmed(connectionId)) return null
  const createdAt = timeOr(times.createdAt, new Date().toISOString())
  const updatedAt = timeOr(times.updatedAt, createdAt)
  return { id, connectionId, name: workbookNameOr(name), isDraft: Boolean(isDraft), createdAt, updatedAt }
}

/** Null for JSON that is no workbook. Members that this version does not know stay. */
export const normalizeWorkbookDocument = (stored: unknown): WorkbookDocument | null => {
  if (!isStored<WorkbookDocument>(stored) || !Array.isArray(stored.sheets)) return null
  const identity = readIdentity(stored)
  if (!identity) return null
  // `index` is the place in the stored list and also counts entries that are skipped: a nameless
  // sheet after a null becomes "Sheet2".
  const sheets = stored.sheets.flatMap((sheet: unknown, index) =>
    isRecord(sheet) ? readSheet(sheet, index) : [],
  )
  const activeSheetId = (isText(stored.activeSheetId) && stored.activeSheetId) || (sheets[0]?.id ?? 'sheet-1')
  // The order matters: `stored` comes first to carry unknown members along, and the checked
  // members then overwrite their raw forms.
  return { ...stored, ...identity, schemaVersion: WORKSHEET_SCHEMA_VERSION, activeSheetId, sheets }
}

/**
 * Unlike a workbook, a summary is built from known members alone, so unknown ones are dropped.
 * Unsound counts get a fallback, and unsound source details are left out.
 */
export const normalizeSummary = (stored: unknown): WorksheetSummary | null => {
  if (!isStored<WorksheetSummary>(stored)) return null
  const identity = readIdentity(stored)
  const countOr = (count: unknown, fallback: number) => (isNumber(count) && count >= 0 ? count : fallback)
  return (
    identity && {
      ...identity,
      sheetCount: countOr(stored.sheetCount, 1),
      totalPopulatedCells: countOr(stored.totalPopulatedCells, 0),
      formulaCount: countOr(stored.formulaCount, 0),
      ...(isText(stored.sourceLabel) && { sourceLabel: stored.sourceLabel }),
      ...(isNumber(stored.sourceRowCount) && { sourceRowCount: stored.sourceRowCount }),
    }
  )
}
