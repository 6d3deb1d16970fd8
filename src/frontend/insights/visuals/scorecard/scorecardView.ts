import { useState } from 'react'
import type { Entrance } from '@/frontend/insights/motion/entrance'
import type { SizeTier } from '@/frontend/insights/visuals/useSizeTier'
import type { VisualProps } from '@/frontend/insights/visuals/visual'
import { findRowOverride } from '@/shared/insights/engine/scorecard/readNamedMetrics'
import type {
  ScorecardMetricResult,
  ScorecardPerspectiveResult,
  ScorecardResult,
} from '@/shared/insights/engine/scorecard/scorecardResult'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import type { ScorecardStatus, ScorecardStatusFilter } from '@/shared/insights/scorecard/scorecardStatus'
import { withoutAbsent } from '@/shared/storedValues'
import type { CheckIn } from './parts/InlineNoteEditor'

/** What the user does to look at a scorecard. None of it is stored, and none makes it be evaluated again. */
export const useBrowsing = ({ perspectives, flatMetrics }: ScorecardResult, config: ScorecardConfig) => {
  const [chosenStatus, setStatusFilter] = useState<ScorecardStatusFilter>()
  const [collapsed, setCollapsed] = useState<ReadonlyMap<string, boolean>>(new Map())
  const [expandedMetricId, setExpandedMetricId] = useState<string | null>(null)

  const statusFilter = chosenStatus ?? config.statusFilter
  const isShown = ({ status }: ScorecardMetricResult) => statusFilter === 'all' || status === statusFilter
  const isCollapsed = (perspective: ScorecardPerspectiveResult) =>
    collapsed.get(perspective.id) ?? perspective.collapsed ?? false
  return {
    statusFilter,
    showAll: () => setStatusFilter('all'),
    toggleStatus: (status: ScorecardStatus) => setStatusFilter(status === statusFilter ? 'all' : status),
    visibleMetrics: flatMetrics.filter(isShown),
    visiblePerspectives: perspectives
      .map((perspective) => ({ ...perspective, metrics: perspective.metrics.filter(isShown) }))
      .filter(({ metrics }) => metrics.length > 0),
    isCollapsed,
    togglePerspective: (perspective: ScorecardPerspectiveResult) =>
      setCollapsed(new Map(collapsed).set(perspective.id, !isCollapsed(perspective))),
    expandedMetricId,
    toggleMetric: (id: string) => setExpandedMetricId(id === expandedMetricId ? null : id),
  }
}

/** All that the views of a scorecard draw from. */
export interface ScorecardView
  extends Pick<
    VisualProps,
    'title' | 'presentationMode' | 'crossFiltering' | 'onRequestExpand' | 'onChange'
  > {
  result: ScorecardResult
  config: ScorecardConfig
  host: NonNullable<VisualProps['scorecard']>
  browsing: ReturnType<typeof useBrowsing>
  tier: SizeTier
  /** The matrix has no room for all its columns. */
  isNarrow: boolean
  isDense: boolean
  entrance: Entrance | undefined
}

export interface ViewProps {
  view: ScorecardView
}

export interface MetricViewProps extends ViewProps {
  metric: ScorecardMetricResult
  /** Its own, which follows that of the metric before it. */
  entrance: Entrance | undefined
  onHoverGauge: (gauge: Element | null) => void
}

export const staggered = (
  entrance: Entrance | undefined,
  position: number,
  longestMs = 420,
): Entrance | undefined =>
  entrance && { ...entrance, delayMs: entrance.delayMs + Math.min(position * 35, longestMs) }

/** The settings that give a metric this owner and note. */
export const withCheckIn = (
  config: ScorecardConfig,
  { id, name }: ScorecardMetricResult,
  { owner, note }: CheckIn,
): Partial<ScorecardConfig> =>
  config.mode === 'multi_metric'
    ? {
        metrics: config.metrics?.map((metric) =>
          metric.id === id ? withoutAbsent({ ...metric, owner, note }) : metric,
        ),
      }
    : {
        rowOverrides: {
          ...config.rowOverrides,
          [name]: withoutAbsent({ ...findRowOverride(config, name), owner, note }),
        },
      }
