import { cellAt, EMPTY_ROW, withCells } from '@/shared/worksheets/cellRows'
import { type CellScalar, EMPTY } from '@/shared/worksheets/cellScalar'
import { followMovedCells, type ReadCells } from '@/shared/worksheets/formula/rewrite'
import type { OpenSheet, OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import { mapFormulas } from '@/shared/worksheets/structuralEdits'
import { getCellDisplayScalar, isPopulated, type WorksheetCell } from '@/shared/worksheets/worksheetCell'
import { findIdentity, findRowsAgain, type SoughtRows } from './findRowsAgain'
import { GoneSheet } from './goneSheet'
import {
  findRowsReadElsewhere,
  hasModelFormula,
  type ModeledColumnTemplate,
  ownReferencesOf,
  readsOtherRows,
  referencesOf,
} from './modeledColumns'
import { RowMoves } from './rowMoves'

export interface RowsToMove {
  /** The first data row on the sheet, how many there are, and how many there will be. */
  startRow: number
  count: number
  newCount: number
  /** The columns whose cells move with their row. */
  columns: ReadonlySet<number>
  models: readonly ModeledColumnTemplate[]
  /** The new values by column. For a new column the sheet has no old values to compare. */
  fetched: readonly { name: string; col: number; isNew: boolean; values: readonly CellScalar[] }[]
  /** The columns of the source's key; none when it has no key. */
  key: readonly string[]
}

export interface MovedRows {
  workbook: OpenWorkbook
  /** With their formulas as they are now, because fixed cells that they read may have moved. */
  models: readonly ModeledColumnTemplate[]
  /** Rows that the source no longer gives, and the sheet that keeps them for the user's notes. */
  gone?: { count: number; sheetName: string }
  /** The columns with typed values beside rows that have moved without them. */
  leftBehind: readonly number[]
  /** The columns whose formulas read a row elsewhere for each row here, and may read the wrong ones now. */
  uncertain: readonly number[]
}

/** Whether each row here has one of its own on another sheet, such as its budget there. */
const hasRowsElsewhere = (model: ModeledColumnTemplate, ownSheet: string): boolean =>
  findRowsReadElsewhere(ownReferencesOf(model), ownSheet).length > 0

/** Finds the cells with their column's formula, which stays in place when the rows move. */
const findModeledCells = (
  { name, cells }: OpenSheet,
  { startRow, count, models }: RowsToMove,
  areRowsKnown: boolean,
) => {
  const rowsByCol = new Map<number, ReadonlySet<number>>()
  const rowsOf = (model: ModeledColumnTemplate): ReadonlySet<number> => {
    const isWholeColumn = readsOtherRows(ownReferencesOf(model), model.templateRow, name)
    // What belongs to a row elsewhere goes with the row, if it is known by more than its figures.
    const hasOwnRows = areRowsKnown && hasRowsElsewhere(model, name)
    if (!isWholeColumn && hasOwnRows) return new Set()
    const rows = Array.from({ length: count }, (_, at) => startRow + at)
    return new Set(
      rows.filter((row) => isWholeColumn || hasModelFormula(model, cellAt(cells, row, model.col), row)),
    )
  }
  return (row: number, col: number): ModeledColumnTemplate | undefined => {
    const model = models.find((other) => other.col === col)
    if (!model) return undefined
    const rows = rowsByCol.get(col) ?? rowsOf(model)
    rowsByCol.set(col, rows)
    return rows.has(row) ? model : undefined
  }
}

const lastReadElsewhere = (cell: WorksheetCell | undefined, ownSheet: string): number =>
  Math.max(-1, ...findRowsReadElsewhere(referencesOf(cell?.formula?.raw ?? ''), ownSheet))

const isRising = (rows: readonly number[]): boolean => rows.every((row, at) => row >= (rows[at - 1] ?? row))

/**
 * The models that can be filled on. One that reads a row elsewhere for each row here can't, unless all rows are still
 * there, with the new ones below, and the last reads on furthest.
 */
const findContinued = (
  { name, cells }: OpenSheet,
  { startRow, count, models }: RowsToMove,
  newRows: readonly (number | undefined)[],
): readonly ModeledColumnTemplate[] => {
  const areAllThere = newRows.length === count && newRows.every((to) => to !== undefined && to < count)
  const templateRow = startRow + newRows.indexOf(count - 1)
  return models.flatMap((model) => {
    if (!hasRowsElsewhere(model, name)) return model
    const last = cellAt(cells, templateRow, model.col)
    const furthest = lastReadElsewhere(last, name)
    const column = cells.slice(startRow, startRow + count).map((row) => row[model.col])
    const goesOn = column.every((cell) => isPopulated(cell) && lastReadElsewhere(cell, name) <= furthest)
    return areAllThere && goesOn ? { ...model, templateRow, templateFormula: last?.formula?.raw ?? '' } : []
  })
}

/** A formula's last result, for where it can't be calculated. */
const lastResultOf = (cell: WorksheetCell): WorksheetCell => ({
  value: getCellDisplayScalar(cell),
  ...(cell.format && { format: cell.format }),
  isSourceCell: true,
})

/**
 * References to single cells follow them; ranges stay as they are, and so does what a column's formulas read for their
 * own rows. A running total goes on ending in its own row.
 */
const followRows = (
  sheets: readonly OpenSheet[],
  moves: RowMoves,
  firstRow: number,
  modelOf: (sheet: OpenSheet, row: number, col: number) => ModeledColumnTemplate | undefined,
): OpenSheet[] => {
  /** All rows go on being compared with the source's first one, whichever that is. */
  const isOfFirstRow = ({ cells }: OpenSheet, { startRow, startCol }: ReadCells) =>
    startRow === firstRow && cellAt(cells, startRow, startCol)?.isSourceCell
  return sheets.map((sheet) =>
    mapFormulas(sheet, (raw, row, col) => {
      const model = modelOf(sheet, row, col)
      const own = model ? undefined : moves.moveOf(sheet.name, row, col)
      const to = own?.sheetName ?? sheet.name
      return followMovedCells(raw, { from: sheet.name, to }, (read, at) => {
        const isShared = model?.shared?.has(at) && !isOfFirstRow(sheet, read)
        if (model && !read.isRowFixed && !isShared) return undefined
        const isReturning = to !== sheet.name
        const isRunning = read.isStartFixed && read.sheetName === to && (read.endRow === row || isReturning)
        return own && isRunning
          ? { sheetName: to, rowDelta: row + own.rowDelta - read.endRow, colDelta: 0, isEndOnly: true }
          : moves.moveOfRead(read)
      })
    }),
  )
}

/**
 * Moves the user's own cells beside a source's rows to where the source has these rows now. Doesn't write the
 * new values yet.
 */
export const moveRows = (workbook: OpenWorkbook, sheet: OpenSheet, rows: RowsToMove): MovedRows => {
  const { startRow, count, newCount, columns, models, fetched, key } = rows
  const gone = new GoneSheet(sheet, workbook)
  const hasOwnCells = (at: number) =>
    [...columns].some((col) => {
      const cell = cellAt(sheet.cells, startRow + at, col)
      return isPopulated(cell) && !cell?.isSourceCell && !modelOf(startRow + at, col)
    })
  const sought: SoughtRows = {
    before: count + gone.rows.length,
    after: newCount,
    columns: fetched
      .filter(({ isNew }) => !isNew)
      .map(({ name, col, values }) => ({
        name,
        before: (at) =>
          getCellDisplayScalar(
            at < count ? cellAt(sheet.cells, startRow + at, col) : gone.cellOf(gone.rows[at - count], col),
          ),
        after: (at) => values[at] ?? EMPTY,
      })),
    key,
    present: count,
    isImportant: (at) => at >= count || hasOwnCells(at),
  }
  const identity = findIdentity(sought)
  const modelOf = findModeledCells(sheet, rows, identity !== undefined)
  const newRows = findRowsAgain(sought, identity)
  const moves = new RowMoves({ sheet, gone, startRow, count, columns, newRows })
  const oldRows = Array.from({ length: count }, (_, at) => at)
  const continued = identity ? findContinued(sheet, rows, newRows) : models
  const kept = oldRows
    .filter((at) => newRows[at] !== undefined)
    .sort((a, b) => Number(newRows[a]) - Number(newRows[b]))
  const hasNewRows = newRows.filter((to) => to !== undefined).length < newCount
  const isUncertain = ({ col, templateRow }: ModeledColumnTemplate) => {
    if (hasNewRows && !continued.some((model) => model.col === col)) return true
    if (modelOf(templateRow, col)) return kept.some((at) => newRows[at] !== at)
    // What they read may belong to their places, as prizes do. In its order, both come to the same.
    const read = kept.map((at) => lastReadElsewhere(cellAt(sheet.cells, startRow + at, col), sheet.name))
    return !isRising(kept) && !isRising(read)
  }
  const uncertain = models
    .filter((model) => hasRowsElsewhere(model, sheet.name))
    .filter(isUncertain)
    .map(({ col }) => col)
  if (moves.returning.size === 0 && oldRows.every((at) => newRows[at] === at))
    return { workbook, models: continued, leftBehind: [], uncertain }

  for (const at of oldRows) if (newRows[at] === undefined && hasOwnCells(at)) moves.keepGone(at)
  const sheets = followRows(workbook.sheets, moves, startRow, (other, row, col) =>
    other.id === sheet.id ? modelOf(row, col) : undefined,
  )
  const cellsOf = (id: string) => sheets.find((other) => other.id === id)?.cells ?? []
  const before = cellsOf(sheet.id)
  const [, ...goneRows] = cellsOf(gone.id)

  const arriving = new Map<number | undefined, (col: number) => WorksheetCell | undefined>()
  for (const at of oldRows)
    arriving.set(newRows[at], (col) =>
      modelOf(startRow + at, col) ? undefined : cellAt(before, startRow + at, col),
    )
  for (const [goneRow, newRow] of moves.returning)
    arriving.set(newRow, (col) => {
      const cell = gone.cellOf(goneRows[goneRow], col)
      return cell?.isSourceCell && models.some((model) => model.col === col) ? undefined : cell
    })
  const cells = withCells(before, (draft) => {
    for (let newRow = 0; newRow < Math.max(count, newCount); newRow++)
      for (const col of columns) {
        const cell = arriving.get(newRow)?.(col)
        if (cell || !modelOf(startRow + newRow, col)) draft.set(startRow + newRow, col, cell)
      }
  })
  const goneCells = withCells(
    moves.stillGone.map((at) => goneRows[at] ?? EMPTY_ROW),
    (draft) => {
      for (const [at, goneRow] of moves.newlyGone)
        for (const col of columns) {
          const cell = cellAt(before, startRow + at, col)
          const isResult = cell && modelOf(startRow + at, col)
          draft.set(goneRow, gone.colOf(col), isResult ? lastResultOf(cell) : cell)
        }
    },
  )
  const leftBehind = new Set<number>()
  for (const at of oldRows)
    sheet.cells[startRow + at]?.forEach((cell, col) => {
      if (cell?.value && cell.value.kind !== 'empty' && newRows[at] !== at && !columns.has(col))
        leftBehind.add(col)
    })
  return {
    leftBehind: [...leftBehind].sort((a, b) => a - b),
    uncertain,
    workbook: gone.replaceIn({ ...workbook, sheets }, { ...sheet, cells }, goneCells),
    models: continued.map((model) => {
      const { col, templateRow: row } = model
      const templateFormula = cellAt(before, row, col)?.formula?.raw ?? model.templateFormula
      const templateRow = modelOf(row, col) ? row : startRow + (newRows[row - startRow] ?? 0)
      return { ...model, templateFormula, templateRow }
    }),
    ...(moves.newlyGone.size > 0 && { gone: { count: moves.newlyGone.size, sheetName: gone.name } }),
  }
}
