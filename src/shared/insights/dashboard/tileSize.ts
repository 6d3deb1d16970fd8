/*
 * Turns stored tile layouts and mouse drags into sizes on the dashboard grid. Widths count
 * columns. Heights are kept in pixels and become row units when a tile is placed. A drag passes
 * through `computeResizedTileLayout`, which makes a fractional column count of the pixels, and
 * then `fitTileSize`, which rounds and clamps it.
 */
import { clamp } from '@/shared/clamp'
import type { DashboardTile, TileLayout } from '@/shared/insights/dashboardTile'

export const DASHBOARD_GRID_COLS = 12
export const DASHBOARD_GRID_GAP_PX = 12
const DASHBOARD_ROW_UNIT_PX = 24
/**
 * Units are 24 px and gaps 12 px, so a row starts every 36 px.
 */
export const DASHBOARD_ROW_PITCH_PX = DASHBOARD_ROW_UNIT_PX + DASHBOARD_GRID_GAP_PX

const TILE_HEIGHT_SNAP_PX = 8

export const TILE_WIDTH_PRESETS = [
  { colSpan: 2, shortLabel: '⅙', label: 'Sixth', kpiOnly: true },
  { colSpan: 3, shortLabel: '¼', label: 'Quarter' },
  { colSpan: 4, shortLabel: '⅓', label: 'Third' },
  { colSpan: 6, shortLabel: '½', label: 'Half' },
  { colSpan: 8, shortLabel: '⅔', label: 'Two-Thirds' },
  { colSpan: 9, shortLabel: '¾', label: 'Three-Quarters' },
  { colSpan: 12, shortLabel: 'Full', label: 'Full Width' },
]

/**
 * A span without a preset is written as a fraction: 5 gives `5/12`.
 */
export const formatTileColSpan = (colSpan: number): string =>
  TILE_WIDTH_PRESETS.find((preset) => preset.colSpan === colSpan)?.shortLabel ??
  `${colSpan}/${DASHBOARD_GRID_COLS}`

/** A single figure needs less room than any other visual. */
export const isKpiTile = ({ visualType }: DashboardTile): boolean => visualType === 'kpi'

export const clampTileColSpan = (colSpan: number, isKpi = false): number =>
  clamp(Math.round(colSpan), isKpi ? 2 : 3, DASHBOARD_GRID_COLS)

/**
 * Clamping comes before snapping, so the lower bound of 140 px ends up as 144: 140 / 8 = 17.5,
 * which rounds to 18 steps.
 */
const clampTileHeightPx = (heightPx: number, isKpi = false): number =>
  Math.round(clamp(heightPx, isKpi ? 96 : 140, 760) / TILE_HEIGHT_SNAP_PX) * TILE_HEIGHT_SNAP_PX

const defaultTileHeightPx = (isKpi: boolean, rowSpan: TileLayout['rowSpan']): number => {
  if (isKpi) return rowSpan === 2 ? 168 : 96
  return rowSpan === 2 ? 480 : 320
}

/**
 * n rows cover n pitches less one gap, hence the added gap: 320 px gives 332 / 36 = 9.2, so 9
 * rows, which `rowUnitsToHeightPx` turns back into 312 px.
 */
const heightPxToRowUnits = (heightPx: number, isKpi: boolean): number =>
  clamp(Math.round((heightPx + DASHBOARD_GRID_GAP_PX) / DASHBOARD_ROW_PITCH_PX), isKpi ? 3 : 4, 22)

export const rowUnitsToHeightPx = (rowUnits: number): number =>
  Math.max(0, rowUnits * DASHBOARD_ROW_PITCH_PX - DASHBOARD_GRID_GAP_PX)

export const getTileRowUnits = (tile: DashboardTile): number => {
  const { heightPx, rowSpan } = tile.layout
  const isKpi = isKpiTile(tile)
  // A stored height wins over the one that `rowSpan` implies.
  return heightPxToRowUnits(heightPx ?? defaultTileHeightPx(isKpi, rowSpan), isKpi)
}

/** The width of a column with its gap. */
export const getColumnSlotPx = (gridWidthPx: number): number =>
  (Math.max(gridWidthPx, 240) + DASHBOARD_GRID_GAP_PX) / DASHBOARD_GRID_COLS

export type TileSize = Required<Pick<TileLayout, 'colSpan' | 'rowSpan' | 'heightPx'>>

/** The nearest size that a tile may have. */
export const fitTileSize = (colSpan: number, wantedHeightPx: number, isKpi: boolean): TileSize => {
  const heightPx = clampTileHeightPx(wantedHeightPx, isKpi)
  // Tested after snapping: 379 px becomes 376 and stays at one span, 380 becomes 384 and counts as
  // tall.
  const isTall = heightPx >= (isKpi ? 144 : 380)
  return { colSpan: clampTileColSpan(colSpan, isKpi), heightPx, rowSpan: isTall ? 2 : 1 }
}

interface CornerDrag {
  startWidthPx: number
  startHeightPx: number
  gridWidthPx: number
  deltaX: number
  deltaY: number
  isKpi: boolean
}

export const computeResizedTileLayout = (drag: CornerDrag): TileSize => {
  const widthPx = Math.max(drag.startWidthPx + drag.deltaX, 88)
  // The added gap makes whole columns divide evenly. In a grid of 1200 px a slot is 101 px, so a
  // tile of 392 px dragged 100 px wider gives 504 / 101 = 4.99, which rounds to 5 columns.
  const colSpan = (widthPx + DASHBOARD_GRID_GAP_PX) / getColumnSlotPx(drag.gridWidthPx)
  return fitTileSize(colSpan, drag.startHeightPx + drag.deltaY, drag.isKpi)
}
