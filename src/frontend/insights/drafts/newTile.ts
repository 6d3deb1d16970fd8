import type { DashboardTile, TileLayout } from '@/shared/insights/dashboardTile'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightVisualType } from '@/shared/insights/visualType'
import { withoutAbsent } from '@/shared/storedValues'

/** Large visuals get the full width if the tile is known to be one of the first two. */
const defaultColSpanForVisual = (visualType: InsightVisualType, existingCount = Number.POSITIVE_INFINITY) => {
  if (visualType === 'kpi') return 4
  if (visualType === 'pivot_grid') return 12
  if (!['decomp', 'calendar', 'scorecard'].includes(visualType)) return 6
  return existingCount < 2 ? 12 : 8
}

export const defaultTileSize = (
  visualType: InsightVisualType,
  existingCount?: number,
): Pick<TileLayout, 'colSpan' | 'rowSpan'> => ({
  colSpan: defaultColSpanForVisual(visualType, existingCount),
  rowSpan: visualType === 'decomp' || visualType === 'scorecard' ? 2 : 1,
})

type TileContent = Omit<DashboardTile, 'id' | 'layout' | 'crossFilterSource' | 'crossFilterTarget'>

/** The tile has no cell yet: the grid gives it the first free place. */
export const newTile = (content: TileContent, order: number, existingCount?: number): DashboardTile => ({
  id: `tile-${crypto.randomUUID()}`,
  ...withoutAbsent(content),
  layout: { ...defaultTileSize(content.visualType, existingCount), order },
  crossFilterSource: true,
  crossFilterTarget: true,
})

/** Undefined for a dashboard, as dashboards don't nest. */
export const insightToTile = (
  insight: InsightRecord,
  order: number,
  existingCount?: number,
): DashboardTile | undefined => {
  const { id, name, visualType, source, encoding, filters } = insight
  if (visualType === 'dashboard') return undefined
  const { mapConfig, decompConfig, calendarConfig, scorecardConfig } = insight
  const settings = { mapConfig, decompConfig, calendarConfig, scorecardConfig }
  const content = { title: name, sourceInsightId: id, visualType, source, encoding, filters, ...settings }
  return newTile(content, order, existingCount)
}
