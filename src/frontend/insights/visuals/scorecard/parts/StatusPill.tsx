/*
 * Draws a status as a rounded chip with a glyph and a text. The colours come from `chipStyle`, the
 * glyph and the default wording from `STATUSES`. A metric's pill differs from a plain status pill
 * only in its label, which `nameMetricStatus` supplies.
 */
import { cx } from '@/frontend/ui/cx'
import { nameMetricStatus } from '@/shared/insights/engine/scorecard/scorecardNumbers'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { STATUSES } from '@/shared/insights/engine/scorecard/statusTexts'
import type { ScorecardStatus } from '@/shared/insights/scorecard/scorecardStatus'
import { chipStyle } from './statusTokens'

/**
 * Hidden from screen readers, so whoever uses it must also give the status in words, as
 * `StatusPill` does with its label.
 */
export const StatusGlyph = ({ status }: { status: ScorecardStatus }) => (
  <span aria-hidden="true" className="text-[9.5px] leading-none">
    {STATUSES[status].glyph}
  </span>
)

interface StatusPillProps {
  status: ScorecardStatus
  label?: string
  compact?: boolean
}

export const StatusPill = ({ status, label = STATUSES[status].label, compact = false }: StatusPillProps) => (
  <span
    style={chipStyle(status)}
    className={cx(
      'inline-flex shrink-0 items-center gap-1 whitespace-nowrap rounded-full border font-semibold',
      compact ? 'h-5 px-1.5 text-2xs' : 'h-5.5 px-2 text-xs',
    )}
  >
    <StatusGlyph status={status} />
    {label}
  </span>
)

export const MetricPill = ({ metric, compact }: { metric: ScorecardMetricResult; compact?: boolean }) => (
  <StatusPill status={metric.status} label={nameMetricStatus(metric)} compact={compact} />
)
