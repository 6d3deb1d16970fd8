/*
 * Turns a key press on the grid into a new selection or a command. The press is first read as a
 * movement from the current selection and then as a command; a movement wins if there is one. The
 * returned flag tells the caller whether the key was used, so keys without a meaning here, such as
 * plain letters, are left to others.
 */
import type { KeyPress } from '@/frontend/shell/menu/matchShortcut'
import { clearCopyMarquee, copySelection } from '@/frontend/worksheets/actions/clipboard'
import { startCellEdit, toggleFormulaPicker } from '@/frontend/worksheets/actions/editing'
import { fillDownShortcut } from '@/frontend/worksheets/actions/filling'
import { clearSelection, toggleBold } from '@/frontend/worksheets/actions/formatting'
import { redo, undo } from '@/frontend/worksheets/actions/mutateWorkbook'
import { findScene, selectedRange, wholeSheet } from '@/frontend/worksheets/actions/scene'
import { ARROW_STEPS, moveSelection, selectRange, stepFrom } from '@/frontend/worksheets/actions/selecting'
import { type CellSelection, selectionAt, selectionOver } from '@/frontend/worksheets/session'
import { type CellCoord, isSameRange } from '@/shared/worksheets/cellRange'
import type { CellRow } from '@/shared/worksheets/cellRows'
import { getSheetPopulatedBounds, type OpenSheet } from '@/shared/worksheets/openWorkbook'

const PAGE_ROWS = 20

/**
 * An empty or absent row gives 0, the first column, where `findLastIndex` would give -1 or
 * nothing.
 */
const lastStoredCol = (row: CellRow | undefined): number => Math.max(0, row?.findLastIndex(Boolean) ?? 0)

/** Cells that hold only a format count here too. */
const lastStoredCell = ({ cells }: OpenSheet, from: CellCoord): CellCoord => ({
  row: Math.max(
    from.row,
    cells.findLastIndex((row) => row.some(Boolean)),
  ),
  col: cells.reduce((last, row) => Math.max(last, lastStoredCol(row)), 0),
})

const targetOfKey = (
  sheet: OpenSheet,
  { anchor, focus }: CellSelection,
  press: KeyPress,
): CellCoord | undefined => {
  const isFar = press.ctrlKey || press.metaKey
  const step = ARROW_STEPS[press.key]
  // With Shift the focus moves and the anchor stays, so repeated presses go on from the far end:
  // from A2, Ctrl+Shift+ArrowRight reaches B2 and Shift+ArrowDown then B3, which selects A2:B3.
  if (step) return stepFrom(sheet, press.shiftKey ? focus : anchor, step, isFar)
  switch (press.key) {
    case 'Home':
      return { row: isFar ? 0 : anchor.row, col: 0 }
    case 'End':
      // The far jump never goes up: from D20 in a sheet filled to B8 it leads to B20.
      return isFar
        ? lastStoredCell(sheet, anchor)
        : { row: anchor.row, col: lastStoredCol(sheet.cells[anchor.row]) }
    case 'PageUp':
      return stepFrom(sheet, anchor, [-PAGE_ROWS, 0])
    case 'PageDown':
      return stepFrom(sheet, anchor, [PAGE_ROWS, 0])
  }
}

/** The selection after a key that moves it; nothing for any other key. */
const selectionAfterKey = (
  sheet: OpenSheet,
  selection: CellSelection,
  press: KeyPress,
): CellSelection | undefined => {
  const { anchor } = selection
  const way = press.shiftKey ? -1 : 1
  // Tab and Enter come before the other keys because Shift turns their direction round instead of
  // extending. They step from the anchor and leave one cell: from B2:D9, Shift+Tab gives A2.
  if (press.key === 'Tab') return selectionAt(stepFrom(sheet, anchor, [0, way]))
  if (press.key === 'Enter') return selectionAt(stepFrom(sheet, anchor, [way, 0]))
  const target = targetOfKey(sheet, selection, press)
  return target && (press.shiftKey ? { anchor, focus: target } : selectionAt(target))
}

/** First the data, then the whole sheet. */
export const selectAll = (id: string): void => {
  const scene = findScene(id)
  if (!scene) return
  const bounds = getSheetPopulatedBounds(scene.sheet)
  // An empty sheet has no bounds and is taken whole at once. Otherwise the second press finds the
  // data already selected and widens.
  const isWidened = !bounds || isSameRange(bounds, selectedRange(scene.session))
  const { anchor, focus } = selectionOver(isWidened ? wholeSheet(scene.sheet) : bounds)
  selectRange(id, anchor, focus)
}

type Command = (id: string) => void

/** With Ctrl or Cmd. Pasting waits for the browser's event, which brings the text. */
const LETTER_COMMANDS: Partial<Record<string, Command>> = {
  z: undo,
  y: redo,
  // The promise is dropped on purpose, since a command returns nothing.
  c: (id) => void copySelection(id),
  x: (id) => void copySelection(id, true),
  b: toggleBold,
  d: fillDownShortcut,
  a: selectAll,
}

const SHIFTED_LETTER_COMMANDS: Partial<Record<string, Command>> = { z: redo, f: toggleFormulaPicker }

const commandOfKey = (
  { key, ctrlKey, metaKey, altKey, shiftKey }: KeyPress,
  anchor: CellCoord,
): Command | undefined => {
  if (key === 'Delete' || key === 'Backspace') return clearSelection
  if (key === 'F2') return (id) => startCellEdit(id, anchor)
  if (key === 'F3' && shiftKey) return toggleFormulaPicker
  // Some systems report AltGr, which types, as Ctrl with Alt.
  if (!(ctrlKey || metaKey) || altKey) return
  // With Shift or Caps Lock the key arrives as a capital.
  const letter = key.toLowerCase()
  // A shifted letter without a command of its own falls back to the plain one, so Ctrl+Shift+C
  // copies too.
  return (shiftKey ? SHIFTED_LETTER_COMMANDS[letter] : undefined) ?? LETTER_COMMANDS[letter]
}

/** Handles a key while no edit runs, and returns whether it did. Typed text starts an edit by itself. */
export const handleGridKeyDown = (id: string, press: KeyPress): boolean => {
  const scene = findScene(id)
  if (!scene) return false
  // Escape is neither a movement nor a command, so the result is still false and the caller may
  // use the key as well.
  if (press.key === 'Escape') clearCopyMarquee(id)
  const selection = selectionAfterKey(scene.sheet, scene.session, press)
  const command = commandOfKey(press, scene.session.anchor)
  if (selection) moveSelection(id, selection)
  else command?.(id)
  return Boolean(selection ?? command)
}
