/*
 * Draws a metric's history as a line with a fading area below it and a dot on the latest value.
 * The drawing is stretched to the available width, while its height stays in pixels. Colours are
 * inherited from the wrapper through currentcolor, so one choice there covers line, area and dot.
 */
import { useId, useMemo } from 'react'
import { type Entrance, enter } from '@/frontend/insights/motion/entrance'
import { placeSparkline, writePoints } from '@/frontend/insights/visuals/sparklineSpots'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { getStatusTokens } from './statusTokens'

interface SparklineProps {
  metric: ScorecardMetricResult
  /** The size of the drawing, which is then stretched to the available width. */
  width: number
  height: number
  entrance: Entrance | undefined
}

/**
 * Without a target the status says nothing about good or bad, so the trend against the prior value
 * picks the colour: mint if favourable, otherwise the primary accent.
 */
const colorOf = ({ status, priorTrendFavorable }: ScorecardMetricResult): string => {
  if (status !== 'no_target') return getStatusTokens(status).fg
  return priorTrendFavorable ? 'var(--status-mint-fg)' : 'var(--primary-accent)'
}

export const ScorecardSparkline = ({ metric, width, height, entrance }: SparklineProps) => {
  const { sparkline } = metric
  // The area refers to its gradient by id, which has to be unique in the page when several
  // sparklines are shown.
  const gradientId = useId()
  const spots = useMemo(() => placeSparkline(sparkline, width, height), [sparkline, width, height])
  // With a single spot, both ends are the same object, so this comparison catches it. An empty
  // history has no ends, and both cases show a dash.
  const [first, last] = [spots[0], spots.at(-1)]
  if (!first || !last || first === last) return <span className="block text-center text-muted">—</span>

  // The area reuses these points and adds the two bottom corners: for x from 0 to 100 and a height
  // of 24, "100,24 0,24" closes the shape.
  const line = writePoints(spots)
  // The dot is an HTML element outside the drawing because the uneven stretching would turn a
  // circle into an ellipse. Its left is a percentage, as the width is stretched, while its top can
  // use the drawing's y as pixels. The line's stroke is kept from scaling for the same reason.
  return (
    <div
      key={entrance?.epoch}
      role="img"
      aria-label={`Trend sparkline (${sparkline.length} periods)`}
      style={{ height, color: colorOf(metric) }}
      className="relative"
    >
      <svg
        aria-hidden="true"
        viewBox={`0 0 ${width} ${height}`}
        preserveAspectRatio="none"
        className="size-full overflow-visible"
      >
        <linearGradient id={gradientId} x1="0" y1="0" x2="0" y2="1">
          <stop offset="0" stopColor="currentcolor" stopOpacity={0.16} />
          <stop offset="1" stopColor="currentcolor" stopOpacity={0} />
        </linearGradient>
        <g style={enter(entrance, 'wipe', 520, 140)}>
          <polygon points={`${line} ${last.x},${height} ${first.x},${height}`} fill={`url(#${gradientId})`} />
          <polyline
            points={line}
            fill="none"
            stroke="currentcolor"
            strokeWidth={1.65}
            strokeLinecap="round"
            strokeLinejoin="round"
            vectorEffect="non-scaling-stroke"
          />
        </g>
      </svg>
      <span
        style={{ left: `${(last.x / width) * 100}%`, top: last.y, ...enter(entrance, 'pop', 180, 580) }}
        className="-translate-1/2 absolute size-1.25 rounded-full bg-current ring-1 ring-surface"
      />
    </div>
  )
}
