/*
 * Builds new draft workbooks in memory, either with one blank sheet or with one sheet filled from
 * a grid's columns and rows. Both ways end in the same helper, which wraps the finished sheet and
 * stamps it with a single time. For a grid snapshot the columns are cut and described first,
 * because their number decides how many rows fit. Cells, column widths and the source binding are
 * then derived from those cut lists, so they agree with each other.
 */
import { clamp } from '@/shared/clamp'
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { type CellRows, cellAt, NO_CELLS, withCells } from '@/shared/worksheets/cellRows'
import {
  maxSourceRows,
  WORKSHEET_DEFAULT_COL_COUNT,
  WORKSHEET_DEFAULT_ROW_COUNT,
  WORKSHEET_HARD_ROW_CAP,
  WORKSHEET_MAX_COL_COUNT,
  WORKSHEET_SCHEMA_VERSION,
} from '@/shared/worksheets/limits'
import { blankSheet, type OpenSheet, type OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import { sanitizeSheetName } from '@/shared/worksheets/sheetNames'
import { describeSourceColumns } from '@/shared/worksheets/sourceColumns'
import type { SourceColumnMeta } from '@/shared/worksheets/sourceRangeBinding'
import { readSourceValue } from '@/shared/worksheets/sourceValues'
import { getCellDisplayText } from '@/shared/worksheets/worksheetCell'
import type { WorksheetQuerySource, WorksheetTableSource } from '@/shared/worksheets/worksheetSource'
import type { GridSnapshotPayload } from './gridSnapshotPayload'

const WIDTH_SAMPLE_ROWS = 50

export const UNTITLED_WORKSHEET = 'Untitled Worksheet'

/**
 * The time in base 36 and a short random part. Two ids made in the same millisecond differ only by
 * that random part.
 */
export const generateId = (prefix: 'ws' | 'sheet' | 'src'): string =>
  `${prefix}_${Date.now().toString(36)}_${Math.random().toString(36).slice(2, 8)}`

export const estimateColumnWidth = (header: string, samples: string[]): number => {
  // The header counts two characters more than its length. It also gives `Math.max` a value when
  // there are no samples.
  const longest = Math.max(header.length + 2, ...samples.map(({ length }) => length))
  // Ten characters give 7.2 × 10 + 24 = 96. Up to 8 characters the result is 82, and from 30
  // characters on it stays at 240.
  return clamp(Math.round(7.2 * longest + 24), 82, 240)
}

/**
 * Both times must be the same string, because `isUntouchedBlank` takes any difference between them
 * as a change.
 */
const draftWith = (sheet: OpenSheet, connectionId: string, name: string, now: string): OpenWorkbook => ({
  id: generateId('ws'),
  schemaVersion: WORKSHEET_SCHEMA_VERSION,
  connectionId,
  name,
  isDraft: true,
  activeSheetId: sheet.id,
  sheets: [sheet],
  createdAt: now,
  updatedAt: now,
})

export const createBlankWorkbook = (connectionId: string, name = UNTITLED_WORKSHEET): OpenWorkbook =>
  draftWith(blankSheet(generateId('sheet'), 'Sheet1'), connectionId, name, new Date().toISOString())

/** Whether a blank workbook is as it was made: no cell written, no sheet added, no name given. */
export const isUntouchedBlank = ({ isDraft, createdAt, updatedAt, sheets }: OpenWorkbook): boolean =>
  isDraft && updatedAt === createdAt && sheets.every(({ cells }) => cells.length === 0)

/**
 * Row 0 gets the column names, so the data row at index 0 lands in sheet row 1. Empty values leave
 * no cell behind.
 */
const snapshotCells = (columns: SourceColumnMeta[], rows: RowValues[]): CellRows =>
  withCells(NO_CELLS, (cells) => {
    for (const column of columns) {
      const { name, inferredFormat, colOffset } = column
      cells.set(0, colOffset, {
        value: { kind: 'string', value: name },
        format: { bold: true },
        isSourceCell: true,
      })
      // A general column gets no `format` key at all, rather than one that says "general".
      const format = inferredFormat === 'general' ? undefined : { numberFormat: inferredFormat }
      const read = cellReader(name)
      rows.forEach((row, at) => {
        const value = readSourceValue(read(row), column)
        if (value.kind !== 'empty')
          cells.set(at + 1, colOffset, { value, ...(format && { format }), isSourceCell: true })
      })
    }
  })

const sourceOf = (payload: GridSnapshotPayload): WorksheetTableSource | WorksheetQuerySource => {
  const { sourceKind, sourceLabel, schema, tableName, sortBy, sql, savedQueryId, shown, hiddenColumns } =
    payload
  // Optional parts are spread in only when they hold something. An empty list has length 0, and
  // spreading 0 adds no key.
  const part = { ...(shown && { shown }), ...(hiddenColumns?.length && { hiddenColumns }) }
  // The `||` makes an empty table name fall back to the label too, not just a missing one.
  return sourceKind === 'table'
    ? {
        ...part,
        sourceKind,
        tableName: tableName || sourceLabel,
        ...(schema && { schema }),
        ...(sortBy?.length && { sortBy }),
      }
    : { ...part, sourceKind, ...(sql && { sql }), ...(savedQueryId && { savedQueryId }) }
}

/** With as many of the rows and columns as a workbook can hold and still be saved. */
export const createWorkbookFromGridSnapshot = (
  payload: GridSnapshotPayload,
  connectionId: string,
  connectionName: string,
): OpenWorkbook => {
  const { sourceLabel, totalAvailableRows } = payload
  const now = new Date().toISOString()
  // The offset is the position after the cut, and it is the column index used for cells, widths
  // and the binding alike.
  const columns = describeSourceColumns(payload.columns.slice(0, WORKSHEET_MAX_COL_COUNT), payload.rows).map(
    (column, colOffset) => ({ ...column, colOffset }),
  )
  // The header takes a row of its own, so even at the hard cap minus 2 the sheet has a row left
  // below the data.
  const rows = payload.rows.slice(0, Math.min(WORKSHEET_HARD_ROW_CAP - 2, maxSourceRows(columns.length)))
  const cells = snapshotCells(columns, rows)
  // Measures the text as displayed, not the raw value, so the cells must be filled first. Row `at
  // + 1` skips the header.
  const widthOf = ({ name, colOffset }: SourceColumnMeta) =>
    estimateColumnWidth(
      name,
      rows.slice(0, WIDTH_SAMPLE_ROWS).map((_, at) => getCellDisplayText(cellAt(cells, at + 1, colOffset))),
    )
  // The sheet gets 50 rows and 8 columns of spare room, within its limits. With the header in row
  // 0, `endRow` equals the number of data rows: three rows end at row 3, and none leaves just the
  // header at 0. The binding counts as truncated when the payload says so, or when fewer rows were
  // kept than the payload brought or the known total.
  const sheet: OpenSheet = {
    id: generateId('sheet'),
    name: sanitizeSheetName(payload.sheetName ?? payload.tableName ?? sourceLabel),
    rowCount: clamp(rows.length + 50, WORKSHEET_DEFAULT_ROW_COUNT, WORKSHEET_HARD_ROW_CAP),
    colCount: clamp(columns.length + 8, WORKSHEET_DEFAULT_COL_COUNT, WORKSHEET_MAX_COL_COUNT),
    frozenRows: 1,
    frozenCols: 0,
    colWidths: Object.fromEntries(columns.map((column) => [column.colOffset, widthOf(column)])),
    cells,
    sourceBinding: {
      id: generateId('src'),
      connectionId,
      connectionName,
      sourceLabel,
      ...sourceOf(payload),
      startRow: 0,
      startCol: 0,
      endRow: rows.length,
      endCol: Math.max(0, columns.length - 1),
      hasHeaderRow: true,
      columns,
      rowCount: rows.length,
      truncated:
        payload.truncated === true || rows.length < Math.max(payload.rows.length, totalAvailableRows ?? 0),
      ...(totalAvailableRows !== undefined && { totalAvailableRows }),
      capturedAt: now,
    },
  }
  // A name of nothing but spaces counts as none, and the draft is then named after its source, or
  // after the sheet if the label is empty.
  return draftWith(sheet, connectionId, payload.name?.trim() || `${sourceLabel || sheet.name} — Draft`, now)
}
