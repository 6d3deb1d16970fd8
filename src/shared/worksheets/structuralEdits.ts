/*
 * Inserts and deletes rows and columns in open sheets and keeps formulas in step. `applyGridEdit`
 * first rewrites the formulas of all sheets and then moves the cells and widths of the edited
 * sheet. Nothing is changed in place: each step returns new lists or objects, or the very same
 * ones where nothing had to move.
 */
import { type CellRows, cellAt, EMPTY_ROW, eachCell, withCells } from './cellRows'
import { type GridEdit, rewriteFormulaForStructuralEdit, type StructuralEdit } from './formula/rewrite'
import { WORKSHEET_HARD_ROW_CAP, WORKSHEET_MAX_COL_COUNT } from './limits'
import type { OpenSheet, OpenWorkbook } from './openWorkbook'
import { isSameSheetName } from './sheetNames'

/**
 * Past the end there is nothing to push, so the list stays as it is. The limit cuts the tail: two
 * blanks at 1 in [a, b, c] with a limit of 4 give [a, blank, blank, b].
 */
const inserted = <T>(
  items: readonly T[],
  at: number,
  count: number,
  blank: T,
  limit: number,
): readonly T[] =>
  at >= items.length
    ? items
    : [...items.slice(0, at), ...Array<T>(count).fill(blank), ...items.slice(at)].slice(0, limit)

/**
 * A count that reaches past the end removes just what is there.
 */
const deleted = <T>(items: readonly T[], at: number, count: number): readonly T[] =>
  at >= items.length ? items : items.toSpliced(at, count)

/**
 * Puts the staying columns back at their old rows after whole rows have moved.
 */
const withStayingColumns = (
  moved: CellRows,
  before: CellRows,
  cols: ReadonlySet<number> = new Set(),
): CellRows =>
  withCells(moved, (draft) => {
    // Runs over the longer of the two lists. After a deletion the old rows at the end have to
    // return, and after an insertion the shifted copies at the end have to be emptied.
    for (const col of cols)
      for (let row = 0; row < Math.max(moved.length, before.length); row++)
        draft.set(row, col, cellAt(before, row, col))
  })

const movedCells = (cells: CellRows, edit: GridEdit): CellRows => {
  switch (edit.kind) {
    case 'insert_rows':
      return withStayingColumns(
        inserted(cells, edit.atRow, edit.count, EMPTY_ROW, WORKSHEET_HARD_ROW_CAP),
        cells,
        edit.stayingCols,
      )
    case 'delete_rows':
      return withStayingColumns(deleted(cells, edit.atRow, edit.count), cells, edit.stayingCols)
    case 'insert_cols':
      return cells.map((row) => inserted(row, edit.atCol, edit.count, undefined, WORKSHEET_MAX_COL_COUNT))
    case 'delete_cols':
      return cells.map((row) => deleted(row, edit.atCol, edit.count))
  }
}

/**
 * Inserting 3 columns at 2 takes the width of column 2 to 5. Deleting 3 at 2 takes column 5 to 2,
 * while columns 2 to 4 would land before 2 and so lose their widths.
 */
const movedWidths = (widths: OpenSheet['colWidths'], edit: GridEdit): OpenSheet['colWidths'] => {
  if (!('atCol' in edit)) return widths
  const delta = edit.kind === 'insert_cols' ? edit.count : -edit.count
  const moved: OpenSheet['colWidths'] = {}
  for (const [key, width] of Object.entries(widths)) {
    const col = Number(key)
    if (col < edit.atCol) moved[col] = width
    else if (col + delta >= edit.atCol && col + delta < WORKSHEET_MAX_COL_COUNT) moved[col + delta] = width
  }
  return moved
}

/** Moves cells and column widths, and nothing else. What is pushed beyond the limits of a sheet is dropped. */
export const moveCells = (sheet: OpenSheet, edit: GridEdit): OpenSheet => ({
  ...sheet,
  cells: movedCells(sheet.cells, edit),
  colWidths: movedWidths(sheet.colWidths, edit),
})

/** The same sheet when no text changed. Results stay as they are until the next recalculation. */
export const mapFormulas = (
  sheet: OpenSheet,
  rewrite: (raw: string, row: number, col: number) => string,
): OpenSheet => {
  const cells = withCells(sheet.cells, (draft) =>
    eachCell(sheet.cells, (cell, row, col) => {
      // Reads from the old cells and writes to the draft, so the walk never meets its own changes.
      if (!cell.formula) return
      const raw = rewrite(cell.formula.raw, row, col)
      if (raw !== cell.formula.raw) draft.set(row, col, { ...cell, formula: { ...cell.formula, raw } })
    }),
  )
  return cells === sheet.cells ? sheet : { ...sheet, cells }
}

/**
 * Passes each sheet's own name along, because the edit concerns one sheet but formulas on any may
 * refer to it. The cells stay where they are.
 */
export const rewriteAllSheetFormulas = (sheets: readonly OpenSheet[], edit: StructuralEdit): OpenSheet[] =>
  sheets.map((sheet) => mapFormulas(sheet, (raw) => rewriteFormulaForStructuralEdit(raw, sheet.name, edit)))

/** Moves the cells of the edited sheet, and lets the formulas of all sheets follow them. */
export const applyGridEdit = (workbook: OpenWorkbook, edit: GridEdit): OpenWorkbook => ({
  ...workbook,
  sheets: rewriteAllSheetFormulas(workbook.sheets, edit).map((sheet) =>
    isSameSheetName(sheet.name, edit.sheetName) ? moveCells(sheet, edit) : sheet,
  ),
})
