/*
 * Adds to a sheet what a user would otherwise model by hand: a totals row below the data, or a
 * column of formulas beside or inside it. Both first work out where the data starts and ends, from
 * the source binding if there is one and else from the populated cells, and then store cells, size
 * and selection in one mutation. `proposeFormula` only reads the sheet and returns a formula text.
 * Row and column numbers count from 0, while the references in formulas are in A1 style.
 */
import { showToast } from '@/frontend/shell/toasts'
import { selectionAt, selectionOver } from '@/frontend/worksheets/session'
import { clamp } from '@/shared/clamp'
import { describeColumn } from '@/shared/columns/describeColumn'
import type { NumberFormat } from '@/shared/worksheets/cellFormat'
import type { CellRange } from '@/shared/worksheets/cellRange'
import { cellAt, withCells } from '@/shared/worksheets/cellRows'
import { autoCloseFormulaParens } from '@/shared/worksheets/formula/parse'
import { rewriteFormulaForStructuralEdit, shiftFormulaRefs } from '@/shared/worksheets/formula/rewrite'
import { WORKSHEET_HARD_ROW_CAP, WORKSHEET_MAX_COL_COUNT } from '@/shared/worksheets/limits'
import { findList } from '@/shared/worksheets/movingRows/cellsOfRows'
import {
  activeSheetOf,
  getSheetPopulatedBounds,
  type OpenSheet,
  withSheet,
} from '@/shared/worksheets/openWorkbook'
import { coordToA1, formatRangeRef } from '@/shared/worksheets/references'
import {
  formulaCell,
  getCellDisplayScalar,
  getCellDisplayText,
  type WorksheetCell,
} from '@/shared/worksheets/worksheetCell'
import { widenForTotals } from './columnWidths'
import { changeSheet, mutateWorkbook } from './mutateWorkbook'
import { heightOf } from './scene'
import { doesInsertColSplitSource, lockedBlock } from './sourceLock'
import { withColumnsInserted } from './structure'
import { valueCell } from './typedCell'

/** The first rows of a column decide the kind of its total. */
const SAMPLED_ROWS = 31

/** An average for shares, a sum for other numbers, and for the first column of text a count. */
const totalOf = (sheet: OpenSheet, data: CellRange, mayCount: boolean): WorksheetCell | undefined => {
  // The sample counts rows, not numbers: a column whose first number comes after 31 rows is
  // treated like text.
  const numbers = Array.from({ length: clamp(heightOf(data), 0, SAMPLED_ROWS) }, (_, at) =>
    cellAt(sheet.cells, data.startRow + at, data.startCol),
  ).filter((cell) => getCellDisplayScalar(cell).kind === 'number')
  const range = formatRangeRef(data)
  if (numbers.length === 0) {
    return mayCount ? formulaCell(`=COUNTA(${range})`, { bold: true, numberFormat: 'integer' }) : undefined
  }
  // One percent cell in the sample is enough for an average, as adding up shares would give no
  // meaningful total.
  if (numbers.some((cell) => cell?.format?.numberFormat === 'percent')) {
    return formulaCell(`=AVERAGE(${range})`, { bold: true, numberFormat: 'percent', decimals: 1 })
  }
  const numberFormat = numbers.find((cell) => cell?.format)?.format?.numberFormat
  return formulaCell(`=SUM(${range})`, { bold: true, ...(numberFormat && { numberFormat }) })
}

const boldText = (value: string): WorksheetCell => valueCell({ kind: 'string', value }, { bold: true })

/** If the sheet has a totals row already, only selects it. */
export const addTotalsRow = (id: string): void => {
  mutateWorkbook(id, 'Add Totals Row', (scene) => {
    const { sheet } = scene
    const bounds = getSheetPopulatedBounds(sheet)
    if (!bounds) return
    const startRow = (sheet.sourceBinding?.hasHeaderRow ? sheet.sourceBinding : bounds).startRow + 1
    // Below a header without data a blank row stays free: otherwise the totals would count themselves.
    const endRow = Math.max(bounds.endRow, startRow)
    // With a header in row 0 and data in rows 1 and 2, the totals go to row 3. With the header
    // alone, `endRow` is 1 and they go to row 2.
    const row = sheet.totalsRowIndex ?? endRow + 1
    const selection = selectionOver({ ...bounds, startRow: row, endRow: row })
    // The row below is sought along with the totals row itself.
    const shown = { selection, sought: [{ row: row + 1, col: bounds.startCol }, selection.anchor] }
    // The same workbook goes back, so just the selection moves.
    if (sheet.totalsRowIndex !== undefined) return { workbook: scene.workbook, ...shown }
    if (row >= WORKSHEET_HARD_ROW_CAP) return

    const cells = withCells(sheet.cells, (draft) => {
      draft.set(row, bounds.startCol, boldText('Totals'))
      for (let col = bounds.startCol + 1; col <= bounds.endCol; col++) {
        const data = { startRow, endRow, startCol: col, endCol: col }
        // The label takes the first column, so a count is offered just to the column next to it.
        // Later columns without numbers stay empty.
        const total = totalOf(sheet, data, col === bounds.startCol + 1)
        if (total) draft.set(row, col, total)
      }
    })
    // Totals in row 3 ask for at least 13 rows, which leaves 9 below them; a sheet that is already
    // longer keeps its size.
    const rowCount = clamp(row + 10, sheet.rowCount, WORKSHEET_HARD_ROW_CAP)
    return { workbook: changeSheet(scene, { cells, rowCount, totalsRowIndex: row }), ...shown }
  })
  // Comes after the mutation, so that the new totals are in place; it runs as well if the row was
  // there before.
  widenForTotals(id)
}

export interface CalculatedColumn {
  headerName: string
  /** For the first data row. Its references are those from before the column is inserted. */
  formula: string
  numberFormat: NumberFormat
}

/** The source's rows, or the first list of the sheet, with what touches them. */
const findData = (sheet: OpenSheet): CellRange | undefined => {
  const { startRow, startCol } = sheet.sourceBinding ?? getSheetPopulatedBounds(sheet) ?? {}
  // The search starts one below the top left cell, in the first row under the header. If there is
  // neither source nor data, that is row 1, column 0.
  const list = findList(sheet, { row: (startRow ?? 0) + 1, col: startCol ?? 0 })
  return list ?? getSheetPopulatedBounds(sheet)
}

/** For a column after the data: the difference of its last two columns of numbers, as far as there are any. */
export const proposeFormula = (sheet: OpenSheet): string => {
  const { cells, sourceBinding } = sheet
  const row = (sourceBinding?.startRow ?? 0) + 1
  const { startCol = 0, endCol = 0 } = findData(sheet) ?? {}
  // Just the first data row is examined. A number there counts if `describeColumn`, given the text
  // above it as a name, calls it a measure; this keeps out numbers with another role.
  const numbers = (cells[row] ?? []).slice(startCol, endCol + 1).flatMap((cell, at) => {
    const name = getCellDisplayText(cellAt(cells, row - 1, startCol + at))
    const value = getCellDisplayScalar(cell)
    const isMeasure = value.kind === 'number' && describeColumn({ name }, [value.value]).role === 'measure'
    return isMeasure ? coordToA1(row, startCol + at) : []
  })
  // The left column comes first, as in `=C2-D2`. One measure gives `=C2`, and none leaves a bare
  // `=`.
  return `=${numbers.slice(-2).join('-')}`
}

/** Adds the column after the data or at `targetCol`, but never inside a locked source. Returns whether it did. */
export const addCalculatedColumn = (id: string, column: CalculatedColumn, targetCol?: number): boolean => {
  const headerName = column.headerName.trim() || 'Calculated'
  return mutateWorkbook(id, `Add column "${headerName}"`, (scene) => {
    const bounds = getSheetPopulatedBounds(scene.sheet)
    // An empty sheet gives -1 + 1, so the column lands at 0.
    const afterData = (findData(scene.sheet)?.endCol ?? -1) + 1
    const locked = lockedBlock(scene)
    const wanted = targetCol ?? afterData
    // A place that would split the locked source is moved behind both the data and the source.
    const col =
      locked && doesInsertColSplitSource(locked, wanted) ? Math.max(afterData, locked.endCol + 1) : wanted
    // Columns are pushed aside just where cells may be in the way. With data in columns 0 to 4, a
    // target of 3 is inserted, while 5 is free and simply written to.
    const isInserted = col <= (bounds?.endCol ?? -1)
    // An insertion makes the sheet one column wider, so its present width decides; otherwise the
    // index of the column itself must be below the limit.
    if ((isInserted ? scene.sheet.colCount : col) >= WORKSHEET_MAX_COL_COUNT) {
      showToast('The sheet has all the columns that a sheet can have')
      return
    }

    const workbook = isInserted ? withColumnsInserted(scene, { at: col, count: 1 }) : scene.workbook
    // The insertion can move cells and the source binding, so the sheet is read again. `bounds` is
    // still the old one, but from here on just its `endRow` is used, which new columns don't
    // change.
    const sheet = activeSheetOf(workbook) ?? scene.sheet
    // Adds a missing `=` and keeps one that is there: `A2*2` and `=A2*2` come out the same.
    const typed = autoCloseFormulaParens(column.formula.trim().replace(/^=?/, '='))
    const insertion = { kind: 'insert_cols', sheetName: sheet.name, atCol: col, count: 1 } as const
    // For a column put in at index 2, `=B2*C2` must become `=B2*D2`, as the old column C now
    // stands in D.
    const formula = isInserted ? rewriteFormulaForStructuralEdit(typed, sheet.name, insertion) : typed
    const format = column.numberFormat === 'general' ? undefined : { numberFormat: column.numberFormat }

    const { sourceBinding, totalsRowIndex } = sheet
    const firstRow = (sourceBinding?.startRow ?? 0) + 1
    // Without a source the formulas end just above the totals row, so that they don't run into it.
    const dataEnd =
      sourceBinding?.endRow ?? (totalsRowIndex === undefined ? bounds?.endRow : totalsRowIndex - 1)
    // Keeps at least one formula row, even if the sheet has a header alone or nothing.
    const lastRow = Math.max(firstRow, dataEnd ?? 0)
    const cells = withCells(sheet.cells, (draft) => {
      draft.set(firstRow - 1, col, boldText(headerName))
      for (let row = firstRow; row <= lastRow; row++) {
        // The formula is written for `firstRow`, so `=C2-D2` there becomes `=C3-D3` one row
        // further down.
        draft.set(row, col, formulaCell(shiftFormulaRefs(formula, row - firstRow, 0), format))
      }
    })
    // Neither size shrinks. A column at index 5 asks for 9 columns, which leaves 3 free after it,
    // up to the limit.
    const size = {
      rowCount: Math.max(sheet.rowCount, lastRow + 1),
      colCount: clamp(col + 4, sheet.colCount, WORKSHEET_MAX_COL_COUNT),
    }
    return {
      workbook: withSheet(workbook, { ...sheet, ...size, cells }),
      selection: selectionAt({ row: firstRow, col }),
      sought: [{ row: firstRow, col }],
    }
  })
}
