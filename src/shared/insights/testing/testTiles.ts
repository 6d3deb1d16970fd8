/*
 * Builds dashboard tiles and insight records around one shared sales chart, with the caller's
 * parts spread last so that they win.
 */
import type { DashboardTile, TileLayout } from '@/shared/insights/dashboardTile'
import type { InsightRecord } from '@/shared/insights/insightRecord'

/**
 * The spreads are shallow, so tiles and records share these nested objects; changing one in place
 * would affect the others.
 */
const SALES_BY_REGION = {
  visualType: 'bar',
  source: { kind: 'sql', sql: 'SELECT * FROM sales' },
  encoding: { x: { field: 'region' }, y: [{ field: 'sales' }] },
  filters: [],
} satisfies Partial<DashboardTile>

/**
 * Layout may be partial because tileOf merges it into the defaults.
 */
type TileParts = Partial<Omit<DashboardTile, 'layout'>> & { layout?: Partial<TileLayout> }

/** Half as wide as the grid, and nine rows high. */
export const tileOf = (id: string, { layout, ...parts }: TileParts = {}): DashboardTile => ({
  id,
  title: id,
  ...SALES_BY_REGION,
  layout: { colSpan: 6, rowSpan: 1, order: 0, ...layout },
  crossFilterSource: true,
  crossFilterTarget: true,
  ...parts,
})

/** Of the connection "a"; with tiles, a dashboard. */
export const recordOf = (id: string, parts: Partial<InsightRecord> = {}): InsightRecord => ({
  id,
  schemaVersion: 1,
  connectionId: 'a',
  name: id,
  ...SALES_BY_REGION,
  ...(parts.tiles && { visualType: 'dashboard' }),
  createdAt: '2024',
  updatedAt: '2024',
  ...parts,
})
