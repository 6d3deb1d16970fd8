/*
 * Lays the metrics out as a table of rows under a sticky heading, grouped by perspective where
 * these are shown. `MATRIX_LAYOUT` hands over `Frame` for the heading, `Section` for a group and
 * `Row` for a metric. There is no table element: heading and rows line up because both use `LINE`
 * and `COLUMNS` and decide by the same conditions which columns exist. A change to a column
 * therefore has to be made in `Frame` and in `Row` alike. `isNarrowMatrix` merges actual and
 * target into one column and drops the variance and the trend.
 */
import { ListFilter } from 'lucide-react'
import { enter } from '@/frontend/insights/motion/entrance'
import {
  ErrorLine,
  ExplainButton,
  formatActual,
  Gaps,
  Owner,
  PriorChange,
} from '@/frontend/insights/visuals/scorecard/parts/metricFacts'
import { ScorecardBulletGauge } from '@/frontend/insights/visuals/scorecard/parts/ScorecardBulletGauge'
import { ScorecardSparkline } from '@/frontend/insights/visuals/scorecard/parts/ScorecardSparkline'
import { MetricPill, StatusPill } from '@/frontend/insights/visuals/scorecard/parts/StatusPill'
import { getEdgeColor, getStatusTokens } from '@/frontend/insights/visuals/scorecard/parts/statusTokens'
import type { MetricViewProps, ScorecardView } from '@/frontend/insights/visuals/scorecard/scorecardView'
import { Button } from '@/frontend/ui/Button'
import { Caption } from '@/frontend/ui/Caption'
import { cx } from '@/frontend/ui/cx'
import { Truncate } from '@/frontend/ui/Truncate'
import { countOf } from '@/shared/counts'
import { formatTargetDisplay, isInBand } from '@/shared/insights/engine/scorecard/scorecardNumbers'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { formatPercentage } from '@/shared/insights/numbers/formatExportNumber'
import { MISSING_NUMBER } from '@/shared/insights/numbers/numberFormats'
import {
  type FrameProps,
  MetricName,
  MetricSurface,
  type MetricsLayout,
  type PerspectiveProps,
  PerspectiveToggle,
  type SectionProps,
} from './layoutParts'
import { MetricDetails } from './MetricDetails'

/** The heading and every row size their cells alike, so that the columns line up. */
const LINE = 'flex items-center gap-2.5 border-l-2 pr-4 pl-3.5'
/**
 * The metric and the gauge share the room left by the fixed columns at 1.85 to 1.1: of 295px they
 * get 185px and 110px, minimum widths aside. `figures` replaces `actual` and `target` in a narrow
 * matrix and takes 6.5rem instead of their 12.75rem. Classes that hide or shrink a column by
 * container width belong here, so that they reach the heading and the cells together.
 */
const COLUMNS = {
  metric: 'min-w-0 flex-[1.85]',
  actual: 'w-21 shrink-0 justify-end text-right',
  target: 'w-30 shrink-0 justify-end text-right',
  figures: 'w-26 shrink-0 justify-end text-right',
  gauge: 'ml-2 min-w-19 flex-[1.1] @max-md:hidden',
  versus: 'w-22 shrink-0 justify-end text-right',
  trend: 'w-16.5 shrink-0 justify-center px-1.25',
  status: 'flex w-23 shrink-0 justify-end @max-[760px]:w-19',
}

/**
 * Asks about the whole result rather than one metric, so the heading and each row come to the same
 * answer. One metric with two points is enough to give the column to all rows, including those
 * without a trend.
 */
const hasAnySparkline = ({ config, result, isNarrowMatrix }: ScorecardView): boolean =>
  !isNarrowMatrix &&
  config.showSparklines &&
  result.flatMetrics.some(({ sparkline }) => sparkline.length >= 2)

const Frame = ({ view, children }: FrameProps) => {
  const { config, isNarrowMatrix } = view
  // The heading needs its own background and a raised layer, because the rows scroll beneath it.
  // Its transparent left border takes the same 2px as the coloured edge of the rows. Where "&
  // Owner" doesn't fit, it wraps to a second line that is clipped.
  return (
    <>
      <div
        className={cx(LINE, 'sticky top-0 z-1 h-7 border-b border-b-line border-l-transparent bg-surface')}
      >
        <Caption className={cx(COLUMNS.metric, 'h-lh flex-wrap gap-y-0 overflow-clip')}>
          <span>Metric</span> {config.showOwners && <span>& Owner</span>}
        </Caption>
        {isNarrowMatrix ? (
          <Caption className={COLUMNS.figures}>Actual / Tgt</Caption>
        ) : (
          <>
            <Caption className={COLUMNS.actual}>Actual</Caption>
            <Caption className={COLUMNS.target}>Target</Caption>
          </>
        )}
        {config.showBulletGauges && (
          <Caption className={COLUMNS.gauge}>
            {!isNarrowMatrix && <span className="@max-[830px]:hidden">Target</span>} Progress
          </Caption>
        )}
        {!isNarrowMatrix && <Caption className={COLUMNS.versus}>vs Tgt / Prior</Caption>}
        {hasAnySparkline(view) && <Caption className={COLUMNS.trend}>Trend</Caption>}
        <Caption className={COLUMNS.status}>Status</Caption>
      </div>
      {children}
    </>
  )
}

/** Selects the perspective's rows in every tile of the dashboard. */
const FilterButton = ({
  view: { config, crossFiltering },
  perspective: { name, groupValues },
}: PerspectiveProps) => {
  const field = config.singleQueryBindings?.groupField
  // The button appears only in a tile that acts as a source of cross filters, and only if there is
  // a field to filter by and the perspective has its group values.
  if (!crossFiltering?.isSource || !field || !groupValues) return null
  const { sourceTileId, crossFilters, onCrossFilter } = crossFiltering
  // Looks for this tile's own filter; those set by other tiles don't make the button active.
  const own = crossFilters.find((filter) => filter.sourceTileId === sourceTileId)
  // One shared value is enough. With group values A and B and a filter on B alone the button is
  // active, and a click sends an empty list rather than adding A.
  const isActive = groupValues.some((value) => own?.values.includes(value))
  return (
    <Button
      variant={isActive ? 'primary' : 'muted'}
      size="small"
      icon={ListFilter}
      title={`Filter dashboard by ${name}`}
      aria-pressed={isActive}
      onClick={() => onCrossFilter({ sourceTileId, field, values: isActive ? [] : groupValues })}
    >
      Filter
    </Button>
  )
}

const PerspectiveHeader = ({ view, perspective }: PerspectiveProps) => {
  // A null score hides the bar, the figure and the pill together, while a score of 0 shows them
  // with an empty bar. The score is used directly as the bar's width in percent, which its range
  // of 0 to 100 allows.
  const { score0to100: score, scoreText, status, metrics } = perspective
  return (
    <div
      className={cx(
        'flex items-center gap-2 border-line border-b bg-subtle pr-4 pl-3',
        view.tileTier === 'wide' ? 'h-7.5' : 'h-9',
      )}
    >
      <PerspectiveToggle view={view} perspective={perspective} />
      <span className="whitespace-nowrap text-muted text-xs @max-md:hidden">
        ({countOf(metrics.length, 'metric')})
      </span>
      <FilterButton view={view} perspective={perspective} />
      {view.config.showPerspectiveScores && score !== null && (
        <div className="ml-auto flex items-center gap-2.5">
          <span className="h-1.5 w-12 overflow-hidden rounded-full bg-rail @max-[760px]:hidden">
            <span
              style={{ width: `${score}%`, background: getStatusTokens(status).barColor }}
              className="block h-full rounded-full"
            />
          </span>
          <span className="w-13 text-right text-muted text-xs tabular-nums">
            <b className="font-semibold text-sm text-strong">{scoreText}</b>/100
          </span>
          <span className="flex w-19 justify-end">
            <StatusPill status={status} compact />
          </span>
        </div>
      )}
    </div>
  )
}

/**
 * Without a perspective the rows stand alone, with neither a header nor a label for the section.
 */
const Section = ({ view, perspective, children }: SectionProps) => (
  <section aria-label={perspective?.name}>
    {perspective && <PerspectiveHeader view={view} perspective={perspective} />}
    {children}
  </section>
)

const MetricCell = ({ view, metric }: MetricViewProps) => {
  const { config, host, isNarrowMatrix } = view
  // An error takes the whole second line, in place of the gaps, the owner and the note. The weight
  // gets a badge only above 1.
  const { weight, error } = metric
  const owner = config.showOwners && metric.owner
  // Like `owner`, this is either the text or a falsy value, so it serves as condition and as
  // content. When both show, the owner keeps up to two thirds of the line and the note is
  // truncated.
  const note = config.showNotes && !isNarrowMatrix && metric.note
  return (
    <div className={cx(COLUMNS.metric, 'py-1 normal-nums')}>
      <div className="flex items-center gap-1.5">
        <MetricName view={view} metric={metric} />
        {weight > 1 && (
          <span
            title={`Metric weight: ${weight}×`}
            className="rounded-sm bg-track px-1 font-semibold text-2xs text-secondary tabular-nums"
          >
            {weight}×
          </span>
        )}
      </div>
      {error ? (
        <ErrorLine error={error} onRetry={host.onRetrySource} />
      ) : (
        <div className="flex items-center gap-1.5 overflow-hidden text-muted text-xs">
          <Gaps metric={metric} />
          {owner && <Owner name={owner} className={cx(note && 'max-w-2/3 shrink-0')} />}
          {owner && note && '·'}
          {note && <Truncate>{note}</Truncate>}
        </div>
      )}
    </div>
  )
}

/**
 * Gives the text for the variance column, which exists only where the matrix isn't narrow.
 */
const describeVariance = (metric: ScorecardMetricResult): string => {
  const { deltaVsTargetPct, attainmentPct } = metric
  // Has to come first, as a metric within its band is described in words whatever its percentages
  // are.
  if (isInBand(metric)) return 'In Band'
  // Attainment stands in where there is no delta: a null delta with an attainment of 87.4 gives
  // "87%". If both are null, the null delta goes to `formatPercentage`.
  return deltaVsTargetPct === null && attainmentPct !== null
    ? `${attainmentPct.toFixed(0)}%`
    : formatPercentage(deltaVsTargetPct, true)
}

const Row = (props: MetricViewProps) => {
  const { view, metric, entrance, onHoverGauge } = props
  const { config, host, browsing, isNarrowMatrix, isCompactDensity } = view
  const { status, polarity } = metric
  // Either reason makes the gauge and the pill compact, but the row's height follows the density
  // alone.
  const compact = isCompactDensity || isNarrowMatrix
  // Built once, because the narrow and the wide branch place the same element in different
  // columns.
  const actual = <Truncate className="font-semibold">{formatActual(metric)}</Truncate>
  // A narrow row compares this text with `MISSING_NUMBER`: if there is no target but a change from
  // the prior period, the change takes the target's place. "Tgt" is put before a plain target, not
  // before a band.
  const target = formatTargetDisplay(metric, true)
  // The details are a sibling of the surface, so clicks in them don't reach its toggle. With a
  // drill handler, hover or keyboard focus swaps the pill for the explain button; both change only
  // in opacity, which keeps the column's width steady and the button focusable.
  return (
    <article aria-label={metric.name} style={enter(entrance, 'rise', 240)} className="border-line border-b">
      <MetricSurface
        view={view}
        metric={metric}
        style={{ borderColor: getEdgeColor(status) ?? 'transparent' }}
        className={cx(
          LINE,
          'group tabular-nums transition-colors hover:bg-hover',
          isCompactDensity ? 'min-h-10.5' : 'min-h-13.5',
        )}
      >
        <MetricCell {...props} />
        {isNarrowMatrix ? (
          <div className={COLUMNS.figures}>
            {actual}
            {target === MISSING_NUMBER && metric.deltaVsPriorPct !== null ? (
              <PriorChange metric={metric} />
            ) : (
              <Truncate className="text-muted text-xs">
                {polarity !== 'target_band' && metric.target !== null && 'Tgt '}
                {target}
              </Truncate>
            )}
          </div>
        ) : (
          <>
            <div className={COLUMNS.actual}>{actual}</div>
            <Truncate className={cx(COLUMNS.target, 'text-secondary text-sm')}>{target}</Truncate>
          </>
        )}
        {config.showBulletGauges && (
          <div className={COLUMNS.gauge}>
            <ScorecardBulletGauge
              metric={metric}
              compact={compact}
              entrance={entrance}
              onHoverTip={onHoverGauge}
            />
          </div>
        )}
        {!isNarrowMatrix && (
          <div className={cx(COLUMNS.versus, 'font-medium text-sm')}>
            <Truncate>{describeVariance(metric)}</Truncate>
            <PriorChange metric={metric} />
          </div>
        )}
        {hasAnySparkline(view) && (
          <div className={COLUMNS.trend}>
            <ScorecardSparkline metric={metric} width={56} height={22} entrance={entrance} />
          </div>
        )}
        <div className={cx(COLUMNS.status, 'relative items-center')}>
          <span
            className={cx(
              'flex transition-opacity',
              host.onDrillMetric && 'group-hover:opacity-0 group-has-focus-visible:opacity-0',
            )}
          >
            <MetricPill metric={metric} compact={compact} />
          </span>
          {host.onDrillMetric && (
            <span className="absolute right-0 flex opacity-0 transition-opacity group-hover:opacity-100 group-has-focus-visible:opacity-100">
              <ExplainButton metric={metric} onDrill={host.onDrillMetric} />
            </span>
          )}
        </div>
      </MetricSurface>
      {browsing.expandedMetricId === metric.id && (
        <MetricDetails view={view} metric={metric} className="mx-4 mt-1 mb-3" />
      )}
    </article>
  )
}

/** A row for each metric. */
export const MATRIX_LAYOUT: MetricsLayout = { Frame, Section, Metric: Row }
