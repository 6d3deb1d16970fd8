import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { FactoryInsight } from './insights'

interface TileOptions
  extends Partial<Pick<DashboardTile, 'id' | 'title' | 'crossFilterSource' | 'crossFilterTarget'>> {
  insight: FactoryInsight
  /** Absent: the tiles of a band share its width equally. */
  colSpan?: number
}

/** Tiles side by side, over the whole width. */
interface Band {
  heightPx: number
  tiles: (FactoryInsight | TileOptions)[]
}

interface DashboardOptions extends Pick<FactoryInsight, 'id' | 'name' | 'description' | 'background'> {
  /** From the top. */
  bands: Band[]
}

const COLUMNS = 12
const TALL_PX = 420

/** A row of the grid is 24 px and a gap of 12. */
const rowsOf = (heightPx: number) => Math.round((heightPx + 12) / 36)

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
  band(TALL_PX, tree),
  band(348, { insight: beside, colSpan: 8 }, { insight: scorecard, colSpan: 4 }),
]

/** The scorecard over everything, a key figure beside a chart, two visuals side by side, the calendar and the tree. */
export const controlTowerBands = (
  tiles: Record<'scorecard' | 'kpi' | 'chart' | 'calendar' | 'tree', FactoryInsight> & {
    pair: Band['tiles']
  },
): Band[] => [
  band(348, { insight: tiles.scorecard, crossFilterSource: false, crossFilterTarget: false }),
  band(276, { insight: tiles.kpi, colSpan: 4 }, { insight: tiles.chart, colSpan: 8 }),
  band(320, ...tiles.pair),
  band(276, tiles.calendar),
  band(TALL_PX, tiles.tree),
]

const placeTiles = (dashboardId: string, bands: Band[]): DashboardTile[] => {
  const placed: DashboardTile[] = []
  let row = 0
  for (const { heightPx, tiles } of bands) {
    let col = 0
    for (const tile of tiles) {
      const {
        insight,
        colSpan = COLUMNS / tiles.length,
        ...own
      }: TileOptions = 'insight' in tile ? tile : { insight: tile }
      const { id, name, description, background, ...definition } = insight
      const order = placed.length
      placed.push({
        id: `${dashboardId}-tile-${order + 1}`,
        title: name,
        sourceInsightId: id,
        ...definition,
        layout: { col, row, colSpan, rowSpan: heightPx >= TALL_PX ? 2 : 1, heightPx, order },
        crossFilterSource: insight.visualType !== 'kpi',
        crossFilterTarget: insight.visualType !== 'kpi',
        ...own,
      })
      col += colSpan
    }
    row += rowsOf(heightPx)
  }
  return placed
}

export const makeDashboardInsight = ({
  bands,
  background,
  ...head
}: DashboardOptions): FactoryInsight<'dashboard'> => {
  const tiles = placeTiles(head.id, bands)
  return {
    ...head,
    visualType: 'dashboard',
    source: tiles[0]?.source ?? { kind: 'sql', sql: 'SELECT 1' },
    encoding: { y: [] },
    filters: [],
    tiles,
    dashboardConfig: { animateOnLoad: true, background },
  }
}
