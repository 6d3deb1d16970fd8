/*
 * Draws a trend as a line above a shaded area, and names the period and value of the point under
 * the pointer. The paths are built for a fixed width and stretched by the SVG, while the marker
 * and its label are HTML laid over it, so they keep their shape. One hovered index picks both the
 * data point and its spot, so the two lists must have the same order.
 */
import { type PointerEvent, useId, useMemo, useState } from 'react'
import { type Entrance, enter } from '@/frontend/insights/motion/entrance'
import { clamp } from '@/shared/clamp'
import type { KpiDataResult } from '@/shared/insights/engine/kpi/buildKpiData'
import { namePeriod } from '@/shared/insights/namePeriod'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import { buildSmoothSparklinePaths } from './sparklinePaths'

/**
 * In units of the view box, not pixels. A spot at x = 40 lies at 40 / 160 = 25% of the real width.
 */
const WIDTH = 160

interface KpiInlineSparklineProps {
  card: KpiDataResult
  color: string
  /**
   * In pixels, and also the height of the view box, so a spot's y can be used as it is.
   */
  height: number
  entrance: Entrance | undefined
}

/** A card's trend, stretched to the width it is given. */
export const KpiInlineSparkline = ({ card, color, height, entrance }: KpiInlineSparklineProps) => {
  const { sparkline, format } = card
  // Ids hold for the whole page, so cards that shared one could be filled with another card's
  // gradient.
  const gradientId = useId()
  // No list has an index of -1, so nothing is marked.
  const [hovered, setHovered] = useState(-1)
  const { line, area, spots } = useMemo(
    () => buildSmoothSparklinePaths(sparkline, WIDTH, height, 4, 5),
    [sparkline, height],
  )
  const follow = ({ clientX, currentTarget }: PointerEvent) => {
    const { left, width } = currentTarget.getBoundingClientRect()
    // Takes the nearest index by the pointer's share of the width: with 5 points, 60% gives 0.6 ×
    // 4 = 2.4, so index 2. Without a width the division would give no usable index.
    if (width > 0) setHovered(Math.round(clamp((clientX - left) / width, 0, 1) * (sparkline.length - 1)))
  }
  // Either may be undefined, as the index can outlast a change to a shorter trend, so both are
  // checked before the marker is drawn.
  const point = sparkline[hovered]
  const spot = spots[hovered]
  return (
    <div
      className="relative"
      style={{ height, color }}
      onPointerMove={follow}
      onPointerLeave={() => setHovered(-1)}
    >
      <svg
        key={entrance?.epoch}
        aria-hidden="true"
        viewBox={`0 0 ${WIDTH} ${height}`}
        preserveAspectRatio="none"
        className="size-full"
      >
        <linearGradient id={gradientId} x1="0" y1="0" x2="0" y2="1">
          <stop offset="0" stopColor={color} stopOpacity={0.3} />
          <stop offset="1" stopColor={color} stopOpacity={0.02} />
        </linearGradient>
        <path d={area} fill={`url(#${gradientId})`} style={enter(entrance, 'fade', 420, 220, 'ease-out')} />
        <path
          d={line}
          fill="none"
          stroke={color}
          strokeWidth={2.2}
          strokeLinecap="round"
          strokeLinejoin="round"
          vectorEffect="non-scaling-stroke"
          style={enter(entrance, 'wipe', 600, 80)}
        />
      </svg>
      {point && spot && (
        <>
          <span
            style={{ left: `${(spot.x / WIDTH) * 100}%`, top: spot.y }}
            className="pointer-events-none absolute size-2.5 -translate-1/2 rounded-full border-[1.5px] border-surface bg-current"
          />
          <span
            style={{ left: `${clamp((spot.x / WIDTH) * 100, 12, 88)}%` }}
            className="pointer-events-none absolute bottom-full flex -translate-x-1/2 gap-1.5 whitespace-nowrap rounded-md border border-hairline bg-surface px-1.5 py-0.5 text-xs shadow-low"
          >
            <span className="text-muted">{namePeriod(point.label)}</span>
            <b className="font-semibold text-strong tabular-nums">
              {formatInsightNumber(point.value, format)}
            </b>
          </span>
        </>
      )}
    </div>
  )
}
