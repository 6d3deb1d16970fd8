/*
 * Builds the context menu for a column letter, a row number or a cell. A click first settles the
 * scene and adjusts the selection; then the scene is read again and condensed into one target,
 * from which the entries take their range, labels and lock state. An entry's action runs later and
 * gets the sheet's id, and where it needs them the positions worked out when the menu was opened.
 * A disabled entry carries its reason as text, and the lock's reason also decides whether a notice
 * stands at the top.
 */
import {
  ArrowDownAZ,
  ArrowDownToLine,
  ArrowDownZA,
  ArrowLeftToLine,
  ArrowRightToLine,
  ArrowUpToLine,
  ClipboardPaste,
  ClipboardType,
  Copy,
  Eraser,
  Lock,
  MoveHorizontal,
  Scissors,
  Snowflake,
  Sun,
  Trash2,
} from 'lucide-react'
import type { MenuAction, MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { isMac } from '@/frontend/ui/shortcut'
import { copySelection, pasteClipboard, pasteValuesOnly } from '@/frontend/worksheets/actions/clipboard'
import { autoFitColumns } from '@/frontend/worksheets/actions/columnWidths'
import { setFormulaPickerOpen } from '@/frontend/worksheets/actions/editing'
import { applyFormatToSelection, clearSelection, presetPatch } from '@/frontend/worksheets/actions/formatting'
import { settledScene } from '@/frontend/worksheets/actions/mutateWorkbook'
import {
  addressOf,
  findScene,
  heightOf,
  isWholeColumns,
  isWholeRows,
  type Scene,
  selectedRange,
  widthOf,
} from '@/frontend/worksheets/actions/scene'
import { selectRange } from '@/frontend/worksheets/actions/selecting'
import { sortActiveColumn } from '@/frontend/worksheets/actions/sorting'
import {
  doesColBandOverlapSource,
  doesInsertColSplitSource,
  doesInsertRowSplitSource,
  doesRowBandOverlapSource,
  isCoordInsideSource,
  isRangeOverlappingSource,
  lockedBlock,
} from '@/frontend/worksheets/actions/sourceLock'
import {
  deleteColumn,
  deleteRow,
  insertColumn,
  insertRow,
  MAX_FROZEN_ROWS,
  setFrozenRows,
} from '@/frontend/worksheets/actions/structure'
import { WarmCalculator, WarmFunction } from '@/frontend/worksheets/formulaSigns'
import { countOf } from '@/shared/counts'
import type { NumberFormat } from '@/shared/worksheets/cellFormat'
import { type CellCoord, type CellRange, isCoordInRange } from '@/shared/worksheets/cellRange'
import { cellAt } from '@/shared/worksheets/cellRows'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { colIndexToLetter } from '@/shared/worksheets/references'
import { getCellDisplayText } from '@/shared/worksheets/worksheetCell'
import { selectColumns, selectRows } from './gridDrag'
import type { GridSpot } from './gridLayout'

/**
 * Serves as the reason on an entry and as the mark by which `openGridMenu` finds entries that the
 * lock disables, so both must use this constant.
 */
const LOCKED = 'Unlock snapshot to edit source'

const FORMAT_PILLS: readonly { preset: NumberFormat; label: string; tooltip: string }[] = [
  { preset: 'general', label: 'Auto', tooltip: 'General format' },
  { preset: 'currency', label: '$', tooltip: 'Currency ($#,##0.00)' },
  { preset: 'percent', label: '%', tooltip: 'Percent (0.0%)' },
  { preset: 'number', label: ',', tooltip: 'Number (#,##0.00)' },
  { preset: 'date_short', label: 'Date', tooltip: 'Date (YYYY-MM-DD)' },
]

const SEPARATOR = { kind: 'separator' } as const

/** What the entries act on: the selection, once it holds what was clicked. */
interface Target {
  id: string
  sheet: OpenSheet
  range: CellRange
  /**
   * Undefined when no block is locked; the lock checks are handed it as it is.
   */
  locked: CellRange | undefined
}

export interface WorksheetMenuModel {
  label: string
  entries: MenuEntries
}

/**
 * Gives the reason itself or false, so that another reason can follow with `||`.
 */
const unlessLocked = (isLocked: boolean) => isLocked && LOCKED

/** "Row" for one, else "3 Rows". */
const lines = (count: number, line: string): string => (count === 1 ? line : countOf(count, line))

/**
 * Copy takes no `disabled`, because it leaves the cells as they are and works on a locked source
 * too.
 */
const clipboardEntries = ({ id }: Target, disabled: string | false): MenuAction[] => [
  {
    icon: Scissors,
    label: 'Cut',
    shortcut: 'CmdOrCtrl+X',
    disabled,
    // The second argument makes it a cut.
    onSelect: () => void copySelection(id, true),
  },
  { icon: Copy, label: 'Copy', shortcut: 'CmdOrCtrl+C', onSelect: () => void copySelection(id) },
  {
    icon: ClipboardPaste,
    label: 'Paste',
    shortcut: 'CmdOrCtrl+V',
    disabled,
    onSelect: () => void pasteClipboard(id),
  },
]

const clearEntry = ({ id }: Target, label: string, disabled: string | false): MenuAction => ({
  icon: Eraser,
  label,
  shortcut: isMac ? 'Backspace' : 'Delete',
  disabled,
  onSelect: () => clearSelection(id),
})

const SIDES = {
  Above: ArrowUpToLine,
  Below: ArrowDownToLine,
  Left: ArrowLeftToLine,
  Right: ArrowRightToLine,
}

const insertEntry = ({ id, range, locked }: Target, what: string, side: keyof typeof SIDES): MenuAction => {
  const { startRow, endRow, startCol, endCol } = range
  // The index that the first new line will have. For rows 2 to 4, indices 1 to 3, Above gives 1
  // and Below gives 4.
  const at = { Above: startRow, Below: endRow + 1, Left: startCol, Right: endCol + 1 }[side]
  const isRow = side === 'Above' || side === 'Below'
  return {
    icon: SIDES[side],
    label: `Insert ${what} ${side}`,
    disabled: unlessLocked((isRow ? doesInsertRowSplitSource : doesInsertColSplitSource)(locked, at)),
    // Inserts as many lines as are selected, which is also the count that the callers put in the
    // label.
    onSelect: () => (isRow ? insertRow(id, at, heightOf(range)) : insertColumn(id, at, widthOf(range))),
  }
}

/**
 * Deleting is ruled out by any overlap with the locked block, inserting only by a split. If the
 * lock and the whole-sheet rule both apply, the lock's reason is shown, as it comes first.
 */
const deleteRowsEntry = ({ id, sheet, range, locked }: Target): MenuAction => ({
  icon: Trash2,
  label: `Delete ${lines(heightOf(range), 'Row')}`,
  danger: true,
  disabled:
    unlessLocked(doesRowBandOverlapSource(locked, range.startRow, range.endRow)) ||
    (isWholeColumns(sheet, range) && 'Cannot delete all rows'),
  onSelect: () => deleteRow(id, range.startRow, heightOf(range)),
})

/**
 * Mirrors the rows' entry: a selection of whole rows spans all columns, and deleting those would
 * leave none.
 */
const deleteColumnsEntry = ({ id, sheet, range, locked }: Target): MenuAction => ({
  icon: Trash2,
  label: `Delete ${lines(widthOf(range), 'Column')}`,
  danger: true,
  disabled:
    unlessLocked(doesColBandOverlapSource(locked, range.startCol, range.endCol)) ||
    (isWholeRows(sheet, range) && 'Cannot delete all columns'),
  onSelect: () => deleteColumn(id, range.startCol, widthOf(range)),
})

const columnMenu = (
  target: Target,
  col: number,
  onCalculate: (targetCol: number) => void,
): WorksheetMenuModel => {
  const { id, sheet, range, locked } = target
  const count = widthOf(range)
  const letter = colIndexToLetter(col)
  // The first row's text serves as the column's title, cut to 22 characters to keep the heading
  // short. If it is blank, the heading ends after the letter.
  const title = getCellDisplayText(cellAt(sheet.cells, 0, col))
    .trim()
    .slice(0, 22)
  // The first cell below the frozen rows stands for the column's format, as a heading above it may
  // have none. With one frozen row that is row 2; if nothing is stored there, row 1 is used.
  const sample = cellAt(sheet.cells, sheet.frozenRows, col) ?? cellAt(sheet.cells, 0, col)
  const disabled = unlessLocked(isRangeOverlappingSource(locked, range))
  // Any locked block rules out sorting, also from a column outside it, because the whole sheet is
  // sorted. The other entries look only at the selected range.
  const unsortable = unlessLocked(locked !== undefined)
  return {
    label:
      count > 1
        ? `Columns ${colIndexToLetter(range.startCol)}–${colIndexToLetter(range.endCol)} (${count})`
        : `Column ${letter}${title && ` · ${title}`}`,
    entries: [
      ...clipboardEntries(target, disabled),
      SEPARATOR,
      insertEntry(target, countOf(count, 'Column'), 'Left'),
      insertEntry(target, countOf(count, 'Column'), 'Right'),
      {
        icon: WarmCalculator,
        label: 'Insert Calculated Column…',
        // The new column is to stand directly right of the selection: for B to D, index 4, which
        // is E.
        onSelect: () => onCalculate(range.endCol + 1),
      },
      deleteColumnsEntry(target),
      clearEntry(target, count > 1 ? `Clear ${count} Columns` : 'Clear Column Contents', disabled),
      SEPARATOR,
      {
        icon: ArrowDownAZ,
        label: 'Sort Sheet A → Z',
        disabled: unsortable,
        // Sorts by the clicked column, also when several are selected.
        onSelect: () => sortActiveColumn(id, 'asc', col),
      },
      {
        icon: ArrowDownZA,
        label: 'Sort Sheet Z → A',
        disabled: unsortable,
        onSelect: () => sortActiveColumn(id, 'desc', col),
      },
      {
        icon: MoveHorizontal,
        label: count > 1 ? `Auto-Fit ${count} Columns` : 'Auto-Fit Column Width',
        onSelect: () => autoFitColumns(id, range.startCol, range.endCol),
      },
      SEPARATOR,
      {
        kind: 'pills',
        label: 'Number Format',
        choices: FORMAT_PILLS.map(({ preset, ...pill }) => ({
          ...pill,
          checked: preset === (sample?.format?.numberFormat ?? 'general'),
          // Formats the whole selection, though the check mark comes from the one sample cell.
          onSelect: () => applyFormatToSelection(id, presetPatch(preset)),
        })),
      },
    ],
  }
}

const rowMenu = (target: Target, row: number): WorksheetMenuModel => {
  const { id, sheet, range, locked } = target
  const count = heightOf(range)
  const disabled = unlessLocked(isRangeOverlappingSource(locked, range))
  // Freezing is counted in rows from the top, so row index 2 means three frozen rows. The entry is
  // left out beyond the limit, and when just that many are frozen already.
  const mayFreeze = row < MAX_FROZEN_ROWS && sheet.frozenRows !== row + 1
  return {
    label: count > 1 ? `Rows ${range.startRow + 1}–${range.endRow + 1} (${count})` : `Row ${row + 1}`,
    entries: [
      ...clipboardEntries(target, disabled),
      SEPARATOR,
      insertEntry(target, countOf(count, 'Row'), 'Above'),
      insertEntry(target, countOf(count, 'Row'), 'Below'),
      deleteRowsEntry(target),
      clearEntry(target, count > 1 ? `Clear ${count} Rows` : 'Clear Row Contents', disabled),
      SEPARATOR,
      mayFreeze && {
        icon: Snowflake,
        label: `Freeze up to Row ${row + 1}`,
        // Replaces the earlier number, so a lower row also shrinks the frozen part.
        onSelect: () => setFrozenRows(id, row + 1),
      },
      sheet.frozenRows > 0 && { icon: Sun, label: 'Unfreeze Rows', onSelect: () => setFrozenRows(id, 0) },
    ],
  }
}

const cellMenu = (target: Target, cell: CellCoord): WorksheetMenuModel => {
  const { id, range, locked } = target
  // Looks at the whole selection, which may reach into the locked block while the clicked cell
  // lies outside. The formula entry asks about the clicked cell alone.
  const disabled = unlessLocked(isRangeOverlappingSource(locked, range))
  return {
    label: `${heightOf(range) * widthOf(range) === 1 ? 'Cell' : 'Range'} ${addressOf(range)}`,
    entries: [
      ...clipboardEntries(target, disabled),
      {
        icon: ClipboardType,
        label: 'Paste Values Only',
        shortcut: 'CmdOrCtrl+Shift+V',
        disabled,
        onSelect: () => void pasteValuesOnly(id),
      },
      SEPARATOR,
      clearEntry(target, 'Clear Contents', disabled),
      {
        icon: WarmFunction,
        label: 'Insert Formula (fx)…',
        shortcut: 'Shift+F3',
        disabled: unlessLocked(isCoordInsideSource(locked, cell)),
        onSelect: () => setFormulaPickerOpen(id, true),
      },
      SEPARATOR,
      insertEntry(target, lines(heightOf(range), 'Row'), 'Above'),
      insertEntry(target, lines(widthOf(range), 'Column'), 'Left'),
      deleteRowsEntry(target),
      deleteColumnsEntry(target),
    ],
  }
}

/**
 * The corner has no menu; `openGridMenu` returns before it could reach the code that takes this
 * type.
 */
type WorksheetMenuTarget = Exclude<GridSpot, { kind: 'corner' }>

/** A click inside the selection keeps it; a click on a letter or number does so only for whole columns or rows. */
const selectClicked = (id: string, { sheet, session }: Scene, spot: WorksheetMenuTarget): void => {
  const range = selectedRange(session)
  if (spot.kind === 'cell') {
    // A cell inside a selection of whole rows or columns keeps that selection too, and gets the
    // cell menu for all of it.
    if (!isCoordInRange(spot, range)) selectRange(id, spot)
  } else if (spot.kind === 'column') {
    // A letter has no row of its own, so row 0 completes the coordinate; whole columns hold that
    // row.
    if (!isWholeColumns(sheet, range) || !isCoordInRange({ row: 0, ...spot }, range))
      selectColumns(id, spot.col)
  } else if (!isWholeRows(sheet, range) || !isCoordInRange({ col: 0, ...spot }, range))
    selectRows(id, spot.row)
}

/** Selects what was clicked, and returns its menu. */
export const openGridMenu = (
  id: string,
  spot: GridSpot,
  onCalculate: (targetCol: number) => void,
): WorksheetMenuModel | undefined => {
  if (spot.kind === 'corner') return
  const before = settledScene(id)
  if (before) selectClicked(id, before, spot)
  // Read again, since the click may have changed the selection and the entries must act on the new
  // one.
  const scene = findScene(id)
  if (!scene) return
  const target = { id, sheet: scene.sheet, range: selectedRange(scene.session), locked: lockedBlock(scene) }
  const { label, entries } =
    spot.kind === 'column'
      ? columnMenu(target, spot.col, onCalculate)
      : spot.kind === 'row'
        ? rowMenu(target, spot.row)
        : cellMenu(target, spot)
  // Compares the text, because an entry may be disabled for another reason, such as a selection of
  // all rows. Left-out entries are false and are skipped first.
  const showLockBanner = entries.some((entry) => entry && 'disabled' in entry && entry.disabled === LOCKED)
  return {
    label,
    entries: [
      { kind: 'heading', label },
      showLockBanner && { kind: 'notice', icon: Lock, label: LOCKED },
      ...entries,
    ],
  }
}
