/*
 * Turns a key into an offset in rows and columns, adds it to the current cell and clamps both to
 * the grid.
 */
import { clamp } from '@/shared/clamp'
import { type DisplayedPosition, displayedPosition } from './rowPlaces'

export interface CellPlace {
  position: DisplayedPosition
  columnIndex: number
}

interface Extent {
  rows: number
  columns: number
  rowsOnPage: number
}

/** Where a key leads from a cell, stopping at the edges; nothing for keys that lead nowhere. */
export const cellAfterKey = (
  { key, jump }: { key: string; jump: boolean },
  { position, columnIndex }: CellPlace,
  { rows, columns, rowsOnPage }: Extent,
): CellPlace | undefined => {
  // A jump moves by the size of the whole grid and leaves it to the clamp to find the edge: from
  // row 5 of 10, Control+ArrowDown gives 15, which becomes 9. Home and End change the row only
  // with `jump`.
  const moves: Record<string, [rows: number, columns: number]> = {
    ArrowUp: [jump ? -rows : -1, 0],
    ArrowDown: [jump ? rows : 1, 0],
    ArrowLeft: [0, jump ? -columns : -1],
    ArrowRight: [0, jump ? columns : 1],
    PageUp: [-rowsOnPage, 0],
    PageDown: [rowsOnPage, 0],
    Home: [jump ? -rows : 0, -columns],
    End: [jump ? rows : 0, columns],
  }
  const move = moves[key]
  if (!move) return undefined
  return {
    position: displayedPosition(clamp(position + move[0], 0, rows - 1)),
    columnIndex: clamp(columnIndex + move[1], 0, columns - 1),
  }
}
