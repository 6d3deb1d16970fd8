/*
 * Draws the scorecard at its fullest: a header with the health ring, status buttons and layout
 * switch, and below it the metrics as a matrix or cards. The filtered lists of `useBrowsing` pass
 * through `takeSections`, which cuts them to the limit of `useGrowingList`, into the components of
 * the chosen layout. Metrics report a hovered gauge back to `Metrics`, which draws one tip for all
 * of them. A new layout is requested through `onChange` and takes effect when it comes back in
 * `config.layoutMode`.
 */
import { LayoutGrid, List, ListFilter, Maximize2, Plus, Sparkles, X } from 'lucide-react'
import { useState } from 'react'
import { enter } from '@/frontend/insights/motion/entrance'
import { HealthScoreRing } from '@/frontend/insights/visuals/scorecard/parts/HealthScoreRing'
import { formatActual } from '@/frontend/insights/visuals/scorecard/parts/metricFacts'
import { MetricPill } from '@/frontend/insights/visuals/scorecard/parts/StatusPill'
import { staggered, type ViewProps } from '@/frontend/insights/visuals/scorecard/scorecardView'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { HoverCard, HoverFact } from '@/frontend/ui/overlay/HoverCard'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { Spinner } from '@/frontend/ui/Spinner'
import { Truncate } from '@/frontend/ui/Truncate'
import { formatTargetDisplay } from '@/shared/insights/engine/scorecard/scorecardNumbers'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { formatPolarityLabel } from '@/shared/insights/engine/scorecard/statusTexts'
import { formatPercentage } from '@/shared/insights/numbers/formatExportNumber'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import { CARD_LAYOUT } from './cardLayout'
import { MATRIX_LAYOUT } from './matrixLayout'
import { StatusButtons } from './StatusButtons'
import { useGrowingList } from './useGrowingList'

/**
 * Each layout supplies a `Frame`, `Section` and `Metric` that take the same props, so `Metrics`
 * needn't know which one it draws. The keys must match the values in `LAYOUT_OPTIONS`, as
 * `layoutMode` selects from both.
 */
const LAYOUTS = { matrix: MATRIX_LAYOUT, bento: CARD_LAYOUT }
/**
 * `as const` keeps the values as literal types, so the switch deals in layout modes and not in
 * arbitrary strings.
 */
const LAYOUT_OPTIONS = [
  { value: 'matrix', label: 'Matrix', icon: List },
  { value: 'bento', label: 'Cards', icon: LayoutGrid },
] as const

/**
 * The groups with `empty:hidden` vanish when none of their parts apply, which saves the gap they
 * would leave. A switch of layout is sent to `onChange` in any case, but asks for `markDirty` only
 * when `editing` is defined.
 */
const Header = ({ view }: ViewProps) => {
  const { result, config, host, browsing, tileTier, presentationMode, onRequestExpand, onChange, editing } =
    view
  // Any tier but 'full' counts as a tile, which gets a smaller ring, no title and, if it can be
  // expanded, a button for that.
  const isTile = tileTier !== 'full'
  // Only a condition common to both buttons; each also needs its own callback from the host.
  const showHeaderBuilderButtons = !isTile && !presentationMode && config.mode !== 'multi_metric'
  return (
    <header
      className={cx(
        'flex shrink-0 flex-wrap items-center gap-x-3.5 gap-y-2 border-line border-b px-4',
        isTile ? 'py-2' : 'py-3',
      )}
    >
      <HealthScoreRing result={result} size={isTile ? 48 : 68} entrance={view.entrance} />
      <div className={cx('grid min-w-0 flex-1 basis-40', isTile ? 'gap-1' : 'gap-1.5')}>
        <div className="flex min-w-0 flex-wrap items-center gap-x-2 gap-y-0.5 empty:hidden">
          {!isTile && (
            <h2 className="min-w-0 font-semibold text-[15px]">
              <Truncate>{view.title}</Truncate>
            </h2>
          )}
          {result.periodLabel && (
            <Truncate className="rounded-sm bg-track px-1.5 py-px font-medium text-secondary text-xs">
              {result.periodLabel}
            </Truncate>
          )}
          {host.isLoading && (
            <span role="status" className="flex items-center gap-1 text-accent text-xs">
              <Spinner className="size-3" />
              Refreshing sources…
            </span>
          )}
        </div>
        <div className="flex min-h-6 flex-wrap items-center gap-1">
          <StatusButtons view={view} />
          {browsing.activeStatusFilter !== 'all' && (
            <Button variant="muted" size="small" pill icon={X} onClick={browsing.showAll}>
              Clear
            </Button>
          )}
        </div>
      </div>
      <div className="flex items-center gap-1.5 empty:hidden">
        {!presentationMode && (
          <SegmentedControl
            aria-label="Scorecard layout"
            size="small"
            iconsOnly={view.isNarrowMatrix}
            options={LAYOUT_OPTIONS}
            value={config.layoutMode}
            onChange={(layoutMode) =>
              onChange({ scorecardConfig: { layoutMode } }, { markDirty: editing !== undefined })
            }
          />
        )}
        {showHeaderBuilderButtons && host.onAddMetric && (
          <Button
            variant="primary"
            size="small"
            icon={Plus}
            iconWhen="medium"
            title="Add Metric"
            onClick={() => host.onAddMetric?.()}
          >
            Add Metric
          </Button>
        )}
        {showHeaderBuilderButtons && host.onOpenQueryBuilder && (
          <Button
            size="small"
            icon={Sparkles}
            iconWhen="medium"
            title="SQL Helper"
            onClick={() => host.onOpenQueryBuilder?.()}
          >
            SQL Helper
          </Button>
        )}
        {isTile && onRequestExpand && (
          <Button variant="muted" size="small" icon={Maximize2} onClick={onRequestExpand}>
            Expand
          </Button>
        )}
      </div>
    </header>
  )
}

/**
 * Doubles as the state of `Metrics` while a gauge is hovered. The element is kept because the card
 * is anchored to it.
 */
interface GaugeTipProps {
  metric: ScorecardMetricResult
  gauge: Element
}

/**
 * Asks for the actual value without compacting, unlike the default of `formatActual`. An
 * attainment of 0 still gets its line, as only null leaves it out.
 */
const GaugeTip = ({ metric, gauge }: GaugeTipProps) => (
  <HoverCard anchor={gauge} className="w-59.5">
    <div className="flex items-center justify-between gap-2">
      <Truncate className="font-semibold">{metric.name}</Truncate>
      <MetricPill metric={metric} compact />
    </div>
    <div className="grid gap-0.5">
      <HoverFact label="Actual">{formatActual(metric, false)}</HoverFact>
      <HoverFact label="Target">{formatTargetDisplay(metric)}</HoverFact>
      {metric.attainmentPct !== null && (
        <HoverFact label="Attainment">{formatPercentage(metric.attainmentPct)}</HoverFact>
      )}
      <HoverFact label="Polarity">{formatPolarityLabel(metric.polarity)}</HoverFact>
    </div>
  </HoverCard>
)

/** The groups to draw, with at most `limit` metrics in all. A heading counts as one. */
const takeSections = ({ config, browsing }: ViewProps['view'], limit: number) => {
  // Without perspectives there is one section, which has no perspective and takes its metrics from
  // the flat list.
  if (!config.showPerspectives) {
    return [{ perspective: undefined, metrics: browsing.visibleFlatMetrics.slice(0, limit), start: 0 }]
  }
  // Runs on across the perspectives. With a limit of 10 and perspectives of 6 metrics, 4 collapsed
  // ones and 8 more, the sections start at 0, 6 and 7, and the last gets only 3 metrics.
  let taken = 0
  return browsing.visiblePerspectives.flatMap((perspective) => {
    // `flatMap` drops the empty array, so a perspective beyond the limit has no heading either
    // until the limit grows.
    if (taken >= limit) return []
    // The place of the section's first metric in the whole, so that `Metrics` can stagger
    // entrances across sections instead of beginning again in each.
    const start = taken
    // A collapsed perspective stays in the list without metrics, so that its heading can be drawn
    // and opened again.
    const metrics = browsing.isPerspectiveCollapsed(perspective)
      ? []
      : perspective.metrics.slice(0, limit - taken)
    // An empty section adds 1, or else any number of collapsed perspectives would get past the
    // limit. One with 6 metrics adds 6, not 7.
    taken += Math.max(1, metrics.length)
    return [{ perspective, metrics, start }]
  })
}

const Metrics = ({ view }: ViewProps) => {
  const { Frame, Section, Metric } = LAYOUTS[view.config.layoutMode]
  // Counts all metrics that pass the filter, whether or not their perspective is collapsed.
  const { limit, end } = useGrowingList(view.browsing.visibleFlatMetrics.length)
  // Null when no gauge is hovered. A hovered gauge can leave the page without reporting it, for
  // instance when its metric is filtered out, so the tip is drawn only while the element is still
  // connected.
  const [hoveredTip, setHoveredTip] = useState<GaugeTipProps | null>(null)
  return (
    <Frame view={view}>
      {takeSections(view, limit).map(({ perspective, metrics, start }) => (
        <Section key={perspective?.id ?? ''} view={view} perspective={perspective}>
          {metrics.map((metric, index) => (
            <Metric
              key={metric.id}
              view={view}
              metric={metric}
              entrance={staggered(view.entrance, start + index)}
              onHoverGauge={(gauge) => setHoveredTip(gauge && { metric, gauge })}
            />
          ))}
        </Section>
      ))}
      {end}
      {hoveredTip?.gauge.isConnected && <GaugeTip {...hoveredTip} />}
    </Frame>
  )
}

/** For the studio and wide tiles: the health above a matrix or cards. */
export const FullView = ({ view }: ViewProps) => {
  // The scroll area has the layout as its key, so a switch builds it anew, which starts the fade
  // and scrolls back to the top. The fade drops the entrance's delay, as a switch should show at
  // once. If the filter leaves no metrics, a button that lifts it takes their place, with the
  // unfiltered total.
  const { result, config, browsing, entrance } = view
  // In the first layout the metrics appear one by one. A switch of layout fades in the whole.
  const [firstLayout, setFirstLayout] = useState<ScorecardConfig['layoutMode'] | null>(config.layoutMode)
  // Set during rendering, so React renders again before it draws the children and the new layout
  // has its fade from the first frame. The condition prevents a loop. Once null it stays null, so
  // a return to the first layout fades in too.
  if (firstLayout && firstLayout !== config.layoutMode) setFirstLayout(null)
  return (
    <>
      {config.showHealthHeader && <Header view={view} />}
      <div
        key={config.layoutMode}
        style={firstLayout ? undefined : enter(entrance && { ...entrance, delayMs: 0 }, 'settle', 180)}
        className="min-h-0 flex-1 scroll-pt-8 overflow-y-auto"
      >
        {browsing.visibleFlatMetrics.length > 0 ? (
          <Metrics view={view} />
        ) : (
          <EmptyState
            icon={ListFilter}
            title="No metrics match the active status filter."
            actions={<Button onClick={browsing.showAll}>Show All Metrics ({result.totalMetrics})</Button>}
          />
        )}
      </div>
    </>
  )
}
