/*
 * Turns values into SVG path strings for a line and its area, along with the spots they run
 * through.
 */
import { placeSparkline, type Spot } from '@/frontend/insights/visuals/sparklineSpots'
import type { SparklinePoint } from '@/shared/insights/engine/kpi/buildKpiData'

const write = ({ x, y }: Spot): string => `${x.toFixed(2)} ${y.toFixed(2)}`

/** A line that bends towards each inner point, and the area below it. Fewer than two points make none. */
export const buildSmoothSparklinePaths = (
  points: Pick<SparklinePoint, 'value'>[],
  width: number,
  height: number,
  padX: number,
  padY: number,
): { line: string; area: string; spots: Spot[] } => {
  const spots = placeSparkline(points, width, height, [padX, padY])
  const [first, ...inner] = spots
  const last = inner.pop()
  if (!first || !last) return { line: '', area: '', spots: [] }
  // Each inner spot is a control point, and its curve ends halfway to the next spot. From (80, 5)
  // with (156, 32) next, it ends at (118, 18.5).
  const bends = inner.map((spot, index) => {
    const next = inner[index + 1] ?? last
    return `Q ${write(spot)} ${write({ x: (spot.x + next.x) / 2, y: (spot.y + next.y) / 2 })}`
  })
  const line = [`M ${write(first)}`, ...bends, `L ${write(last)}`].join(' ')
  // The area closes one unit above the bottom edge, at 63 for a height of 64.
  const y = height - 1
  return { line, area: `${line} L ${write({ ...last, y })} L ${write({ ...first, y })} Z`, spots }
}
