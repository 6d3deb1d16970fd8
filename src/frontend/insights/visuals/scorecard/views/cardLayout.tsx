/*
 * Lays the metrics out as cards in a responsive grid, grouped by perspective where these are
 * shown. `CARD_LAYOUT` hands over the three parts: `Frame` wraps the sections, `Section` wraps the
 * cards of one group, and `Card` draws a single metric. Which card is expanded and which
 * perspectives are collapsed is held in `view.browsing`, so the parts themselves are stateless.
 * `MetricSurface` and `MetricName` both toggle the details through it.
 */
import { MessageSquare } from 'lucide-react'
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
import { MetricPill } from '@/frontend/insights/visuals/scorecard/parts/StatusPill'
import { chipStyle, getEdgeColor } from '@/frontend/insights/visuals/scorecard/parts/statusTokens'
import type { MetricViewProps } from '@/frontend/insights/visuals/scorecard/scorecardView'
import { Caption } from '@/frontend/ui/Caption'
import { cx } from '@/frontend/ui/cx'
import { Truncate } from '@/frontend/ui/Truncate'
import { formatTargetDisplay, isInBand } from '@/shared/insights/engine/scorecard/scorecardNumbers'
import { formatPolarityLabel } from '@/shared/insights/engine/scorecard/statusTexts'
import { formatPercentage } from '@/shared/insights/numbers/formatExportNumber'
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

/**
 * Fills at least the height of its container, so that the tinted background doesn't end below a
 * few cards.
 */
const Frame = ({ children }: FrameProps) => (
  <div className="flex min-h-full flex-col gap-5 bg-subtle/70 p-4 pt-3">{children}</div>
)

const PerspectiveHeader = ({ view, perspective }: PerspectiveProps) => {
  // `score` can be null, and the chip is left out then. The test is against null because a score
  // of 0 must still show.
  const { score0to100: score, scoreText, status, metrics } = perspective
  return (
    <div className="flex items-center gap-2 text-xs">
      <PerspectiveToggle view={view} perspective={perspective} />
      <span className="text-muted">({metrics.length})</span>
      {view.config.showPerspectiveScores && score !== null && (
        <span style={chipStyle(status)} className="rounded-full border px-1.5 font-semibold tabular-nums">
          {scoreText}/100
        </span>
      )}
      <span className="h-px flex-1 bg-line" />
    </div>
  )
}

/**
 * Columns are at least 268px wide, or the full width where there is less room. At 900px with gaps
 * of 12px, three columns of 292px fit. An empty grid is hidden so that it leaves no gap under the
 * header. Once a card in it is expanded, the cards stop stretching, or its neighbours would grow
 * as tall as it is.
 */
const Section = ({ view, perspective, children }: SectionProps) => (
  <section aria-label={perspective?.name} className="flex flex-col gap-2">
    {perspective && <PerspectiveHeader view={view} perspective={perspective} />}
    <div className="grid grid-cols-[repeat(auto-fill,minmax(min(268px,100%),1fr))] gap-3 empty:hidden has-aria-expanded:items-start">
      {children}
    </div>
  </section>
)

const Footer = ({ view: { config, host }, metric }: MetricViewProps) => {
  const { owner, note, polarity } = metric
  // `mt-auto` pushes the footer down, so that footers line up across cards stretched to one
  // height. The polarity label fills in only for a metric that has neither an owner nor a note.
  return (
    <div className="mt-auto flex min-h-8 items-center gap-2 border-line border-t pt-2 text-muted text-xs">
      {config.showOwners && owner && <Owner name={owner} />}
      {config.showNotes && note && (
        <span role="img" title={note} aria-label={note}>
          <MessageSquare />
        </span>
      )}
      {!owner && !note && formatPolarityLabel(polarity)}
      {host.onDrillMetric && (
        <ExplainButton metric={metric} onDrill={host.onDrillMetric} className="ml-auto" />
      )}
    </div>
  )
}

const Card = (props: MetricViewProps) => {
  // `props` is also kept whole, as `Footer` takes the same ones.
  const { view, metric, entrance, onHoverGauge } = props
  const { config, host, browsing, isCompactDensity } = view
  // Without an edge colour no left border is set here, and the card keeps its ordinary one on that
  // side.
  const edge = getEdgeColor(metric.status)
  // A click on the surface focuses the first element in it with `aria-expanded`, so the metric's
  // name has to come before any other control that expands. The sparkline needs two points, since
  // one makes no line. The details are drawn inside the surface and thus within the card's border.
  return (
    <MetricSurface
      view={view}
      metric={metric}
      role="article"
      aria-label={metric.name}
      style={{ ...(edge && { borderLeft: `2.5px solid ${edge}` }), ...enter(entrance, 'rise', 240) }}
      className="flex min-w-0 flex-col gap-2 rounded-xl border border-line bg-surface px-3.5 pt-3 pb-2.5 shadow-low transition-[border-color,box-shadow] hover:border-hairline hover:shadow-card"
    >
      <div>
        <div className="flex items-center justify-between gap-2">
          <Caption className="min-w-0">
            <Truncate>{metric.perspectiveName}</Truncate>
          </Caption>
          <MetricPill metric={metric} compact />
        </div>
        <MetricName view={view} metric={metric} />
        <div className="flex items-baseline justify-between gap-2">
          <Truncate
            className={cx(
              'font-bold tabular-nums leading-8 tracking-tight',
              isCompactDensity ? 'text-[20px]' : 'text-[24px]',
            )}
          >
            {formatActual(metric)}
          </Truncate>
          <PriorChange metric={metric} />
        </div>
        <Gaps metric={metric} />
      </div>
      <div className="grid gap-1">
        {config.showBulletGauges && (
          <ScorecardBulletGauge
            metric={metric}
            compact={isCompactDensity}
            entrance={entrance}
            onHoverTip={onHoverGauge}
          />
        )}
        <div className="flex min-w-0 justify-between gap-2 text-muted text-sm tabular-nums">
          <Truncate>
            {metric.polarity === 'target_band' ? 'Band ' : 'Target '}
            <b className="font-semibold text-strong">{formatTargetDisplay(metric, true)}</b>
          </Truncate>
          <span className="whitespace-nowrap font-medium text-secondary">
            {isInBand(metric) ? 'In Band' : formatPercentage(metric.attainmentPct)}
          </span>
        </div>
      </div>
      {config.showSparklines && metric.sparkline.length >= 2 && (
        <ScorecardSparkline metric={metric} width={220} height={30} entrance={entrance} />
      )}
      {metric.error && (
        <ErrorLine
          error={metric.error}
          onRetry={host.onRetrySource}
          className="rounded-md bg-rose px-2 py-1.5"
        />
      )}
      <Footer {...props} />
      {browsing.expandedMetricId === metric.id && (
        <MetricDetails view={view} metric={metric} className="mb-1" />
      )}
    </MetricSurface>
  )
}

/** A card for each metric. */
export const CARD_LAYOUT: MetricsLayout = { Frame, Section, Metric: Card }
