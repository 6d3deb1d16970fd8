import {
  DASHBOARD_GRID_COLS,
  DASHBOARD_GRID_GAP_PX,
  DASHBOARD_ROW_PITCH_PX,
} from '@/shared/insights/dashboard/tileSize'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { FactoryInsight } from './insights'

interface TileOptions extends Partial<Pick<DashboardTile, 'id' | 'crossFilterSource' | 'crossFilterTarget'>> {
  insight: FactoryInsight
  /** Absent: the tiles of a band share its width equally. */
  colSpan?: number
  /** Absent: 2 for a tall tile. */
  rowSpan?: 1 | 2
  /** A second tile in the same columns, with this part of the band's height. */
  below?: { insight: FactoryInsight; heightPx: number }
}

/** Tiles side by side, over the whole width. */
interface Band {
  heightPx: number
  tiles: (FactoryInsight | TileOptions)[]
}

interface DashboardOptions extends Pick<FactoryInsight, 'name' | 'description' | 'background'> {
  /** From the top. */
  bands: Band[]
}

/** Room for the five cards of a tree's level and the one that stands for the rest, above the zoom bar. */
export const TREE_PX = 492

const rowsOf = (heightPx: number) => Math.round((heightPx + DASHBOARD_GRID_GAP_PX) / DASHBOARD_ROW_PITCH_PX)

export const band = (heightPx: number, ...tiles: Band['tiles']): Band => ({ heightPx, tiles })

/** Key figures that follow the other tiles, the scorecard beside a map, then one wide tile after the other. */
export const executiveBands = (
  kpis: FactoryInsight[],
  pair: [FactoryInsight, FactoryInsight],
  ...wide: FactoryInsight[]
): Band[] => [
  band(96, ...kpis.map((insight) => ({ insight, crossFilterTarget: true }))),
  band(348, ...pair),
  ...wide.map((insight) => band(276, insight)),
]

/** The tree on top, and below it a visual beside the scorecard's ring. */
export const rootCauseBands = (
  tree: FactoryInsight,
  beside: FactoryInsight,
  scorecard: FactoryInsight,
): Band[] => [
  band(TREE_PX, tree),
  band(348, { insight: beside, colSpan: 8 }, { insight: scorecard, colSpan: 4 }),
]

/** The scorecard over everything, a key figure beside a chart, two visuals side by side, the calendar and the tree. */
export const controlTowerBands = (
  tiles: Record<'scorecard' | 'kpi' | 'chart' | 'calendar' | 'tree', FactoryInsight> & {
    pair: Band['tiles']
  },
): Band[] => [
  band(348, { insight: tiles.scorecard, rowSpan: 2, crossFilterSource: false, crossFilterTarget: false }),
  band(276, { insight: tiles.kpi, colSpan: 4 }, { insight: tiles.chart, colSpan: 8 }),
  band(320, ...tiles.pair),
  band(276, tiles.calendar),
  band(TREE_PX, tiles.tree),
]

/** A company's only dashboard: the scorecard on top, a key figure and a small chart beside the map, then the wide ones. */
export const allInOneBands = (
  tiles: Record<'scorecard' | 'kpi' | 'share' | 'map' | 'trend' | 'calendar' | 'tree', FactoryInsight>,
): Band[] => [
  band(348, { insight: tiles.scorecard, rowSpan: 2 }),
  band(
    384,
    { insight: tiles.kpi, colSpan: 4, below: { insight: tiles.share, heightPx: 240 } },
    { insight: tiles.map, colSpan: 8, rowSpan: 2 },
  ),
  band(276, tiles.trend),
  band(276, tiles.calendar),
  band(TREE_PX, tiles.tree),
]

const placeTiles = (dashboardId: string, bands: Band[]): DashboardTile[] => {
  const placed: DashboardTile[] = []
  const place = (
    { insight, rowSpan, ...own }: Omit<TileOptions, 'colSpan' | 'below'>,
    area: { col: number; row: number; colSpan: number; heightPx: number },
  ) => {
    const { id, name, description, background, ...definition } = insight
    const order = placed.length
    placed.push({
      id: `${dashboardId}-tile-${order + 1}`,
      title: name,
      sourceInsightId: id,
      ...definition,
      layout: { ...area, rowSpan: rowSpan ?? (area.heightPx >= TREE_PX ? 2 : 1), order },
      crossFilterSource: !['kpi', 'pivot_grid'].includes(insight.visualType),
      crossFilterTarget: insight.visualType !== 'kpi',
      ...own,
    })
  }

  let row = 0
  for (const { heightPx, tiles } of bands) {
    let col = 0
    for (const entry of tiles) {
      const {
        colSpan = DASHBOARD_GRID_COLS / tiles.length,
        below,
        ...tile
      }: TileOptions = 'insight' in entry ? entry : { insight: entry }
      const ownPx = below ? heightPx - below.heightPx - DASHBOARD_GRID_GAP_PX : heightPx
      place(tile, { col, row, colSpan, heightPx: ownPx })
      if (below)
        place(
          { insight: below.insight },
          { col, row: row + rowsOf(ownPx), colSpan, heightPx: below.heightPx },
        )
      col += colSpan
    }
    row += rowsOf(heightPx)
  }
  return placed
}

export const makeDashboardInsight = (
  id: string,
  { bands, background, ...head }: DashboardOptions,
): FactoryInsight<'dashboard'> => {
  const tiles = placeTiles(id, bands)
  return {
    id,
    ...head,
    visualType: 'dashboard',
    source: tiles[0]?.source ?? { kind: 'sql', sql: 'SELECT 1' },
    encoding: { y: [] },
    filters: [],
    tiles,
    dashboardConfig: { animateOnLoad: true, background },
  }
}
