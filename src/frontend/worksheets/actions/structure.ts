/*
 * Inserts and deletes rows and columns and freezes rows at the top. Each action clamps its
 * position, limits its count and asks the source lock before anything changes. Then the grid edit
 * rewrites cells and formulas, and the sheet's own figures (size, frozen rows, totals row, source
 * block) are laid over the result. Those figures are worked out from the sheet as it was before
 * the edit, so all positions in a calculation belong to the same state.
 */
import { selectionAt } from '@/frontend/worksheets/session'
import { clamp } from '@/shared/clamp'
import { countOf } from '@/shared/counts'
import type { GridEdit } from '@/shared/worksheets/formula/rewrite'
import { WORKSHEET_HARD_ROW_CAP, WORKSHEET_MAX_COL_COUNT } from '@/shared/worksheets/limits'
import { appendRows } from '@/shared/worksheets/movingRows/appendRows'
import { isTotalsRow } from '@/shared/worksheets/movingRows/cellsOfRows'
import {
  getSheetPopulatedBounds,
  mapSheets,
  type OpenSheet,
  type OpenWorkbook,
} from '@/shared/worksheets/openWorkbook'
import type { SourceRangeBinding } from '@/shared/worksheets/sourceRangeBinding'
import { applyGridEdit } from '@/shared/worksheets/structuralEdits'
import { changeSheet, mutateWorkbook, settledScene } from './mutateWorkbook'
import { heightOf, type Scene } from './scene'
import {
  doesColBandOverlapSource,
  doesInsertColSplitSource,
  doesInsertRowSplitSource,
  doesRowBandOverlapSource,
  lockedBlock,
} from './sourceLock'

export const MAX_FROZEN_ROWS = 10

/** Lines that come or go: rows or columns from `at` on. */
interface Band {
  at: number
  count: number
}

/** Where a line lies after a deletion; nothing when it went with it. */
const survivorOf = (line: number, { at, count }: Band): number | undefined =>
  line < at ? line : line >= at + count ? line - count : undefined

/** What a deletion leaves of the lines from `start` to `end`. */
const remainderOf = (start: number, end: number, band: Band): [start: number, end: number] | undefined => {
  const [first, last] = [survivorOf(start, band) ?? band.at, survivorOf(end, band) ?? band.at - 1]
  return first <= last ? [first, last] : undefined
}

/**
 * The line at `at` itself moves too. So inserting at a block's first line shifts the block, and
 * inserting further inside moves just its end and stretches it.
 */
const pushedBy = (line: number, { at, count }: Band): number => (line >= at ? line + count : line)

/**
 * Just the id is taken from the sheet passed in; the shape is laid over the sheet in `workbook`,
 * which already has the edited cells. An undefined value in the shape overwrites as well, which is
 * how a deleted totals row or block is cleared.
 */
const withShape = (workbook: OpenWorkbook, { id }: OpenSheet, shape: Partial<OpenSheet>): OpenWorkbook =>
  mapSheets(workbook, (other) => (other.id === id ? { ...other, ...shape } : other))

const restructure = ({ workbook, sheet }: Scene, edit: GridEdit, shape: Partial<OpenSheet>): OpenWorkbook =>
  withShape(applyGridEdit(workbook, edit), sheet, shape)

/** A source without rows still takes up a blank one, which counts as soon as the block has another height. */
const withEnds = (block: SourceRangeBinding, startRow: number, endRow: number): SourceRangeBinding => {
  const moved = { ...block, startRow, endRow }
  // A block that merely moves keeps its `rowCount`. With a header and no data it is two rows high
  // and stays at 0, while a block stretched to twelve rows gets 12 - 1 = 11.
  const isResized = heightOf(moved) !== heightOf(block)
  return isResized ? { ...moved, rowCount: heightOf(moved) - Number(block.hasHeaderRow) } : moved
}

const withRowsInserted = (scene: Scene, band: Band): OpenWorkbook => {
  const { workbook, sheet } = scene
  const { name, rowCount, frozenRows, totalsRowIndex, sourceBinding: block } = sheet
  const { at, count } = band
  // A sheet without content has no bounds and gets the plain insertion.
  const bounds = getSheetPopulatedBounds(sheet)
  // Right above the totals, the rows go on with the list.
  const widened =
    bounds && isTotalsRow(sheet, at, bounds)
      ? appendRows(workbook, sheet, { ...bounds, endRow: at - 1 }, count)
      : applyGridEdit(workbook, { kind: 'insert_rows', sheetName: name, atRow: at, count })
  // Rows that come in above the last frozen one are frozen with it, up to the maximum: one frozen
  // row and two new on top make three. Right below the frozen rows, at index 1 here, the number
  // stays.
  return withShape(widened, sheet, {
    rowCount: rowCount + count,
    frozenRows: at < frozenRows ? Math.min(MAX_FROZEN_ROWS, frozenRows + count) : frozenRows,
    totalsRowIndex: totalsRowIndex === undefined ? undefined : pushedBy(totalsRowIndex, band),
    sourceBinding: block && withEnds(block, pushedBy(block.startRow, band), pushedBy(block.endRow, band)),
  })
}

const blockWithoutRows = (block: SourceRangeBinding, band: Band): SourceRangeBinding | undefined => {
  const rows = remainderOf(block.startRow, block.endRow, band)
  // Without any remaining row the result is undefined, and the sheet loses its link to the source.
  return rows && withEnds(block, ...rows)
}

const withRowsDeleted = (scene: Scene, band: Band): OpenWorkbook => {
  const { name, rowCount, frozenRows, totalsRowIndex, sourceBinding } = scene.sheet
  const { at, count } = band
  // The clamp counts the frozen rows that are deleted: with three frozen and two deleted from
  // index 1 on, it gives 2, and one stays frozen. The minimum keeps at least one row unfrozen, so
  // a sheet cut from five rows to three can keep two frozen at most.
  return restructure(
    scene,
    { kind: 'delete_rows', sheetName: name, atRow: at, count },
    {
      rowCount: rowCount - count,
      frozenRows: Math.min(rowCount - count - 1, frozenRows - clamp(frozenRows - at, 0, count)),
      totalsRowIndex: totalsRowIndex === undefined ? undefined : survivorOf(totalsRowIndex, band),
      sourceBinding: sourceBinding && blockWithoutRows(sourceBinding, band),
    },
  )
}

/**
 * Makes the edit without asking the lock or the width limit, so a caller has to do both first, as
 * `insertColumn` does. Offsets are turned into sheet columns, pushed, and measured again from the
 * block's new start: `items` at column 2 of a block from 1 goes to 4 when two columns come in at
 * 2, which is offset 3.
 */
export const withColumnsInserted = (scene: Scene, band: Band): OpenWorkbook => {
  const { name, colCount, sourceBinding: block } = scene.sheet
  // The 0 stands in when there is no block, and is then not used.
  const startCol = pushedBy(block?.startCol ?? 0, band)
  return restructure(
    scene,
    { kind: 'insert_cols', sheetName: name, atCol: band.at, count: band.count },
    {
      colCount: colCount + band.count,
      sourceBinding: block && {
        ...block,
        startCol,
        endCol: pushedBy(block.endCol, band),
        columns: block.columns.map((column) => ({
          ...column,
          colOffset: pushedBy(block.startCol + column.colOffset, band) - startCol,
        })),
      },
    },
  )
}

const blockWithoutColumns = (block: SourceRangeBinding, band: Band): SourceRangeBinding | undefined => {
  const cols = remainderOf(block.startCol, block.endCol, band)
  if (!cols) return
  const [startCol, endCol] = cols
  // Columns of the source that are deleted drop out of the list, and the others are measured from
  // the new left edge. The block can outlive them all if a column inserted into it remains.
  const columns = block.columns.flatMap((column) => {
    const col = survivorOf(block.startCol + column.colOffset, band)
    return col === undefined ? [] : [{ ...column, colOffset: col - startCol }]
  })
  return { ...block, startCol, endCol, columns }
}

const withColumnsDeleted = (scene: Scene, band: Band): OpenWorkbook => {
  const { name, colCount, sourceBinding } = scene.sheet
  return restructure(
    scene,
    { kind: 'delete_cols', sheetName: name, atCol: band.at, count: band.count },
    {
      colCount: colCount - band.count,
      sourceBinding: sourceBinding && blockWithoutColumns(sourceBinding, band),
    },
  )
}

/**
 * The number is named from two on: `Insert row`, but `Insert 3 rows`.
 */
const labelOf = (verb: string, count: number, line: string): string =>
  `${verb} ${count > 1 ? `${count} ${line}s` : line}`

/** Inserts rows below the active cell or at `atRow`, as many as the sheet has room for. */
export const insertRow = (id: string, atRow?: number, wanted = 1): boolean =>
  mutateWorkbook(id, labelOf('Insert', wanted, 'row'), (scene) => {
    const { anchor, focus } = scene.session
    // The row count itself is allowed here, which means below the last row. A deletion stops one
    // earlier, since it needs a row that exists.
    const at = clamp(atRow ?? anchor.row + 1, 0, scene.sheet.rowCount)
    const count = Math.min(wanted, WORKSHEET_HARD_ROW_CAP - scene.sheet.rowCount)
    // The count is 0 once the sheet is full.
    if (count < 1 || doesInsertRowSplitSource(lockedBlock(scene), at)) return
    // Selects the new rows, in the columns that were selected before.
    return {
      workbook: withRowsInserted(scene, { at, count }),
      selection: { anchor: { ...anchor, row: at }, focus: { ...focus, row: at + count - 1 } },
    }
  })

/**
 * Deletes rows from the active cell or from `atRow` on, and no more than there are below. It
 * refuses to delete all rows, since a sheet keeps at least one, and to touch any row of a locked
 * block, its edges included.
 */
export const deleteRow = (id: string, atRow?: number, wanted = 1): boolean =>
  mutateWorkbook(id, labelOf('Delete', wanted, 'row'), (scene) => {
    const { anchor } = scene.session
    const { rowCount } = scene.sheet
    const at = clamp(atRow ?? anchor.row, 0, rowCount - 1)
    const count = Math.min(wanted, rowCount - at)
    if (count >= rowCount || doesRowBandOverlapSource(lockedBlock(scene), at, at + count - 1)) return
    return { workbook: withRowsDeleted(scene, { at, count }), selection: selectionAt({ ...anchor, row: at }) }
  })

/** Inserts columns right of the active cell or at `atCol`, as many as the sheet has room for. */
export const insertColumn = (id: string, atCol?: number, wanted = 1): boolean =>
  mutateWorkbook(id, labelOf('Insert', wanted, 'column'), (scene) => {
    const { anchor, focus } = scene.session
    const at = clamp(atCol ?? anchor.col + 1, 0, scene.sheet.colCount)
    const count = Math.min(wanted, WORKSHEET_MAX_COL_COUNT - scene.sheet.colCount)
    // New columns may still go directly left or right of a locked block, because neither splits
    // it.
    if (count < 1 || doesInsertColSplitSource(lockedBlock(scene), at)) return
    return {
      workbook: withColumnsInserted(scene, { at, count }),
      selection: { anchor: { ...anchor, col: at }, focus: { ...focus, col: at + count - 1 } },
    }
  })

/**
 * The counterpart of `deleteRow` for columns, with the same two refusals: the last remaining
 * columns, and any column of a locked block.
 */
export const deleteColumn = (id: string, atCol?: number, wanted = 1): boolean =>
  mutateWorkbook(id, labelOf('Delete', wanted, 'column'), (scene) => {
    const { anchor } = scene.session
    const { colCount } = scene.sheet
    const at = clamp(atCol ?? anchor.col, 0, colCount - 1)
    const count = Math.min(wanted, colCount - at)
    if (count >= colCount || doesColBandOverlapSource(lockedBlock(scene), at, at + count - 1)) return
    return {
      workbook: withColumnsDeleted(scene, { at, count }),
      selection: selectionAt({ ...anchor, col: at }),
    }
  })

export const setFrozenRows = (id: string, count: number): boolean =>
  mutateWorkbook(id, count > 0 ? `Freeze top ${countOf(count, 'row')}` : 'Unfreeze rows', (scene) => {
    // At least one row stays free to scroll: a sheet of four rows can freeze three.
    const frozenRows = clamp(count, 0, Math.min(MAX_FROZEN_ROWS, scene.sheet.rowCount - 1))
    // The same number again counts as no change and returns nothing.
    return frozenRows === scene.sheet.frozenRows
      ? undefined
      : { workbook: changeSheet(scene, { frozenRows }) }
  })

/**
 * Any number of frozen rows is released at once, and a sheet with none gets one.
 */
export const toggleFreezeRow = (id: string): boolean =>
  setFrozenRows(id, settledScene(id)?.sheet.frozenRows ? 0 : 1)
