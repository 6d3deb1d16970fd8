import type { LegendChoice } from '@/frontend/insights/charts/legendChoice'
import type { WorkingInsight } from '@/frontend/insights/store/insightSession'
import type { VisualSettings } from '@/frontend/insights/visuals/visualPatch'
import type { RowValues } from '@/shared/data/cellValue'
import type { BriefcaseTileFrame } from '@/shared/exports/briefcaseTile'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import { findKnownCrossFilters, getTileEffectiveFilters } from '@/shared/insights/dashboard/crossFilters'
import { bottomOf, inReadingOrder, resolveDashboardGrid } from '@/shared/insights/dashboard/grid'
import { rowUnitsToHeightPx } from '@/shared/insights/dashboard/tileSize'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { ScorecardSources } from '@/shared/insights/engine/scorecard/sourcePlan'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import type { InsightVisualType } from '@/shared/insights/visualType'
import { describeInsight, describeTile } from './viewNotes'

/** A visual as the window shows it, with everything that exports need. */
export interface ShownVisual extends VisualSettings {
  visualType: InsightVisualType
  frame: BriefcaseTileFrame
  /** What a reader has to know about the figures. Every format prints these notes. */
  notes: string[]
  legendChoice: LegendChoice | undefined
  rows: RowValues[]
  filters: InsightFilter[]
  classifiedFields?: ClassifiedField[]
  rowsTruncated?: boolean
  /** Its rows failed to load. */
  isUnread?: boolean
  scorecardSources?: ScorecardSources
  /** A scorecard filters the sources of its metrics by these. */
  crossFilters?: CrossFilter[]
  /** The key under which a map saves its view. */
  storageKey?: string
}

type LoadedInsight = Pick<
  WorkingInsight,
  'homeId' | 'dataset' | 'classifiedFields' | 'scorecardSources' | 'legends'
>

export const showInsight = (
  draft: InsightRecord,
  { homeId, dataset, classifiedFields, scorecardSources, legends }: LoadedInsight,
  title = draft.name,
): ShownVisual => ({
  ...draft,
  frame: { id: draft.id || 'insight-tile', title, colSpan: 12, rowSpan: 2, heightPx: 460 },
  visualType: draft.visualType === 'dashboard' ? 'bar' : draft.visualType,
  notes: describeInsight(draft, dataset),
  legendChoice: legends[homeId],
  rows: dataset?.rows ?? [],
  rowsTruncated: dataset?.truncated,
  classifiedFields,
  scorecardSources,
  storageKey: draft.id,
})

type LoadedTiles = Pick<WorkingInsight, 'tileDatasets' | 'crossFilters' | 'scorecardSources' | 'legends'>

/**
 * A report places its tiles one after the other. To match the dashboard, they come in reading order, and a
 * tile gets two rows where another begins beside it further down.
 */
export const listShownTiles = (
  tiles: DashboardTile[],
  { tileDatasets, crossFilters, scorecardSources, legends }: LoadedTiles,
): ShownVisual[] => {
  const rects = [...resolveDashboardGrid(tiles).values()].sort(inReadingOrder)
  return rects.flatMap((rect) => {
    const tile = tiles.find(({ id }) => id === rect.id)
    if (!tile) return []
    const { id, title, crossFilterSource, crossFilterTarget } = tile
    const entry = tileDatasets[id]
    const isTall = rects.some(({ row }) => row > rect.row && row < bottomOf(rect))
    const isSelected = crossFilters.some(({ sourceTileId }) => sourceTileId === id)
    return {
      ...tile,
      frame: {
        id,
        title,
        colSpan: rect.colSpan,
        rowSpan: isTall ? 2 : 1,
        heightPx: rowUnitsToHeightPx(rect.rowUnits),
        // The other tiles are filtered by this selection already: a different one would find no rows.
        crossFilterSource: crossFilterSource && !isSelected,
        crossFilterTarget,
      },
      notes: describeTile(tile, entry, crossFilters),
      legendChoice: legends[id],
      storageKey: tile.sourceInsightId ?? id,
      rows: entry?.dataset?.rows ?? [],
      isUnread: !entry?.dataset && tile.visualType !== 'scorecard',
      rowsTruncated: entry?.dataset?.truncated,
      filters: getTileEffectiveFilters(tile, entry, crossFilters),
      crossFilters: findKnownCrossFilters(tile, crossFilters),
      classifiedFields: entry?.classifiedFields,
      scorecardSources,
    }
  })
}
