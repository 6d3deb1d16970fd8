/*
 * Finds the row or cell around an event's target from the ARIA roles and indexes in the DOM, so
 * these must keep matching what the grid draws.
 */
import type { CellPlace } from './cellAfterKey'
import { FIRST_ROW_NUMBER } from './GridRow'
import { type DisplayedPosition, displayedPosition } from './rowPlaces'

const closest = (target: EventTarget, role: string) =>
  target instanceof Element ? target.closest(`[role=${role}]`) : null

/** The row that an event happened in, read from its `aria-rowindex`. Undefined for the head. */
export const rowUnder = (target: EventTarget): DisplayedPosition | undefined => {
  const position = Number(closest(target, 'row')?.ariaRowIndex) - FIRST_ROW_NUMBER
  // The head gives 1 - 2 = -1, and a target outside any row gives NaN; both fail the comparison.
  return position >= 0 ? displayedPosition(position) : undefined
}

export const cellUnder = (target: EventTarget): CellPlace | undefined => {
  const cell = closest(target, 'gridcell')
  const position = rowUnder(target)
  // Compared with undefined because position 0 is a row. `aria-colindex` counts from 1.
  return cell && position !== undefined ? { position, columnIndex: Number(cell.ariaColIndex) - 1 } : undefined
}
