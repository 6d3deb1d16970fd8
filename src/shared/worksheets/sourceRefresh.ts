import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import type { CellFormat } from './cellFormat'
import { type CellsDraft, EMPTY_ROW, eachCell, withCells } from './cellRows'
import { textScalar } from './cellScalar'
import { type GridEdit, rewriteFormulaForStructuralEdit, shiftFormulaRefs } from './formula/rewrite'
import { maxSourceRows, WORKSHEET_HARD_ROW_CAP, WORKSHEET_MAX_COL_COUNT } from './limits'
import { getSheetPopulatedBounds, mapSheets, type OpenSheet, type OpenWorkbook } from './openWorkbook'
import type { SourceColumnMeta, SourceRangeBinding } from './sourceRangeBinding'
import { hydrateDbValueToScalar, inferFormatFromSqlType } from './sourceValues'
import { mapFormulas, moveCells, rewriteAllSheetFormulas } from './structuralEdits'
import { formulaCell, isPopulated, type WorksheetCell } from './worksheetCell'
import type { WorksheetSourceColumn } from './worksheetSource'

export interface SourceRefreshInput {
  workbook: OpenWorkbook
  sheetId: string
  columns: readonly WorksheetSourceColumn[]
  rows: readonly RowValues[]
  truncated?: boolean
  totalAvailableRows?: number
  capturedAt?: string
}

export interface SourceRefreshOutcome {
  /** It needs a recalculation. */
  workbook: OpenWorkbook
  /** The rows that were taken: fewer than were fetched when the sheet could not hold them all. */
  rowCount: number
  truncated: boolean
  addedRows: number
  removedRows: number
  addedColumns: string[]
  removedColumns: string[]
  autoFilledColumns: number[]
  totalsRowShiftedTo?: number
}

/** A column of formulas beside the source's block, and the lowest of them. */
export interface ModeledColumnTemplate {
  col: number
  templateRow: number
  templateFormula: string
  templateFormat?: CellFormat
}

const MODELED_SHARE = 0.8
const HEADER_FORMAT: CellFormat = { bold: true, fillToken: 'subtle' }

/** The columns right of the block that hold a formula in most of its data rows, from the left. */
export const detectAdjacentModeledColumns = (
  sheet: Pick<OpenSheet, 'cells'>,
  sourceEndCol: number,
  dataStartRow: number,
  dataEndRow: number,
): ModeledColumnTemplate[] => {
  const found = new Map<number, { count: number; row: number; raw: string; format?: CellFormat }>()
  eachCell(
    sheet.cells,
    ({ formula, format }, row, col) => {
      if (formula) found.set(col, { count: (found.get(col)?.count ?? 0) + 1, row, raw: formula.raw, format })
    },
    { startRow: dataStartRow, endRow: dataEndRow, startCol: sourceEndCol + 1, endCol: Infinity },
  )
  return [...found]
    .filter(([, { count }]) => count / (dataEndRow - dataStartRow + 1) >= MODELED_SHARE)
    .map(([col, { row, raw, format }]) => ({
      col,
      templateRow: row,
      templateFormula: raw,
      templateFormat: format,
    }))
    .sort((a, b) => a.col - b.col)
}

/** A workbook shared without its data says that it has no rows, while their formulas and formats still stand. */
const countEmptiedRows = ({ cells, totalsRowIndex }: OpenSheet, dataStart: number): number => {
  const hasTotals = totalsRowIndex !== undefined && totalsRowIndex >= dataStart
  const isSource = (cell: WorksheetCell | undefined) => cell?.isSourceCell === true && !cell.formula
  let count = 0
  let countWithSourceCells = 0
  for (let row = dataStart; row < (hasTotals ? totalsRowIndex : cells.length); row++) {
    const cellsOfRow = cells[row] ?? EMPTY_ROW
    const isMarked = cellsOfRow.some((cell) => cell?.formula || cell?.isSourceCell)
    const isBlankAboveTotals = hasTotals && !cellsOfRow.some(isPopulated)
    if (!(isMarked || isBlankAboveTotals) || cellsOfRow.some((cell) => isSource(cell) && isPopulated(cell)))
      break
    count++
    if (cellsOfRow.some(isSource)) countWithSourceCells = count
  }
  // Formulas below the last source cell are totals that the user wrote by hand.
  return hasTotals || countWithSourceCells === 0 ? count : countWithSourceCells
}

/** Exact names pair first and each fetched column serves once, so that "ID" and "id" stay apart. */
const matchColumns = (binding: SourceRangeBinding, fetched: readonly WorksheetSourceColumn[]) => {
  const unmatched = [...fetched]
  const matches = new Map<SourceColumnMeta, WorksheetSourceColumn>()
  for (const fold of [(name: string) => name, (name: string) => name.toLowerCase()])
    for (const bound of binding.columns) {
      const index = matches.has(bound)
        ? -1
        : unmatched.findIndex(({ name }) => fold(name) === fold(bound.name))
      const [match] = index < 0 ? [] : unmatched.splice(index, 1)
      if (match) matches.set(bound, match)
    }
  return {
    kept: binding.columns.flatMap((bound): SourceColumnMeta | [] => {
      const match = matches.get(bound)
      return match ? { ...bound, name: match.name, sqlType: match.dataType || bound.sqlType } : []
    }),
    removed: binding.columns.filter((bound) => !matches.has(bound)),
    added: unmatched.slice(0, Math.max(0, WORKSHEET_MAX_COL_COUNT - 1 - binding.endCol)).map(
      ({ name, dataType = '' }, index): SourceColumnMeta => ({
        name,
        sqlType: dataType,
        inferredFormat: inferFormatFromSqlType(dataType, name),
        colOffset: binding.endCol - binding.startCol + 1 + index,
      }),
    ),
  }
}

const changeSheet = (workbook: OpenWorkbook, sheetId: string, change: (sheet: OpenSheet) => OpenSheet) =>
  mapSheets(workbook, (sheet) => (sheet.id === sheetId ? change(sheet) : sheet))

const applyGridEdit = (workbook: OpenWorkbook, sheetId: string, edit: GridEdit): OpenWorkbook =>
  changeSheet({ ...workbook, sheets: rewriteAllSheetFormulas(workbook.sheets, edit) }, sheetId, (sheet) =>
    moveCells(sheet, edit),
  )

/** Puts rows under the last data row. Totals take them in, and modelled columns go on into them. */
const appendRows = (
  workbook: OpenWorkbook,
  { id, name }: OpenSheet,
  block: { endCol: number; dataStart: number; dataEnd: number },
  count: number,
): { workbook: OpenWorkbook; filledColumns: number[] } => {
  const { endCol, dataStart, dataEnd } = block
  const edit = { kind: 'insert_rows', sheetName: name, atRow: dataEnd + 1, count } as const
  const modeledIn = (sheet: OpenSheet) => detectAdjacentModeledColumns(sheet, endCol, dataStart, dataEnd)
  const filledColumns = workbook.sheets
    .filter((sheet) => sheet.id === id)
    .flatMap(modeledIn)
    .map(({ col }) => col)
  // In a formula of the data rows, a relative end means "up to my row", not "up to the last".
  const isInData = (row: number, col: number) =>
    row === dataEnd || (row >= dataStart && row < dataEnd && filledColumns.includes(col))

  const extended = mapSheets(workbook, (sheet) => {
    const rewritten = mapFormulas(sheet, (raw, row, col) =>
      rewriteFormulaForStructuralEdit(raw, sheet.name, {
        ...edit,
        expandTouchingRanges: sheet.id === id && isInData(row, col) ? 'absolute' : 'all',
      }),
    )
    if (sheet.id !== id) return rewritten
    const moved = moveCells(rewritten, edit)
    const cells = withCells(moved.cells, (draft) => {
      for (const { col, templateRow, templateFormula, templateFormat } of modeledIn(moved))
        for (let row = dataEnd + 1; row <= dataEnd + count; row++)
          draft.set(
            row,
            col,
            formulaCell(shiftFormulaRefs(templateFormula, row - templateRow, 0), templateFormat),
          )
    })
    return { ...moved, cells }
  })
  return { workbook: extended, filledColumns }
}

const writeColumn = (
  draft: CellsDraft,
  { startRow, startCol, hasHeaderRow }: SourceRangeBinding,
  { name, sqlType, inferredFormat, colOffset }: SourceColumnMeta,
  rows: readonly RowValues[],
): void => {
  const col = startCol + colOffset
  const write = (row: number, value: WorksheetCell['value'], defaultFormat: CellFormat | undefined) => {
    const format = draft.at(row, col)?.format ?? defaultFormat
    draft.set(row, col, format ? { value, format, isSourceCell: true } : { value, isSourceCell: true })
  }
  if (hasHeaderRow) write(startRow, textScalar(name), HEADER_FORMAT)
  const keys = Object.keys(rows[0] ?? {})
  const key = keys.includes(name) ? name : keys.find((other) => other.toLowerCase() === name.toLowerCase())
  const read = cellReader(key ?? name)
  const format = inferredFormat === 'general' ? undefined : { numberFormat: inferredFormat }
  rows.forEach((values, index) => {
    write(startRow + Number(hasHeaderRow) + index, hydrateDbValueToScalar(read(values), sqlType), format)
  })
}

/** Nothing for a totals row that was among the deleted ones. */
const movedTotalsRow = (row: number | undefined, oldEnd: number, newEnd: number): number | undefined => {
  if (row === undefined || row <= Math.min(oldEnd, newEnd)) return row
  return row > oldEnd ? row + newEnd - oldEnd : undefined
}

/** Writes freshly fetched rows over a sheet's block, by position, and fits the model around it to their number. */
export const applySourceRefresh = (input: SourceRefreshInput): SourceRefreshOutcome => {
  const { sheetId } = input
  const before = input.workbook.sheets.find(({ id }) => id === sheetId)
  if (!before) throw new Error(`Sheet "${sheetId}" not found in workbook`)
  const { name: sheetName, sourceBinding: binding } = before
  if (!binding) throw new Error(`Sheet "${sheetName}" does not have a SourceRangeBinding`)

  const { kept, removed, added } = matchColumns(binding, input.columns)
  const columns = [...kept, ...added]
  const room = Math.min(WORKSHEET_HARD_ROW_CAP - binding.startRow - 2, maxSourceRows(columns.length))
  const rows = input.rows.slice(0, Math.max(0, room))
  const truncated = input.truncated === true || rows.length < input.rows.length
  const dataStart = binding.startRow + Number(binding.hasHeaderRow)
  const oldEnd = dataStart + (binding.rowCount || countEmptiedRows(before, dataStart)) - 1
  const newEnd = dataStart + rows.length - 1
  const endCol = binding.endCol + added.length
  const totalsRowIndex = movedTotalsRow(before.totalsRowIndex, oldEnd, newEnd)

  let { workbook } = input
  let filledColumns: number[] = []
  if (added.length > 0) {
    const edit = { kind: 'insert_cols', sheetName, atCol: binding.endCol + 1, count: added.length } as const
    workbook = applyGridEdit(workbook, sheetId, edit)
  }
  if (newEnd > oldEnd) {
    const block = { endCol, dataStart, dataEnd: oldEnd }
    ;({ workbook, filledColumns } = appendRows(workbook, before, block, newEnd - oldEnd))
  } else if (newEnd < oldEnd) {
    const edit = { kind: 'delete_rows', sheetName, atRow: newEnd + 1, count: oldEnd - newEnd } as const
    workbook = applyGridEdit(workbook, sheetId, edit)
  }

  workbook = changeSheet(workbook, sheetId, (sheet) => {
    const cells = withCells(sheet.cells, (draft) => {
      for (const { colOffset } of removed)
        for (let row = dataStart; row <= newEnd; row++)
          draft.set(row, binding.startCol + colOffset, undefined)
      for (const column of columns) writeColumn(draft, binding, column, rows)
    })
    // The sheet also keeps showing the cells that the new rows and columns pushed towards its edges.
    const { endRow: lastRow = 0, endCol: lastCol = 0 } = getSheetPopulatedBounds({ ...sheet, cells }) ?? {}
    const rowsNeeded = Math.max(newEnd + 20, (totalsRowIndex ?? 0) + 20, lastRow + 1)
    const colsNeeded = added.length > 0 ? Math.max(endCol + 5, lastCol + 1) : 0
    return {
      ...sheet,
      cells,
      totalsRowIndex,
      rowCount: Math.min(WORKSHEET_HARD_ROW_CAP, Math.max(sheet.rowCount, rowsNeeded)),
      colCount: Math.min(WORKSHEET_MAX_COL_COUNT, Math.max(sheet.colCount, colsNeeded)),
      sourceBinding: {
        ...binding,
        endRow: Math.max(binding.startRow, newEnd),
        endCol,
        columns,
        rowCount: rows.length,
        truncated,
        totalAvailableRows: input.totalAvailableRows ?? binding.totalAvailableRows,
        capturedAt: input.capturedAt ?? new Date().toISOString(),
      },
    }
  })

  return {
    workbook,
    rowCount: rows.length,
    truncated,
    addedRows: Math.max(0, newEnd - oldEnd),
    removedRows: Math.max(0, oldEnd - newEnd),
    addedColumns: added.map(({ name }) => name),
    removedColumns: removed.map(({ name }) => name),
    autoFilledColumns: filledColumns,
    totalsRowShiftedTo: totalsRowIndex,
  }
}
