/*
 * Works out the workbook that results from a paste and returns it, leaving the store untouched.
 * Both kinds of paste first settle the written area, growing the sheet where needed, and then fill
 * it place by place, skipping the locked source block. Cells that were copied or cut here carry
 * formulas and formats, and a cut also has to keep references pointing at what moved. Parsed text
 * brings fields, whose rows may differ in length. The scene is only read: new cells go into a
 * draft, and the result carries the selection and what was dropped.
 */
import { selectionOver, type WorksheetInternalClipboard } from '@/frontend/worksheets/session'
import { evaluateFormulaPreview } from '@/shared/worksheets/calculation/evaluate'
import type { CellFormat } from '@/shared/worksheets/cellFormat'
import { type CellRange, isCoordInRange } from '@/shared/worksheets/cellRange'
import { cellAt, withCells } from '@/shared/worksheets/cellRows'
import type { ParsedClipboardCell } from '@/shared/worksheets/clipboard'
import { autoCloseFormulaParens } from '@/shared/worksheets/formula/parse'
import {
  type CellMove,
  followMovedCells,
  type ReadCells,
  shiftFormulaRefs,
} from '@/shared/worksheets/formula/rewrite'
import { WORKSHEET_DEFAULT_ROW_COUNT } from '@/shared/worksheets/limits'
import {
  getSheetPopulatedBounds,
  mapSheets,
  type OpenSheet,
  withSheet,
} from '@/shared/worksheets/openWorkbook'
import { isSameSheetName } from '@/shared/worksheets/sheetNames'
import { mapFormulas } from '@/shared/worksheets/structuralEdits'
import { formulaCell, getCellDisplayScalar, type WorksheetCell } from '@/shared/worksheets/worksheetCell'
import type { MutationResult } from './mutateWorkbook'
import { findSheet, growTo, heightOf, holdToSheet, isWholeColumns, type Scene, widthOf } from './scene'
import type { Step } from './selecting'
import { isCoordInsideSource, lockedBlock } from './sourceLock'
import { clearedCell, copiedCell, valueCell, withImpliedFormat } from './typedCell'

/** A pattern that fills whole columns longer than this stops at the end of the data. */
const LONG_COLUMN = 2000

interface Size {
  rows: number
  cols: number
}

export interface PasteResult extends MutationResult {
  /** How many rows and columns didn't fit on the sheet. */
  dropped: Size
}

interface Placement {
  /** The target sheet, grown as far as it can to hold what is pasted. */
  sheet: OpenSheet
  /** The range of the sheet that is written. */
  area: CellRange
  dropped: Size
}

/** The source is repeated over a target that is a whole multiple of it; otherwise it is pasted once. */
const place = (
  sheet: OpenSheet,
  target: CellRange,
  source: Size,
  repeats = { rows: true, cols: true },
): Placement => {
  // An axis that doesn't repeat asks for the source size, which always counts as a multiple. A 2x1
  // source over a 4x2 target is tiled (4 % 2 and 2 % 1 are 0); over a 3x2 target it is written
  // once, as 2x1, because 3 % 2 is 1.
  const wanted = {
    rows: repeats.rows ? heightOf(target) : source.rows,
    cols: repeats.cols ? widthOf(target) : source.cols,
  }
  const isTiled = wanted.rows % source.rows === 0 && wanted.cols % source.cols === 0
  const size = isTiled ? wanted : { ...source }
  // The bounds are those of the whole sheet, not of the target columns. With 5000 rows and data
  // down to row index 119, a one-row source fills 120 rows. The last repeat may be cut short here,
  // which the modulo lookups of the callers allow for.
  if (isTiled && repeats.rows && size.rows > LONG_COLUMN && isWholeColumns(sheet, target)) {
    const bounds = getSheetPopulatedBounds(sheet)
    size.rows = Math.max(source.rows, bounds ? bounds.endRow + 1 : WORKSHEET_DEFAULT_ROW_COUNT)
  }
  // The corner is inclusive, hence the -1. The sheet must grow before the corner is clamped, or
  // everything past the old edge would count as dropped. What still sticks out at the size limit
  // is the difference: a corner 3 rows too low gives 3 dropped rows.
  const corner = { row: target.startRow + size.rows - 1, col: target.startCol + size.cols - 1 }
  const grown = growTo(sheet, corner)
  const { row: endRow, col: endCol } = holdToSheet(grown, corner)
  return {
    sheet: grown,
    area: { ...target, endRow, endCol },
    dropped: { rows: corner.row - endRow, cols: corner.col - endCol },
  }
}

/** Visits the places of the area that the source lock leaves free. */
const eachFreePlace = (scene: Scene, area: CellRange, visit: (row: number, col: number) => void): void => {
  const locked = lockedBlock(scene)
  // Goes row by row from the top; `pasteFields` relies on this order to find its last written row.
  for (let row = area.startRow; row <= area.endRow; row++) {
    for (let col = area.startCol; col <= area.endCol; col++) {
      if (!isCoordInsideSource(locked, { row, col })) visit(row, col)
    }
  }
}

/**
 * Takes the value that a formula shows, not the formula. The target's format wins, and the
 * source's is used only where the target has none.
 */
const valueOnlyCell = (source: WorksheetCell | undefined, target: WorksheetCell | undefined) => {
  const value = getCellDisplayScalar(source)
  return value.kind === 'empty' ? clearedCell(target) : valueCell(value, target?.format ?? source?.format)
}

/** Where the cells that were cut from this range of a sheet arrived. */
const createFindMove = (
  scene: Scene,
  from: OpenSheet,
  { startRow, startCol }: CellRange,
  area: CellRange,
) => {
  // Cutting B2:C3 and pasting at D5 gives a rowDelta of 3 and a colDelta of 2.
  const move = {
    sheetName: scene.sheet.name,
    rowDelta: area.startRow - startRow,
    colDelta: area.startCol - startCol,
  }
  const block = lockedBlock(scene)
  // Must agree with the writing in `pasteRecord`: a cell that would land off the area or on a
  // locked place hasn't moved, nor has a locked origin, which is left where it is. The lock
  // belongs to the shown sheet, so it holds origins back only when the cut came from that sheet.
  const hasMoved = (row: number, col: number) => {
    const place = { row: row + move.rowDelta, col: col + move.colDelta }
    const stays = from.id === scene.sheet.id && isCoordInsideSource(block, { row, col })
    return isCoordInRange(place, area) && !isCoordInsideSource(block, place) && !stays
  }
  // Both corners of a reference must have moved. For a range that was cut only in part, no move is
  // reported.
  return (read: ReadCells): CellMove | undefined =>
    isSameSheetName(read.sheetName, from.name) &&
    hasMoved(read.startRow, read.startCol) &&
    hasMoved(read.endRow, read.endCol)
      ? move
      : undefined
}

/** Cells that were copied or cut here, with their formulas and formats. */
export const pasteRecord = (
  scene: Scene,
  target: CellRange,
  record: WorksheetInternalClipboard,
  valuesOnly: boolean,
): PasteResult => {
  const { range, isCut, trimmed } = record
  const source = { rows: heightOf(range), cols: widthOf(range) }
  // A cut block is written once, however large the target is, because each of its cells can have
  // only one new place.
  const repeats = { rows: !isCut && !trimmed.rows, cols: !isCut && !trimmed.cols }
  const { sheet, area, dropped } = place(scene.sheet, target, source, repeats)
  // Wraps round for repeats: with a source of 2 rows from row 4 and an area from row 10, row 13
  // reads row 4 + 3 % 2 = 5.
  const originOf = (row: number, col: number) => ({
    row: range.startRow + ((row - area.startRow) % source.rows),
    col: range.startCol + ((col - area.startCol) % source.cols),
  })
  // Stays undefined for a copy, for a cut from another workbook and when the source sheet is gone.
  // Then no references are followed.
  const from =
    isCut && record.workbookId === scene.workbook.id
      ? findSheet(scene.workbook, record.sourceSheetId)
      : undefined
  const isMove = from?.id === scene.sheet.id
  const findMove = from && createFindMove(scene, from, range, area)
  /** A formula cut from another sheet goes on reading the same cells there. */
  const cutCell = (cell: WorksheetCell | undefined) =>
    cell?.formula && findMove && !isMove
      ? formulaCell(
          followMovedCells(cell.formula.raw, { from: from.name, to: scene.sheet.name }, findMove),
          cell.format,
        )
      : copiedCell(cell, 0, 0)

  const cells = withCells(scene.sheet.cells, (draft) => {
    // Removes only those cut cells that arrive at a new place.
    if (isMove) {
      // Clearing has to come before writing, since the two ranges may overlap. Cutting rows 0 to 2
      // and pasting at row 1 writes rows 1 to 3; clearing afterwards would wipe rows 1 and 2
      // again. Nothing is lost by it, as the contents are read from the record.
      eachFreePlace(scene, area, (row, col) => {
        const origin = originOf(row, col)
        if (!isCoordInsideSource(lockedBlock(scene), origin)) draft.set(origin.row, origin.col, undefined)
      })
    }
    eachFreePlace(scene, area, (row, col) => {
      const origin = originOf(row, col)
      const cell = cellAt(record.cells, origin.row, origin.col)
      // A copied formula shifts by its distance from its own origin, so each repeat gets another
      // shift. A cut formula isn't shifted.
      if (valuesOnly) draft.set(row, col, valueOnlyCell(cell, draft.at(row, col)))
      else draft.set(row, col, isCut ? cutCell(cell) : copiedCell(cell, row - origin.row, col - origin.col))
    })
  })
  // The moved cells are already in this workbook when the formulas are rewritten, so formulas
  // inside the moved block follow the move as well.
  const workbook = withSheet(scene.workbook, { ...sheet, cells })
  return {
    workbook:
      findMove && isMove
        ? mapSheets(workbook, (other) =>
            mapFormulas(other, (raw) =>
              followMovedCells(raw, { from: other.name, to: other.name }, findMove),
            ),
          )
        : workbook,
    selection: selectionOver(area),
    dropped,
  }
}

/** Text from another program. The cells keep their formats. */
export const pasteFields = (
  scene: Scene,
  target: CellRange,
  fields: ParsedClipboardCell[][],
  valuesOnly: boolean,
): PasteResult => {
  // The longest row sets the width. It is at least 1, so that the modulo by it below stays
  // defined.
  const source = {
    rows: fields.length,
    cols: fields.reduce((widest, { length }) => Math.max(widest, length), 1),
  }
  const { sheet, area, dropped } = place(scene.sheet, target, source)
  // Starts as the top left cell and widens with each write, so that the selection covers what was
  // written and not the whole area.
  const written = { ...area, endRow: area.startRow, endCol: area.startCol }

  const pastedCell = (field: ParsedClipboardCell, format: CellFormat | undefined, [dRow, dCol]: Step) => {
    if (!field.isFormula) {
      const { scalar, inferredFormat } = field
      return scalar.kind === 'empty'
        ? undefined
        : valueCell(scalar, withImpliedFormat(format, inferredFormat))
    }
    // The preview reads the workbook as it was before this paste. Otherwise open parentheses are
    // closed before the references are shifted.
    return valuesOnly
      ? valueCell(evaluateFormulaPreview(scene.workbook, scene.sheet.id, field.raw), format)
      : formulaCell(shiftFormulaRefs(autoCloseFormulaParens(field.raw), dRow, dCol), format)
  }

  const cells = withCells(scene.sheet.cells, (draft) =>
    eachFreePlace(scene, area, (row, col) => {
      // Formulas shift by the start of their repeat, not by their place in the source. With 2
      // source rows, the place 3 rows down reads field row 1 and shifts by 2; the first repeat
      // doesn't shift.
      const [dRow, dCol] = [row - area.startRow, col - area.startCol]
      const [fieldRow, fieldCol] = [dRow % source.rows, dCol % source.cols]
      const field = fields[fieldRow]?.[fieldCol]
      // A row shorter than the widest one has no field here, and the cell keeps what it holds.
      if (!field) return
      draft.set(row, col, pastedCell(field, draft.at(row, col)?.format, [dRow - fieldRow, dCol - fieldCol]))
      written.endRow = row
      written.endCol = Math.max(written.endCol, col)
    }),
  )
  return {
    workbook: withSheet(scene.workbook, { ...sheet, cells }),
    selection: selectionOver(written),
    dropped,
  }
}
