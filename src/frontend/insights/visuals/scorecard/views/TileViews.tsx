/*
 * Draws a scorecard for tiles with little room, either as a health summary with two metrics or as
 * a scrolling list with a line for each. Both views take one `view` object: `result` holds the
 * computed scores, `config` says which parts show, `host` carries the drill callback and
 * `entrance` drives the opening motion. The list reads `browsing.visibleFlatMetrics`, while the
 * summary sorts `result.flatMetrics` itself. The components here keep no state of their own apart
 * from the list's growing limit, which lives in `useGrowingList`.
 */
import { ArrowUpRight, Maximize2, TriangleAlert } from 'lucide-react'
import { type Entrance, enter } from '@/frontend/insights/motion/entrance'
import { HealthScoreRing } from '@/frontend/insights/visuals/scorecard/parts/HealthScoreRing'
import { formatActual } from '@/frontend/insights/visuals/scorecard/parts/metricFacts'
import { ScorecardBulletGauge } from '@/frontend/insights/visuals/scorecard/parts/ScorecardBulletGauge'
import { StatusGlyph, StatusPill } from '@/frontend/insights/visuals/scorecard/parts/StatusPill'
import {
  chipStyle,
  getEdgeColor,
  getStatusTokens,
} from '@/frontend/insights/visuals/scorecard/parts/statusTokens'
import {
  type MetricProps,
  staggered,
  type ViewProps,
} from '@/frontend/insights/visuals/scorecard/scorecardView'
import { Button } from '@/frontend/ui/Button'
import { Caption } from '@/frontend/ui/Caption'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Truncate } from '@/frontend/ui/Truncate'
import { countOf } from '@/shared/counts'
import { describeUnfollowed } from '@/shared/insights/engine/rows/followCrossFilters'
import { sortMetricResults } from '@/shared/insights/engine/scorecard/buildScorecardResult'
import { formatTargetDisplay, nameMetricStatus } from '@/shared/insights/engine/scorecard/scorecardNumbers'
import { describeGaps, getDrillActionLabel } from '@/shared/insights/engine/scorecard/statusTexts'
import { StatusButtons } from './StatusButtons'
import { useGrowingList } from './useGrowingList'

/**
 * Renders nothing when `gaps` is undefined or empty, so callers can pass a description without
 * checking it first. The icon has no text, so the same words serve as tooltip and as accessible
 * label.
 */
const GapMark = ({ gaps }: { gaps: string | undefined }) =>
  gaps && (
    <span role="img" title={gaps} aria-label={gaps}>
      <TriangleAlert className="size-3 text-amber-fg" />
    </span>
  )

/**
 * The name may break inside a long word and is cut after two lines, which is why the full name is
 * also in the title. `min-w-0` lets it shrink inside a flex row instead of pushing the figures
 * out.
 */
const Name = ({ metric, className }: Pick<MetricProps, 'metric'> & { className?: string }) => (
  <span className={cx('flex min-w-0 items-center gap-1 text-left font-medium text-sm', className)}>
    <span title={metric.name} className="wrap-anywhere line-clamp-2 min-w-0 leading-tight">
      {metric.name}
    </span>
    <GapMark gaps={describeGaps(metric)} />
  </span>
)

const AttentionItem = ({ view: { result, host }, metric }: MetricProps) => {
  const { fg } = getStatusTokens(metric.status)
  // Compares colours, not statuses, so two statuses drawn in one colour count as the same. The
  // figure is tinted only where its colour differs from that of the overall health; otherwise it
  // keeps the strong text colour.
  const standsOut = fg !== getStatusTokens(result.healthStatus).fg
  // Kept as a string because its length also reserves the room for it: "1,250" has 5 characters
  // and gets a minimum width of 6ch. The name then has to give way before the figure does.
  const actual = formatActual(metric)
  // Without a drill handler the button stays, but it has no tooltip and a click does nothing.
  return (
    <button
      type="button"
      title={host.onDrillMetric && getDrillActionLabel(metric.drillTarget)}
      className="-mx-1.5 flex min-h-6.5 min-w-0 items-center gap-2 rounded-md px-1.5 py-0.5 text-sm transition-colors hover:bg-hover"
      onClick={() => host.onDrillMetric?.(metric)}
    >
      <span style={{ color: fg }} className="flex">
        <StatusGlyph status={metric.status} />
      </span>
      <Name metric={metric} />
      {/* If the name needs the room, the target wraps to a hidden line. A unit may be wider than a digit. */}
      <span
        style={{ minWidth: `${actual.length + 1}ch` }}
        className="flex h-lh flex-1 flex-wrap justify-end gap-x-1 overflow-hidden whitespace-nowrap text-muted tabular-nums"
      >
        <b style={standsOut ? { color: fg } : undefined} className="font-semibold text-strong">
          {actual}
        </b>
        {metric.target !== null && <span>/ {formatTargetDisplay(metric, true)}</span>}
      </span>
    </button>
  )
}

/** For a narrow tile: the health, and the two metrics that need attention most. */
export const SmallView = ({ view }: ViewProps) => {
  const { result, entrance, isTiny, onRequestExpand } = view
  const { statusCounts: counts, totalMetrics, periodLabel } = result
  const healthy = counts.exceeded + counts.onTrack
  // Exceeded metrics count as on track and failed ones as off, so the bar has at most three parts.
  // The on-track share stays even at zero, hence more than one share means that something is at
  // risk or off, and the heading below relies on that. With 2 exceeded, 3 on track and 1 at risk
  // of 6, the shares are 5 and 1, drawn 83.3% and 16.7% wide under "Attention Needed".
  const shares = (
    [
      { status: 'on_track', count: healthy, label: 'On Track' },
      { status: 'at_risk', count: counts.atRisk, label: 'Risk' },
      { status: 'off_track', count: counts.offTrack + counts.error, label: 'Off' },
    ] as const
  ).filter(({ status, count }) => count > 0 || status === 'on_track')
  // The bar is keyed by the entrance's epoch, as a new key makes React mount a new element and so
  // lets the motion start afresh. In a tiny tile three shares leave no room for their labels,
  // which then remain in the tooltips.
  return (
    <div
      className={cx(
        'flex h-full flex-col justify-between gap-2 overflow-y-auto',
        isTiny ? 'p-2.5' : 'px-4 py-3',
      )}
    >
      <div className={cx('flex items-center', isTiny ? 'gap-2' : 'gap-4')}>
        <HealthScoreRing result={result} size={isTiny ? 52 : 84} entrance={entrance} />
        <div className="grid min-w-0 flex-1 justify-items-start gap-1 text-sm">
          <StatusPill status={result.healthStatus} compact />
          {periodLabel && (
            <span
              title={periodLabel}
              className={cx(
                'line-clamp-3 text-balance font-semibold leading-tight',
                isTiny ? 'text-xs' : 'text-base',
              )}
            >
              {periodLabel}
            </span>
          )}
          <span className="flex items-center gap-1 text-muted">
            {countOf(totalMetrics, 'KPI')}
            {!isTiny && ` · ${healthy} healthy`}
            {/* The score covers more metrics than are listed. */}
            <GapMark
              gaps={describeUnfollowed(result.flatMetrics.flatMap(({ unfollowed = [] }) => unfollowed))}
            />
          </span>
        </div>
      </div>
      <div>
        <div className="h-2 overflow-hidden rounded-full bg-rail">
          <div
            key={entrance?.epoch}
            style={enter(entrance, 'grow', 540, 90)}
            className="flex h-full origin-left"
          >
            {shares.map(({ status, count }) => (
              <span
                key={status}
                style={{ width: `${(count / totalMetrics) * 100}%`, background: getStatusTokens(status).fg }}
              />
            ))}
          </div>
        </div>
        <div className="mt-1.5 flex justify-between font-semibold text-xs">
          {shares.map(({ status, count, label }) => (
            <span
              key={status}
              title={`${count} ${label}`}
              style={{ color: getStatusTokens(status).fg }}
              className="flex items-center gap-1"
            >
              <StatusGlyph status={status} /> {count} {!(isTiny && shares.length > 2) && label}
            </span>
          ))}
        </div>
      </div>
      <div className="flex flex-col border-line border-t pt-2">
        <Caption as="h3">{shares.length > 1 ? 'Attention Needed' : 'Top Metrics'}</Caption>
        {sortMetricResults(result.flatMetrics, 'status_severity')
          .slice(0, 2)
          .map((metric) => (
            <AttentionItem key={metric.id} view={view} metric={metric} />
          ))}
      </div>
      {onRequestExpand && (
        <Button variant="soft" size="small" icon={ArrowUpRight} onClick={onRequestExpand}>
          Open Scorecard
        </Button>
      )}
    </div>
  )
}

/**
 * Takes its `entrance` as a separate prop because `MediumView` has already staggered it by
 * position; the one in `view` would start the lines together.
 */
const MetricLine = ({
  view: { config, host },
  metric,
  entrance,
}: MetricProps & { entrance: Entrance | undefined }) => {
  const { status } = metric
  // Taken out as a constant so that the check before the drill button still holds for TypeScript
  // inside the click handler.
  const { onDrillMetric } = host
  // Lines share the spare height of the tile, within their minimum and maximum. A status without
  // an edge colour gets a transparent border, which keeps its text aligned with the other lines,
  // and the target's cell stays even when there is no target. The drill button is hidden by
  // opacity alone, so the keyboard can still reach it.
  return (
    <li
      style={{ borderLeftColor: getEdgeColor(status) ?? 'transparent', ...enter(entrance, 'rise', 240) }}
      className="group flex max-h-12 min-h-8 flex-1 items-center gap-2.5 border-line border-b border-l-2 pr-2 pl-3.5 transition-colors last:border-b-0 hover:bg-hover"
    >
      <Name metric={metric} className="flex-1" />
      <b className="min-w-16.5 whitespace-nowrap text-right font-semibold text-sm tabular-nums">
        {formatActual(metric)}
      </b>
      <span className="hidden w-28 truncate text-muted text-sm tabular-nums @2xl:block @4xl:w-44">
        {metric.target !== null && `/ ${formatTargetDisplay(metric, true)}`}
      </span>
      {config.showBulletGauges && (
        <div className="w-23 shrink-0 @lg:w-32 @2xl:w-1/4">
          <ScorecardBulletGauge metric={metric} compact entrance={entrance} />
        </div>
      )}
      <span
        role="img"
        title={nameMetricStatus(metric)}
        aria-label={nameMetricStatus(metric)}
        style={chipStyle(status)}
        className="-ml-1 grid size-5 shrink-0 place-items-center rounded-full border font-semibold"
      >
        <StatusGlyph status={status} />
      </span>
      {onDrillMetric && (
        <IconButton
          icon={ArrowUpRight}
          size="small"
          label={getDrillActionLabel(metric.drillTarget)}
          className="-ml-1.5 opacity-0 focus-visible:opacity-100 group-hover:opacity-100"
          onClick={() => onDrillMetric(metric)}
        />
      )}
    </li>
  )
}

/** For a tile of middling width, or a low one: a line for each metric. */
export const MediumView = ({ view }: ViewProps) => {
  const { result, config, browsing, entrance, onRequestExpand } = view
  // Draws 60 lines at first and 60 more whenever `end` comes into view. For 130 metrics the limit
  // goes 60, 120, 180, and at 180 `end` is false and nothing is watched any longer.
  const { limit, end } = useGrowingList(browsing.visibleFlatMetrics.length)
  // `end` has to follow the list inside the scrolling box, since it overlaps the last lines and so
  // comes into view before the bottom is reached. The Expand button is part of the header and
  // disappears with it.
  return (
    <>
      {config.showHealthHeader && (
        <header className="flex shrink-0 items-center gap-3 border-line border-b py-2 pr-3 pl-4">
          <HealthScoreRing result={result} size={52} entrance={entrance} />
          <div className="grid min-w-0 flex-1 gap-1">
            <div className="flex gap-1">
              <StatusButtons view={view} />
            </div>
            <Truncate className="text-muted text-xs">
              {result.periodLabel && `${result.periodLabel} · `}
              {countOf(result.totalMetrics, 'metric')}
            </Truncate>
          </div>
          {onRequestExpand && (
            <Button variant="muted" size="small" icon={Maximize2} onClick={onRequestExpand}>
              Expand
            </Button>
          )}
        </header>
      )}
      <div className="min-h-0 flex-1 overflow-y-auto">
        <ul className="flex min-h-full flex-col">
          {browsing.visibleFlatMetrics.slice(0, limit).map((metric, position) => (
            <MetricLine
              key={metric.id}
              view={view}
              metric={metric}
              entrance={staggered(entrance, position, 315)}
            />
          ))}
        </ul>
        {end}
      </div>
    </>
  )
}
