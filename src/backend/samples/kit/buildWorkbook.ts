/*
 * Turns a sample's model and the rows of its table into a calculated workbook of two sheets.
 * makeWorksheet reads the rows, lays out the model sheet and the data sheet, binds the source
 * columns to their table, then recalculates and widens columns. Both sheets are written with the
 * helpers from startSheet, which fill the placeholders in formulas. The named ranges, the totals
 * row and the binding must come from the same rows, or the model's formulas would miss data. Cell
 * indexes count from zero, but row numbers inside formulas count from one.
 */
import type { SampleConnection } from '@/backend/samples/samplePack'
import { recalculateWorkbook } from '@/shared/worksheets/calculation/recalculate'
import type { CellFormat } from '@/shared/worksheets/cellFormat'
import { makeCellKey } from '@/shared/worksheets/cellRange'
import { cellAt, eachCell } from '@/shared/worksheets/cellRows'
import {
  WORKSHEET_DEFAULT_COL_COUNT,
  WORKSHEET_DEFAULT_ROW_COUNT,
  WORKSHEET_MAX_COL_WIDTH,
  WORKSHEET_SCHEMA_VERSION,
} from '@/shared/worksheets/limits'
import { mapSheets, type OpenSheet, openWorkbook, toWorkbookDocument } from '@/shared/worksheets/openWorkbook'
import { colIndexToLetter, formatSheetPrefix } from '@/shared/worksheets/references'
import type { SourceRangeBinding } from '@/shared/worksheets/sourceRangeBinding'
import type { WorkbookDocument, WorksheetSheet } from '@/shared/worksheets/workbookDocument'
import {
  formulaCell,
  getCellDisplayScalar,
  getCellDisplayText,
  runsOnOver,
  type WorksheetCell,
} from '@/shared/worksheets/worksheetCell'
import type { DataSheet, ModelSheet, ModelWorkbook, SheetHead } from './modelWorkbook'
import { readSeededRows, readTableRowsSafe, type SeedDatabase, type SeedRow } from './sqliteFile'

/** The values for the placeholders in formulas. */
type Names = Record<string, string | number>

/** Room below the data for formulas of one's own. */
const SPARE_ROWS = 21

/**
 * Column E. The inputs take A to C, so D stays blank between the two blocks.
 */
const SUMMARY_COL = 4

const SUBTLE = { bold: true, fillToken: 'subtle' } as const

const valueCell = (value: string | number, format?: CellFormat): WorksheetCell => ({
  value: typeof value === 'number' ? { kind: 'number', value } : { kind: 'string', value },
  ...(format && { format }),
})

/**
 * The returned writers change the very sheet that is returned with them. `names` must hold `first`
 * and `last`, because `{above}` is built from them.
 */
const startSheet = ({ id, name, colWidths }: SheetHead, names: Names) => {
  const sheet: WorksheetSheet = {
    id,
    name,
    rowCount: WORKSHEET_DEFAULT_ROW_COUNT,
    colCount: WORKSHEET_DEFAULT_COL_COUNT,
    frozenRows: 0,
    frozenCols: 0,
    colWidths: { ...colWidths },
    cells: {},
  }
  const fillIn = (formula: string, row: number, col: number) => {
    const letter = colIndexToLetter(col)
    // `r` and `above` come last, so they win over a column heading of the same name. In the second
    // column, with first 2 and last 4, `{above}` becomes B2:B4.
    const known: Names = { ...names, r: row + 1, above: `${letter}${names.first}:${letter}${names.last}` }
    // An unknown placeholder stays in the formula as written, braces included.
    return formula.replace(/\{([^}]+)\}/g, (placeholder, key: string) => String(known[key] ?? placeholder))
  }
  // Text that begins with "=" becomes a formula. Without content the cell still gets its format,
  // so a totals row keeps its fill under columns that have no total.
  const put = (row: number, col: number, content: string | number | undefined, format?: CellFormat) => {
    const isFormula = typeof content === 'string' && content.startsWith('=')
    sheet.cells[makeCellKey(row, col)] = isFormula
      ? formulaCell(fillIn(content, row, col), format)
      : content === undefined
        ? { format }
        : valueCell(content, format)
  }
  /** Writes a value from the database. It's never a formula, even if it begins like one. */
  const putSource = (row: number, col: number, value: string | number, format?: CellFormat) => {
    sheet.cells[makeCellKey(row, col)] = { ...valueCell(value, format), isSourceCell: true }
  }
  return { sheet, put, putSource }
}

const buildDataSheet = (data: DataSheet, rows: readonly SeedRow[]): WorksheetSheet => {
  const sourceColumns = Object.entries(data.sourceColumns)
  // This zero-based index equals the one-based number of the last data row. Three rows give 4: the
  // data stands in rows 2 to 4, the totals in row 5.
  const totalsRow = rows.length + 1
  const { sheet, put, putSource } = startSheet(data, { first: 2, last: totalsRow, total: totalsRow + 1 })
  for (const [col, [name, { format, total }]] of sourceColumns.entries()) {
    putSource(0, col, name, { ...SUBTLE, align: format ? 'right' : 'left' })
    // A missing value becomes 0 in a column with a format, and empty text in one without.
    for (const [index, row] of rows.entries())
      putSource(index + 1, col, row[name] ?? (format ? 0 : ''), format)
    if (col === 0) put(totalsRow, col, total ?? 'Totals', SUBTLE)
    else put(totalsRow, col, total, { ...format, ...SUBTLE })
  }
  // Formula columns follow the source columns directly. nameRanges and bindToTable count on this
  // order.
  for (const [offset, [heading, column]] of Object.entries(data.formulaColumns).entries()) {
    const { formula, format, total } = column
    const col = sourceColumns.length + offset
    put(0, col, heading, { bold: true, fillToken: 'accent-soft', align: format ? 'right' : 'center' })
    for (let row = 1; row < totalsRow; row++) put(row, col, formula, format ?? { align: 'center' })
    put(totalsRow, col, total, { ...format, ...SUBTLE })
  }
  // The heading and the totals take two of the spare rows, so at least 19 stay free below the
  // totals.
  return {
    ...sheet,
    rowCount: Math.max(sheet.rowCount, rows.length + SPARE_ROWS),
    frozenRows: 1,
    totalsRowIndex: totalsRow,
  }
}

/** Each column of the data sheet as an absolute range, by its heading. */
const nameRanges = ({ name, sourceColumns, formulaColumns }: DataSheet, rowCount: number): Names => {
  // The order must match the columns of buildDataSheet. With three rows the second heading stands
  // for $B$2:$B$4, which leaves out the totals row, so a sum over the range doesn't count
  // everything twice.
  const headings = [...Object.keys(sourceColumns), ...Object.keys(formulaColumns)]
  const rangeOf = (letter: string) => `${formatSheetPrefix(name)}$${letter}$2:$${letter}$${rowCount + 1}`
  return Object.fromEntries(headings.map((heading, col) => [heading, rangeOf(colIndexToLetter(col))]))
}

const buildModelSheet = (model: ModelSheet, rows: readonly SeedRow[], ranges: Names): WorksheetSheet => {
  const { inputs, summary, table } = model
  const keys = typeof table.keys === 'function' ? table.keys(rows) : table.keys
  // Leaves one empty row under the longer block. Four inputs and three summary rows give index 6,
  // which is row 7. Five keys then fill rows 8 to 12, and the totals stand in row 13.
  const headRow = Math.max(inputs.rows.length, summary.rows.length) + 2
  const totalRow = headRow + keys.length + 1
  // The row numbers come after the ranges, so a data column headed "first", "last" or "total"
  // can't replace them.
  const { sheet, put } = startSheet(model, {
    ...ranges,
    first: headRow + 2,
    last: totalRow,
    total: totalRow + 1,
  })

  put(0, 0, inputs.headings[0], { bold: true, fillToken: 'accent-soft' })
  put(0, 1, inputs.headings[1], { bold: true, fillToken: 'accent-soft', align: 'right' })
  put(0, 2, inputs.headings[2], { italic: true, fillToken: 'accent-soft' })
  // Values land in column B from row 2 on, so a formula that refers to one by its address depends
  // on the order of the inputs.
  for (const [index, [label, value, format, note]] of inputs.rows.entries()) {
    put(index + 1, 0, label, { bold: true })
    put(index + 1, 1, value, { ...format, bold: true, fillToken: 'amber' })
    put(index + 1, 2, note)
  }

  put(0, SUMMARY_COL, summary.headings[0], { bold: true, fillToken: 'mint' })
  put(0, SUMMARY_COL + 1, summary.headings[1], { bold: true, fillToken: 'mint', align: 'right' })
  for (const [index, [label, formula, format]] of summary.rows.entries()) {
    put(index + 1, SUMMARY_COL, label, { bold: true })
    put(index + 1, SUMMARY_COL + 1, formula, { ...format, bold: true, fillToken: 'mint' })
  }

  put(headRow, 0, table.keyHeading, { ...SUBTLE, align: 'left' })
  // Keys bypass `put`, so one that begins with "=" stays text.
  for (const [index, key] of keys.entries())
    sheet.cells[makeCellKey(headRow + 1 + index, 0)] = valueCell(key, { bold: true })
  put(totalRow, 0, table.totalLabel, SUBTLE)
  for (const [offset, [heading, column]] of Object.entries(table.columns).entries()) {
    const { formula, format, total } = column
    const look = format ?? { align: 'center' }
    put(headRow, offset + 1, heading, { ...SUBTLE, align: format ? 'right' : 'center' })
    for (const [index, key] of keys.entries()) {
      // A function can give each key its own formula. Its result still goes through `put`, so
      // placeholders work there too.
      put(headRow + 1 + index, offset + 1, typeof formula === 'string' ? formula : formula(key, index), look)
    }
    put(totalRow, offset + 1, total, { ...look, ...SUBTLE })
  }
  return sheet
}

/**
 * Each alias equals its heading, because buildDataSheet looks values up by that name. Sorting by
 * the first column keeps the order of rows steady.
 */
const selectRows = ({ tableName, sourceColumns }: DataSheet): string => {
  const columns = Object.entries(sourceColumns).map(([name, { sql }]) => (sql ? `(${sql}) AS ${name}` : name))
  return `SELECT ${columns.join(', ')} FROM ${tableName} ORDER BY 1`
}

/**
 * Covers the heading and the data rows only, with both ends included; totals and formula columns
 * lie outside. One computed column is enough to bind to the query instead of the table.
 */
const bindToTable = (data: DataSheet, rowCount: number) => {
  const { tableName } = data
  const sourceColumns = Object.entries(data.sourceColumns)
  return {
    ...(sourceColumns.some(([, { sql }]) => sql)
      ? ({ sourceKind: 'sql', sql: selectRows(data) } as const)
      : ({ sourceKind: 'table', schema: 'main', tableName } as const)),
    sourceLabel: tableName,
    startRow: 0,
    startCol: 0,
    endRow: rowCount,
    endCol: sourceColumns.length - 1,
    hasHeaderRow: true,
    columns: sourceColumns.map(([name, { sqlType, format }], colOffset) => ({
      name,
      sqlType,
      inferredFormat: format?.numberFormat ?? 'general',
      colOffset,
    })),
    rowCount,
    truncated: false,
    totalAvailableRows: rowCount,
  } satisfies Partial<SourceRangeBinding>
}

const CELL_PADDING = 18

/** The width of the mark before a heading over formulas. */
const FX_MARK_WIDTH = 24

/** Estimates the width by the kinds of letters, because nothing here can measure text. */
const estimateWidth = (cell: WorksheetCell): number => {
  const text = getCellDisplayText(cell)
  if (getCellDisplayScalar(cell).kind !== 'string') return text.length * 7.2
  // A letter can count in two groups: M is both a capital and wide. "Mill" gives 28 - 9.6 + 1.3 +
  // 3.6 = 23.3, or about 24.7 in bold.
  const count = (letters: RegExp) => text.match(letters)?.length ?? 0
  const width =
    text.length * 7 -
    count(/[ fijlrtI.,:;()/'-]/g) * 3.2 +
    count(/[A-HJ-Z+&]/g) * 1.3 +
    count(/[mwMW%—→]/g) * 3.6
  return cell.format?.bold ? width * 1.06 : width
}

/** Widens the columns so that a sample can be read at once. Texts may overflow into empty cells. */
const widenToFit = (sheet: OpenSheet): OpenSheet => {
  const colWidths = { ...sheet.colWidths }
  eachCell(sheet.cells, (cell, row, col) => {
    if (runsOnOver(cellAt(sheet.cells, row, col + 1), cell)) return
    // Only the data sheet has a frozen row, and its source headings are source cells, so the
    // mark's room goes to headings over formulas.
    const mark = row < sheet.frozenRows && !cell.isSourceCell ? FX_MARK_WIDTH : 0
    const needed = Math.min(WORKSHEET_MAX_COL_WIDTH, Math.ceil(estimateWidth(cell) + mark + CELL_PADDING))
    // Widths only grow, so one set by the sample is a minimum.
    colWidths[col] = Math.max(colWidths[col] ?? 0, needed)
  })
  return { ...sheet, colWidths }
}

/** Builds the workbook from the table's present rows, and calculates it. A table without any counts as untouched. */
export const makeWorksheet = (
  { model, data, ...head }: ModelWorkbook,
  { connectionId, name, sqlitePath }: SampleConnection,
  seedDatabase: SeedDatabase,
): WorkbookDocument => {
  const select = selectRows(data)
  // Both reads use the same query, so the rows have the same names either way.
  const rows = readTableRowsSafe(sqlitePath, select) ?? readSeededRows(seedDatabase, select)
  const now = new Date().toISOString()
  // The fallback id is built from the ids of workbook and sheet, so it stays the same when the
  // workbook is built again.
  const sourceBinding = {
    id: data.bindingId ?? `${head.id}-binding-${data.id}`,
    connectionId,
    connectionName: name,
    capturedAt: now,
    ...bindToTable(data, rows.length),
  }
  const document: WorkbookDocument = {
    ...head,
    schemaVersion: WORKSHEET_SCHEMA_VERSION,
    connectionId,
    isDraft: false,
    activeSheetId: model.id,
    sheets: [
      buildModelSheet(model, rows, nameRanges(data, rows.length)),
      { ...buildDataSheet(data, rows), sourceBinding },
    ],
    createdAt: now,
    updatedAt: now,
  }
  // Widening comes after the calculation, so that estimateWidth sees the calculated cells.
  return toWorkbookDocument(mapSheets(recalculateWorkbook(openWorkbook(document)), widenToFit))
}
