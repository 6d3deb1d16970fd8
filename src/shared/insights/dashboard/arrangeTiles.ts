/*
 * Works out the layouts that follow when one tile is moved, resized or stepped. Each of these
 * reads the present places through resolveDashboardGrid, builds the changed rect and hands it to
 * settle, which fits it into the grid, clears collisions, closes the gaps above and writes the
 * cells back. The given tiles are not modified; the new layouts come in new objects. A drag is
 * turned from pixels into a cell that can serve as the target of a move.
 */
import type { DashboardTile, TileLayout } from '@/shared/insights/dashboardTile'
import {
  bottomOf,
  fitCell,
  type GridCell,
  inReadingOrder,
  measureTile,
  rectsOverlap,
  resolveDashboardGrid,
  rightOf,
  shareColumns,
  shareRows,
  type TileGridRect,
} from './grid'
import { DASHBOARD_ROW_PITCH_PX, getColumnSlotPx } from './tileSize'

const MAX_PASSES = 100

/**
 * The priority rect sorts first, so nothing pushes it. An overlap means that the later rect starts
 * above the bottom of the earlier one, so each push strictly increases its row. A pushed rect may
 * land on another one, which is why passes repeat until nothing moves.
 */
const pushDown = (rects: TileGridRect[], priorityId: string): void => {
  const rank = ({ id }: TileGridRect) => (id === priorityId ? 0 : 1)
  for (let pass = 0, hasMoved = true; hasMoved && pass < MAX_PASSES; pass++) {
    hasMoved = false
    rects.sort((a, b) => rank(a) - rank(b) || inReadingOrder(a, b))
    for (const [index, earlier] of rects.entries()) {
      for (const later of rects.slice(index + 1)) {
        if (!rectsOverlap(earlier, later)) continue
        later.row = bottomOf(earlier)
        hasMoved = true
      }
    }
  }
}

/** Moves rects that the priority rect covers below it; then every rect rises as far as it fits. */
const resolveCollisionsAndCompact = (given: TileGridRect[], priorityId: string): TileGridRect[] => {
  // Copies, because rows are changed in place and the caller's grid holds the same objects.
  const rects = given.map((rect) => ({ ...rect }))
  pushDown(rects, priorityId)
  rects.sort(inReadingOrder)
  for (const [index, rect] of rects.entries()) {
    const above = rects.slice(0, index).filter((other) => shareColumns(other, rect))
    // The rects before this one have already risen, so their bottoms are final. Starting at the
    // lowest of them rules out an overlap even if the passes ran out. With B dropped at row 3 over
    // A at row 0, both 9 units high, A is pushed to 12, then B rises to 0 and A to 9.
    rect.row = Math.max(0, ...above.map(bottomOf))
  }
  return rects
}

const applyRectsToTiles = (tiles: DashboardTile[], rects: TileGridRect[]): DashboardTile[] => {
  // The list keeps its sequence; only `order` is renumbered, from 0 at the top left.
  const places = new Map(
    rects
      .toSorted(inReadingOrder)
      .map(({ id, col, row, colSpan }, order) => [id, { col, row, colSpan, order }]),
  )
  return tiles.map((tile) => ({ ...tile, layout: { ...tile.layout, ...places.get(tile.id) } }))
}

/** Puts the changed rects in their new places. The first has priority, and the others make room for it. */
const settle = (
  tiles: DashboardTile[],
  grid: Map<string, TileGridRect>,
  changed: TileGridRect,
  ...others: TileGridRect[]
): DashboardTile[] => {
  const rects = new Map(grid)
  for (const rect of [changed, ...others]) rects.set(rect.id, { ...rect, ...fitCell(rect, rect.colSpan) })
  return applyRectsToTiles(tiles, resolveCollisionsAndCompact([...rects.values()], changed.id))
}

export const applyGridMove = (tiles: DashboardTile[], tileId: string, target: GridCell): DashboardTile[] => {
  const grid = resolveDashboardGrid(tiles)
  const rect = grid.get(tileId)
  return rect ? settle(tiles, grid, { ...rect, ...target }) : tiles
}

/** A `heightPx` that is named without a value clears the custom height. */
export type TileSizePatch = Partial<Pick<TileLayout, 'colSpan' | 'rowSpan' | 'heightPx'>>

/** The left edge stays, unless the tile would cross the right one of the grid. */
export const applyGridResize = (
  tiles: DashboardTile[],
  tileId: string,
  patch: TileSizePatch,
): DashboardTile[] => {
  const grid = resolveDashboardGrid(tiles)
  const rect = grid.get(tileId)
  const tile = tiles.find(({ id }) => id === tileId)
  if (!rect || !tile) return tiles
  const resized = { ...tile, layout: { ...tile.layout, ...patch } }
  // The patch must be in the tiles as well, since the rects bring back only col, row, colSpan and
  // order, not the height.
  const updated = tiles.map((other) => (other === tile ? resized : other))
  return settle(updated, grid, { ...rect, ...measureTile(resized) })
}

export type GridDirection = 'left' | 'right' | 'up' | 'down'

/** A move without a pointer: past the neighbour on that side, or by one free column. Undefined at the edge. */
export const applyGridStep = (
  tiles: DashboardTile[],
  tileId: string,
  direction: GridDirection,
): DashboardTile[] | undefined => {
  const grid = resolveDashboardGrid(tiles)
  const rect = grid.get(tileId)
  if (!rect) return undefined
  const others = [...grid.values()].filter((other) => other !== rect).sort(inReadingOrder)

  if (direction === 'up' || direction === 'down') {
    const stacked = others.filter((other) => shareColumns(other, rect))
    const below = stacked.find(({ row }) => row > rect.row)
    const above = stacked.findLast(({ row }) => row < rect.row)
    // Up takes the row of the nearest tile above, which gives way; down goes below the next one,
    // which then rises into the gap. Row 0 is a valid target, so only undefined stands for the
    // edge.
    const row = direction === 'up' ? above?.row : below && bottomOf(below)
    return row === undefined ? undefined : settle(tiles, grid, { ...rect, row })
  }

  const isLeft = direction === 'left'
  const touches = (other: TileGridRect) =>
    isLeft ? rightOf(other) === rect.col : other.col === rightOf(rect)
  const neighbour = others.find((other) => shareRows(other, rect) && touches(other))
  if (neighbour) {
    const sign = isLeft ? -1 : 1
    // The two swap within the columns that they cover together: a tile 4 wide at column 0 and one
    // 8 wide at column 4 end up at 8 and 0.
    const passed = { ...neighbour, col: neighbour.col - sign * rect.colSpan }
    return settle(tiles, grid, { ...rect, col: rect.col + sign * neighbour.colSpan }, passed)
  }
  // Clamping turns a step across the edge into the same column, which is how the edge is noticed.
  const { col } = fitCell({ ...rect, col: rect.col + (isLeft ? -1 : 1) }, rect.colSpan)
  return col === rect.col ? undefined : settle(tiles, grid, { ...rect, col })
}

interface TileDrag {
  /** Of the dragged tile's corner, within the grid. */
  leftPx: number
  topPx: number
  gridWidthPx: number
  colSpan: number
}

/**
 * The divisions give fractions of a cell, which fitCell rounds and clamps.
 */
export const computeDragTargetCell = ({ leftPx, topPx, gridWidthPx, colSpan }: TileDrag): GridCell =>
  fitCell({ col: leftPx / getColumnSlotPx(gridWidthPx), row: topPx / DASHBOARD_ROW_PITCH_PX }, colSpan)
