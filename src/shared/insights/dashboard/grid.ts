import { clamp } from '@/shared/clamp'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import { clampTileColSpan, DASHBOARD_GRID_COLS, getTileRowUnits, isKpiTile } from './tileSize'

export interface GridCell {
  col: number
  row: number
}

/** Where a tile stands, in columns and row units. */
export interface TileGridRect extends GridCell {
  id: string
  colSpan: number
  rowUnits: number
}

export const rightOf = ({ col, colSpan }: TileGridRect): number => col + colSpan
export const bottomOf = ({ row, rowUnits }: TileGridRect): number => row + rowUnits

export const shareColumns = (a: TileGridRect, b: TileGridRect): boolean =>
  a.col < rightOf(b) && b.col < rightOf(a)
export const shareRows = (a: TileGridRect, b: TileGridRect): boolean =>
  a.row < bottomOf(b) && b.row < bottomOf(a)

/** A shared edge is no overlap. */
export const rectsOverlap = (a: TileGridRect, b: TileGridRect): boolean =>
  shareColumns(a, b) && shareRows(a, b)

export const inReadingOrder = (a: GridCell, b: GridCell): number => a.row - b.row || a.col - b.col

export const countGridRows = (rects: Iterable<TileGridRect>): number =>
  Math.max(0, ...Array.from(rects, bottomOf))

/** The cell nearest to the wanted one where a tile of this width fits into the grid. */
export const fitCell = ({ col, row }: GridCell, colSpan: number): GridCell => ({
  col: clamp(Math.round(col), 0, Math.max(0, DASHBOARD_GRID_COLS - colSpan)),
  row: Math.max(0, Math.round(row)),
})

export const measureTile = (tile: DashboardTile): Omit<TileGridRect, keyof GridCell> => ({
  id: tile.id,
  colSpan: clampTileColSpan(tile.layout.colSpan, isKpiTile(tile)),
  rowUnits: getTileRowUnits(tile),
})

/** A hole higher up is filled before one further left. Below all others there is always room. */
const firstOpenSlot = (placed: TileGridRect[], size: ReturnType<typeof measureTile>): GridCell => {
  for (const row of [0, ...placed.map(bottomOf).sort((a, b) => a - b)]) {
    for (let col = 0; col + size.colSpan <= DASHBOARD_GRID_COLS; col++) {
      const candidate = { ...size, col, row }
      if (!placed.some((other) => rectsOverlap(other, candidate))) return { col, row }
    }
  }
  return { col: 0, row: countGridRows(placed) }
}

const dropBelowOverlaps = (placed: TileGridRect[], rect: TileGridRect): TileGridRect => {
  const obstacle = placed.find((other) => rectsOverlap(other, rect))
  return obstacle ? dropBelowOverlaps(placed, { ...rect, row: bottomOf(obstacle) }) : rect
}

const readStoredCell = ({ layout: { col = Number.NaN, row = Number.NaN } }: DashboardTile) =>
  Number.isFinite(col) && Number.isFinite(row) ? { col, row } : undefined

export const byOrder = (a: DashboardTile, b: DashboardTile): number => a.layout.order - b.layout.order

/** A place for every tile, by id. Free rows above a tile stay until the next move or resize. */
export const resolveDashboardGrid = (tiles: DashboardTile[]): Map<string, TileGridRect> => {
  const ordered = tiles.toSorted(byOrder)
  const positioned = ordered.flatMap((tile) => {
    const cell = readStoredCell(tile)
    return cell ? [{ ...measureTile(tile), ...cell }] : []
  })
  const placed: TileGridRect[] = []
  for (const rect of positioned.sort(inReadingOrder)) {
    placed.push(dropBelowOverlaps(placed, { ...rect, ...fitCell(rect, rect.colSpan) }))
  }
  for (const size of ordered.filter((tile) => !readStoredCell(tile)).map(measureTile)) {
    placed.push({ ...size, ...firstOpenSlot(placed, size) })
  }
  return new Map(placed.map((rect) => [rect.id, rect]))
}
