import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import { withoutAbsent } from '@/shared/storedValues'

type CheckIn = Pick<ScorecardMetric, 'owner' | 'note'>

/** The scorecard of an insight, and its copy in a tile, where owners and notes may have been edited. */
interface CheckInVersions {
  tile: ScorecardConfig
  insight: ScorecardConfig
  /** The insight as it was before its last save, where that is known. */
  earlier?: ScorecardConfig
  isInsightNewer: boolean
}

/**
 * The insight's settings with the owners and notes that were written in its tile. A newer insight's own ones
 * win. Where it has none, the tile's are kept, unless they came from the insight and were deleted there.
 */
export const keepCheckIns = ({
  tile,
  insight,
  earlier,
  isInsightNewer,
}: CheckInVersions): ScorecardConfig => {
  const choose = (written: CheckIn = {}, given: CheckIn = {}, before: CheckIn = {}): CheckIn => {
    const pick = (member: keyof CheckIn) =>
      given[member] ?? (written[member] === before[member] ? undefined : written[member])
    return isInsightNewer ? { owner: pick('owner'), note: pick('note') } : written
  }
  const findMetric = (config: ScorecardConfig | undefined, id: string) =>
    config?.metrics?.find((metric) => metric.id === id)

  const metrics = insight.metrics?.map((metric) => {
    const written = findMetric(tile, metric.id)
    if (!written) return metric
    const { owner, note } = choose(written, metric, findMetric(earlier, metric.id))
    return withoutAbsent({ ...metric, owner, note })
  })
  const rowOverrides = { ...insight.rowOverrides }
  for (const [name, written] of Object.entries(tile.rowOverrides ?? {})) {
    const { owner, note } = choose(written, rowOverrides[name], earlier?.rowOverrides?.[name])
    if (owner || note || rowOverrides[name])
      rowOverrides[name] = withoutAbsent({ ...rowOverrides[name], owner, note })
  }
  return withoutAbsent({
    ...insight,
    metrics,
    rowOverrides: Object.keys(rowOverrides).length > 0 ? rowOverrides : insight.rowOverrides,
  })
}
