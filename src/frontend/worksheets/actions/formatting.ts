/*
 * Changes the formats of the selected cells, or empties the cells. A format change is a patch
 * merged over what each cell has, and it goes through `applyFormatToSelection`; the switches first
 * derive their patch from the active cell. Clearing respects the source lock, while formatting
 * doesn't look at it.
 */
import { clamp } from '@/shared/clamp'
import type { CellFormat, NumberFormat } from '@/shared/worksheets/cellFormat'
import { eachCell, withCells } from '@/shared/worksheets/cellRows'
import { clampDecimals, DEFAULT_DECIMALS } from '@/shared/worksheets/formatCellScalar'
import { getSheetPopulatedBounds } from '@/shared/worksheets/openWorkbook'
import { changeSheet, mutateWorkbook, settledScene } from './mutateWorkbook'
import { activeCell, heightOf, selectedRange } from './scene'
import { isCoordInsideSource, lockedBlock } from './sourceLock'
import { clearedCell } from './typedCell'

/** A taller selection means the whole column: it is formatted only to a little below the data. */
const LONG_SELECTION = 2001
/**
 * With data down to row index 99, a selection of rows 0 to 4999 is formatted through row 119.
 */
const ROWS_PAST_DATA = 20

export const applyFormatToSelection = (id: string, patch: CellFormat): boolean =>
  mutateWorkbook(id, 'Format cells', (scene) => {
    const range = selectedRange(scene.session)
    const bounds = heightOf(range) > LONG_SELECTION ? getSheetPopulatedBounds(scene.sheet) : undefined
    // The end is held within the selection, so one that starts far below the data still gets its
    // first row formatted. A sheet without data has no bounds, and the whole selection is
    // formatted.
    const endRow = bounds ? clamp(bounds.endRow + ROWS_PAST_DATA, range.startRow, range.endRow) : range.endRow
    const cells = withCells(scene.sheet.cells, (draft) => {
      // One object goes into each empty cell, so a cell has to be replaced, not changed in place.
      const bare = { format: patch }
      for (let row = range.startRow; row <= endRow; row++) {
        for (let col = range.startCol; col <= range.endCol; col++) {
          const cell = draft.at(row, col)
          draft.set(row, col, cell ? { ...cell, format: { ...cell.format, ...patch } } : bare)
        }
      }
    })
    return { workbook: changeSheet(scene, { cells }) }
  })

/** The active cell decides what a switch does to the whole selection. */
const formatLikeActiveCell = (id: string, patchFor: (format: CellFormat) => CellFormat): void => {
  const scene = settledScene(id)
  if (scene) applyFormatToSelection(id, patchFor(activeCell(scene)?.format ?? {}))
}

export const toggleBold = (id: string): void => formatLikeActiveCell(id, ({ bold }) => ({ bold: !bold }))

/**
 * The looser type admits formats that have no entry, so a lookup may give undefined.
 */
const DECIMALS: Partial<Record<NumberFormat, number>> = DEFAULT_DECIMALS

/** A number format with the decimals that it starts with. */
export const presetPatch = (numberFormat: NumberFormat): CellFormat => {
  const decimals = DECIMALS[numberFormat]
  // The key is left out when there is no default, since a spread `decimals: undefined` would wipe
  // the decimals that a cell already has.
  return { numberFormat, ...(decimals !== undefined && { decimals }) }
}

/**
 * The default of `decimals` reads `numberFormat`, so the two must stay in this order.
 */
export const stepSelectionDecimals = (id: string, delta: number): void =>
  formatLikeActiveCell(id, ({ numberFormat = 'number', decimals = DECIMALS[numberFormat] ?? 2 }) => ({
    numberFormat: numberFormat === 'general' ? 'number' : numberFormat,
    decimals: clampDecimals(decimals + delta, decimals),
  }))

export const clearSelection = (id: string): boolean =>
  mutateWorkbook(id, 'Clear cells', (scene) => {
    const locked = lockedBlock(scene)
    // Stays false if the selection holds no cells or just locked ones; then no changed workbook is
    // returned.
    let isCleared = false
    // The walk goes over the old cells while the draft takes the changes, so clearing doesn't
    // disturb it.
    const cells = withCells(scene.sheet.cells, (draft) =>
      eachCell(
        scene.sheet.cells,
        (cell, row, col) => {
          if (isCoordInsideSource(locked, { row, col })) return
          draft.set(row, col, clearedCell(cell))
          isCleared = true
        },
        selectedRange(scene.session),
      ),
    )
    return isCleared ? { workbook: changeSheet(scene, { cells }) } : undefined
  })
