/*
 * Small pieces that each state one fact about a metric, such as its actual value, its owner, its
 * change against the prior period or gaps in its data, plus an error line and a button to drill
 * down. They hold no state: retrying and drilling go to the caller's callbacks. Change and gaps
 * draw nothing when there is nothing to tell, so a caller can place them without a check of its
 * own.
 */
import { ArrowUpRight, TriangleAlert } from 'lucide-react'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { Truncate } from '@/frontend/ui/Truncate'
import { formatScorecardNumber } from '@/shared/insights/engine/scorecard/scorecardNumbers'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { describeGaps, getDrillActionLabel } from '@/shared/insights/engine/scorecard/statusTexts'
import { formatPercentage } from '@/shared/insights/numbers/formatExportNumber'

interface MetricProps {
  metric: ScorecardMetricResult
}

/**
 * Compact unless told otherwise; the hover card of a gauge passes `false`.
 */
export const formatActual = ({ actual, format, unitSuffix }: ScorecardMetricResult, compact = true): string =>
  formatScorecardNumber(actual, format, unitSuffix, compact)

/**
 * Takes the first letters of the first and last words, or the first two letters of a single word:
 * 'sales ops team' gives ST, 'finance' gives FI. Spreading a word splits it by code point, so a
 * character made of two UTF-16 units isn't cut in half.
 */
const getOwnerInitials = (owner: string): string => {
  const [first = [], ...others] = owner
    .trim()
    .split(/\s+/)
    .map((word) => [...word])
  // `join` turns undefined into nothing, so a name of one letter gives that letter and a blank
  // name gives an empty string.
  return [first[0], others.at(-1)?.[0] ?? first[1]].join('').toUpperCase()
}

export const Owner = ({ name, className }: { name: string; className?: string }) => (
  <span className={cx('flex min-w-0 items-center gap-1.5 text-secondary', className)}>
    <span
      aria-hidden="true"
      className="grid size-4.5 shrink-0 place-items-center rounded-full bg-pick font-semibold text-[8.5px] text-accent"
    >
      {getOwnerInitials(name)}
    </span>
    <Truncate>{name}</Truncate>
  </span>
)

/**
 * Needs both the difference and its percentage. The arrow follows the sign of the difference and
 * the colour follows `priorTrendFavorable`, so a fall that counts as favourable shows ▼ in mint. A
 * difference of 0 has no arrow.
 */
export const PriorChange = ({
  metric: { deltaVsPrior, deltaVsPriorPct, priorTrendFavorable },
}: MetricProps) =>
  deltaVsPrior !== null &&
  deltaVsPriorPct !== null && (
    <span
      title="Against the prior period"
      className={cx(
        'block whitespace-nowrap font-medium text-xs tabular-nums',
        priorTrendFavorable === null ? 'text-muted' : priorTrendFavorable ? 'text-mint-fg' : 'text-rose-fg',
      )}
    >
      {deltaVsPrior !== 0 && (
        <span className="mr-0.5 align-[1px] text-[8px]">{deltaVsPrior > 0 ? '▲' : '▼'} </span>
      )}
      {formatPercentage(deltaVsPriorPct, true)}
    </span>
  )

/**
 * The title repeats the whole text, as `Truncate` may cut what is visible.
 */
export const Gaps = ({ metric }: MetricProps) => {
  const text = describeGaps(metric)
  return (
    text && (
      <span
        title={`This figure may be incomplete. ${text}`}
        className="flex max-w-full shrink-0 items-center gap-1 font-medium text-amber-fg text-xs"
      >
        <TriangleAlert className="size-3 shrink-0" />
        <Truncate>{text}</Truncate>
      </span>
    )
  )
}

interface ErrorLineProps {
  error: string
  /**
   * Must be passed even when undefined, so a caller can't forget to decide whether a retry is
   * offered.
   */
  onRetry: (() => void) | undefined
  className?: string
}

export const ErrorLine = ({ error, onRetry, className }: ErrorLineProps) => (
  <span className={cx('flex min-w-0 items-center gap-1 text-rose-fg text-xs', className)}>
    <TriangleAlert className="size-3" />
    <Truncate>{error}</Truncate>
    {onRetry && (
      <button
        type="button"
        className="shrink-0 rounded-sm px-0.5 font-semibold underline"
        onClick={() => onRetry()}
      >
        Retry
      </button>
    )}
  </span>
)

interface ExplainButtonProps extends MetricProps {
  onDrill: (metric: ScorecardMetricResult) => void
  className?: string
}

export const ExplainButton = ({ metric, onDrill, className }: ExplainButtonProps) => (
  <Button
    variant="soft"
    size="small"
    icon={ArrowUpRight}
    title={getDrillActionLabel(metric.drillTarget)}
    className={className}
    onClick={() => onDrill(metric)}
  >
    Explain
  </Button>
)
