import type { CellPlace } from './cellAfterKey'
import { FIRST_ROW_NUMBER } from './GridRow'
import { displayedPosition } from './rowPlaces'

/** The cell that an event happened in, by the numbers that it tells assistive technology. */
export const cellUnder = (target: EventTarget): CellPlace | undefined => {
  const cell = target instanceof Element ? target.closest('[role=gridcell]') : null
  const row = cell?.closest('[role=row]')
  if (!cell || !row) return undefined
  return {
    position: displayedPosition(Number(row.ariaRowIndex) - FIRST_ROW_NUMBER),
    columnIndex: Number(cell.ariaColIndex) - 1,
  }
}
