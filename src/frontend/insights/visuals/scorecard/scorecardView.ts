/*
 * Holds what the views of a scorecard share: the browsing state, the `ScorecardView` passed down
 * as one prop, and helpers for entrances and check-ins. `useBrowsing` lays the user's choices over
 * the result and the config, and returns the lists to draw with the handlers that change them.
 * `withCheckIn` only builds a partial config, which the caller must hand to `onChange`. It finds a
 * metric by id in multi-metric mode; otherwise it writes a row override under the metric's name,
 * so rows of the same name share one.
 */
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

/** The user's filter, folding and expansion. None of it is stored, or evaluates the scorecard again. */
export const useBrowsing = ({ perspectives, flatMetrics }: ScorecardResult, config: ScorecardConfig) => {
  // Undefined until the user chooses, so up to then the config's filter applies and changes to it
  // show at once. After that the local choice wins, 'all' included.
  const [localStatusFilter, setLocalStatusFilter] = useState<ScorecardStatusFilter>()
  // Has entries only for perspectives the user has toggled; the others follow their own
  // `collapsed`. An entry may be false, so the lookup needs `??`: with `||`, a perspective
  // collapsed by default could never be opened.
  const [localCollapsed, setLocalCollapsed] = useState<ReadonlyMap<string, boolean>>(new Map())
  // A single id, so expanding one metric closes the one before it.
  const [expandedMetricId, setExpandedMetricId] = useState<string | null>(null)

  const activeStatusFilter = localStatusFilter ?? config.statusFilter
  const isShown = ({ status }: ScorecardMetricResult) =>
    activeStatusFilter === 'all' || status === activeStatusFilter
  const isPerspectiveCollapsed = (perspective: ScorecardPerspectiveResult) =>
    localCollapsed.get(perspective.id) ?? perspective.collapsed ?? false
  return {
    activeStatusFilter,
    // Sets 'all' and not undefined, which would bring back the config's filter.
    showAll: () => setLocalStatusFilter('all'),
    // A press on the active status lifts the filter: with 'at_risk' active, 'at_risk' gives 'all'
    // and 'error' gives 'error'.
    handleToggleStatusFilter: (status: ScorecardStatus) =>
      setLocalStatusFilter(status === activeStatusFilter ? 'all' : status),
    visibleFlatMetrics: flatMetrics.filter(isShown),
    visiblePerspectives: perspectives
      .map((perspective) => ({ ...perspective, metrics: perspective.metrics.filter(isShown) }))
      .filter(({ metrics }) => metrics.length > 0),
    isPerspectiveCollapsed,
    // Stores the opposite of what is shown now, which may come from the perspective itself. The
    // map is copied because React skips the update when it gets the same object.
    handleTogglePerspective: (perspective: ScorecardPerspectiveResult) =>
      setLocalCollapsed(new Map(localCollapsed).set(perspective.id, !isPerspectiveCollapsed(perspective))),
    expandedMetricId,
    toggleMetric: (id: string) => setExpandedMetricId(id === expandedMetricId ? null : id),
  }
}

/** All that the views of a scorecard draw from. */
export interface ScorecardView
  extends Pick<
    VisualProps,
    'title' | 'presentationMode' | 'crossFiltering' | 'onRequestExpand' | 'onChange' | 'editing'
  > {
  result: ScorecardResult
  config: ScorecardConfig
  /**
   * The views use it without a check, so whoever builds the view must first make sure that there
   * is one.
   */
  host: NonNullable<VisualProps['scorecard']>
  browsing: ReturnType<typeof useBrowsing>
  tileTier: SizeTier
  /** The matrix has no room for all its columns. */
  isNarrowMatrix: boolean
  /** A quarter of a small window. */
  isTiny: boolean
  isCompactDensity: boolean
  entrance: Entrance | undefined
}

export interface ViewProps {
  view: ScorecardView
}

export interface MetricProps extends ViewProps {
  metric: ScorecardMetricResult
}

export interface MetricViewProps extends MetricProps {
  /** The metric's own entrance, shortly after that of the metric before it. */
  entrance: Entrance | undefined
  onHoverGauge: (gauge: Element | null) => void
}

/**
 * Adds 35 ms for each position up to `longestMs`: position 3 waits 105 ms longer, and from
 * position 12 on it is 420 ms, so the end of a long list doesn't stay away for seconds. Without an
 * entrance it gives undefined.
 */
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
