import type { CalendarConfig } from '@/shared/insights/calendarConfig'
import { decompDimKey } from '@/shared/insights/configs/decompDimKey'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { DecompConfig } from '@/shared/insights/decompConfig'
import { hasNoFields } from '@/shared/insights/engine/shelf/hasNoFields'
import { titleOfShelves } from '@/shared/insights/engine/shelf/titleOfShelves'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { MapConfig } from '@/shared/insights/mapConfig'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import { withoutAbsent } from '@/shared/storedValues'
import { keepCheckIns } from './keepCheckIns'

/** The source's settings with the view that was left in the tile. */
type KeepView<Config> = (own: Config, source: Config | undefined) => Config | undefined

const keepMapView: KeepView<MapConfig> = (own, source) =>
  withoutAbsent({ ...own, colorConfig: source?.colorConfig })

/** The open levels stay, down to the first one that the source no longer offers. */
const keepDecompView: KeepView<DecompConfig> = (own, source) => {
  if (!source) return undefined
  const offered = new Set(
    source.explainByFields.map(({ field, dateBucket }) => decompDimKey(field, dateBucket)),
  )
  const gone = own.expandedDimensions.findIndex(
    ({ field, dateBucket, splitMode }) =>
      splitMode === 'manual' && offered.size > 0 && !offered.has(decompDimKey(field, dateBucket)),
  )
  const depth = gone < 0 ? own.expandedDimensions.length : gone
  const lockedLevels = own.lockedLevels?.filter((level) => level < depth)
  return withoutAbsent({
    ...source,
    expandedDimensions: own.expandedDimensions.slice(0, depth),
    activePath: own.activePath.filter(({ levelIndex }) => levelIndex < depth),
    lockedLevels: lockedLevels?.length ? lockedLevels : undefined,
  })
}

const keepCalendarView: KeepView<CalendarConfig> = (own, source) =>
  source && withoutAbsent({ ...source, selectedYear: own.selectedYear ?? source.selectedYear })

const keepScorecardView: KeepView<ScorecardConfig> = (own, source) => {
  if (!source) return undefined
  const { layoutMode, density, statusFilter } = own
  const perspectives = source.perspectives?.map((perspective) => {
    const shown = own.perspectives?.find(({ id }) => id === perspective.id)
    return shown ? withoutAbsent({ ...perspective, collapsed: shown.collapsed }) : perspective
  })
  return withoutAbsent({ ...source, perspectives, layoutMode, density, statusFilter })
}

/** Keeps the earlier object when nothing has changed, so that nothing is computed from it again. */
const unlessEqual = <Value>(earlier: Value, later: Value): Value =>
  JSON.stringify(earlier) === JSON.stringify(later) ? earlier : later

const syncDashboardTileWithSource = (
  tile: DashboardTile,
  insight: InsightRecord,
  takesAll: boolean,
  earlier: InsightRecord | undefined,
): DashboardTile => {
  const { visualType, scorecardConfig } = insight
  if (visualType === 'dashboard' || hasNoFields(insight)) return tile
  const scorecard =
    tile.scorecardConfig && scorecardConfig
      ? keepCheckIns({
          tile: tile.scorecardConfig,
          insight: scorecardConfig,
          earlier: earlier?.scorecardConfig,
          isInsightNewer: takesAll,
        })
      : scorecardConfig
  const sync = <Config>(own: Config | undefined, source: Config | undefined, keepView: KeepView<Config>) =>
    unlessEqual(own, own && !takesAll ? keepView(own, source) : source)
  const synced = withoutAbsent({
    ...tile,
    // Nobody typed a title that is made of the tile's fields.
    title: tile.title === titleOfShelves(tile) ? insight.name : tile.title,
    visualType,
    source: unlessEqual(tile.source, insight.source),
    encoding: unlessEqual(tile.encoding, insight.encoding),
    filters: unlessEqual(tile.filters, insight.filters),
    mapConfig: sync(tile.mapConfig, insight.mapConfig, keepMapView),
    decompConfig: sync(tile.decompConfig, insight.decompConfig, keepDecompView),
    calendarConfig: sync(tile.calendarConfig, insight.calendarConfig, keepCalendarView),
    scorecardConfig: sync(tile.scorecardConfig, scorecard, keepScorecardView),
  })
  return unlessEqual(tile, synced)
}

/**
 * Tiles follow the insights they were made from, and keep their place and a typed title. The view that was left in a tile
 * gives way only to an insight saved after `since`; without one, to every insight. `earlier` is an insight as it was
 * before it was saved again.
 */
export const syncDashboardTilesFromInsights = (
  tiles: DashboardTile[],
  insights: InsightRecord[],
  since = '',
  earlier?: InsightRecord,
): DashboardTile[] => {
  const synced = tiles.map((tile) => {
    const insight = insights.find(({ id }) => id === tile.sourceInsightId)
    return insight ? syncDashboardTileWithSource(tile, insight, insight.updatedAt > since, earlier) : tile
  })
  return synced.every((tile, index) => tile === tiles[index]) ? tiles : synced
}
