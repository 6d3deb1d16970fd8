/*
 * Draws the small marks of a scorecard as SVG strings: status pills, bullet gauges and sparklines.
 * The caller passes the box, and positions are worked out in the coordinates of the whole picture.
 * The marks share one lookup from status to colours, so a metric's pill, gauge and sparkline
 * match. Nothing is measured or clipped here, so the box must suit its content.
 */
import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { type Box, line, rect, stroked } from '@/frontend/insights/visuals/pictureParts'
import { placeSparkline, writePoints } from '@/frontend/insights/visuals/sparklineSpots'
import { nameMetricStatus } from '@/shared/insights/engine/scorecard/scorecardNumbers'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { STATUSES } from '@/shared/insights/engine/scorecard/statusTexts'
import type { ScorecardStatus } from '@/shared/insights/scorecard/scorecardStatus'
import { type SvgAttributes, svgElement, svgText } from '@/shared/svgMarkup'

/** A picture can't refer to a theme, so it takes the colours as they are now. */
export const resolveStatusSpec = (status: ScorecardStatus, theme: ChartTheme) => {
  // The tone is part of the theme's key, so a tone other than neutral needs both a Bg and an Fg
  // colour in the theme. Neutral borrows the subtle background and the muted text colour.
  const { tone } = STATUSES[status]
  return tone === 'neutral'
    ? { bg: theme.workspaceSubtle, fg: theme.textMuted }
    : { bg: theme[`${tone}Bg`], fg: theme[`${tone}Fg`] }
}

export const renderStatusPillSvg = (
  status: ScorecardStatus,
  theme: ChartTheme,
  box: Box,
  text: string,
): string => {
  const { bg, fg } = resolveStatusSpec(status, theme)
  // SVG places text by its baseline, so 3.5 is added to bring the letters to the middle. In a box
  // 19 high the baseline is 13 below the top.
  const middle = [box.x + box.width / 2, box.y + box.height / 2 + 3.5] as const
  return (
    rect(box, box.height / 2, bg, stroked(fg, 0.9, 0.28)) +
    svgText(text, ...middle, { anchor: 'middle', size: 9.5, weight: 700, fill: fg })
  )
}

/**
 * The wording comes from the metric, not from its status alone: a metric with the status no_target
 * can read "Not Scored", while the status itself is labelled "No Target".
 */
export const renderMetricPillSvg = (metric: ScorecardMetricResult, theme: ChartTheme, box: Box): string =>
  renderStatusPillSvg(
    metric.status,
    theme,
    box,
    `${STATUSES[metric.status].glyph} ${nameMetricStatus(metric)}`,
  )

export const renderBulletGaugeSvg = (
  { bullet, status, actual }: ScorecardMetricResult,
  theme: ChartTheme,
  box: Box,
): string => {
  const { actualPct, targetPct, bandStartPct, bandEndPct, zeroPct = 0, isOverflow } = bullet
  const { x, y, width, height } = box
  const { fg } = resolveStatusSpec(status, theme)
  const radius = Math.min(height / 2, 4)
  // Gauge positions are percentages of the box: with x 100 and width 200, 25 percent is at 150.
  const at = (percent: number) => x + (width * percent) / 100
  // Takes the ends in either order, so a bar can run left from zero: in that box, 30 and 10 give x
  // 120 and width 40. The minimum width of 2 keeps a very narrow band visible.
  const between = (a: number, b: number): Box => ({
    ...box,
    x: at(Math.min(a, b)),
    width: Math.max(2, Math.abs(at(a) - at(b))),
  })
  const mark = (percent: number, overhang: number, look: SvgAttributes) =>
    line([at(percent), y - overhang], [at(percent), y + height + overhang], look)

  const bar = between(zeroPct, actualPct)
  // Measured without the minimum width, because an actual at zero would otherwise get a bar 2
  // wide.
  const hasBar = actual !== null && Math.abs(at(actualPct) - at(zeroPct)) > 0.4
  // The sheen covers the last 28 percent of the bar, but no more than 18: a bar of 50 gets 14, a
  // bar of 100 gets 18.
  const sheenWidth = Math.min(18, 0.28 * bar.width)
  const sheen = { x: bar.x + bar.width - sheenWidth, y: y + 1, width: sheenWidth, height: height - 2 }
  const [end, middle] = [x + width, y + height / 2]
  // The arrow reaches 7 beyond the box, so the caller must leave that room on the right.
  const arrow = [
    { x: end + 2, y: middle - 3.5 },
    { x: end + 7, y: middle },
    { x: end + 2, y: middle + 3.5 },
  ]
  // SVG paints later shapes over earlier ones, so the track comes first and the zero and target
  // marks lie on top of the bar. Parts that don't apply are false and must be filtered out before
  // joining.
  return [
    rect(box, radius, theme.borderSubtle),
    bandStartPct !== undefined &&
      bandEndPct !== undefined &&
      rect(between(bandStartPct, bandEndPct), 2, theme.mintBg, stroked(theme.mintFg, 0.75, 0.45)),
    hasBar && rect(bar, radius, fg, { 'fill-opacity': status === 'no_target' ? 0.55 : 0.92 }),
    status === 'exceeded' &&
      bar.width > 12 &&
      rect(sheen, radius - 1, theme.workspaceBg, { 'fill-opacity': 0.28 }),
    zeroPct > 1 &&
      zeroPct < 99 &&
      mark(zeroPct, 2, { ...stroked(theme.textMuted, 1), 'stroke-dasharray': '2 1.5' }),
    targetPct !== null && mark(targetPct, 3, { ...stroked(theme.textPrimary, 2), 'stroke-linecap': 'round' }),
    isOverflow && svgElement('polygon', { points: writePoints(arrow), fill: fg }),
  ]
    .filter(Boolean)
    .join('')
}

export const renderSparklineSvg = (
  { sparkline, status }: ScorecardMetricResult,
  theme: ChartTheme,
  box: Box,
): string => {
  const { fg } = resolveStatusSpec(status, theme)
  // The spots are placed relative to a corner at 0,0 and are then moved into the box.
  const spots = placeSparkline(sparkline, box.width, box.height).map(({ x, y }) => ({
    x: box.x + x,
    y: box.y + y,
  }))
  const last = spots.at(-1)
  // One spot makes no trend, so a faint dashed line, inset by 8 on both sides, holds the place.
  if (!last || spots.length < 2) {
    const middle = box.y + box.height / 2
    return line([box.x + 8, middle], [box.x + box.width - 8, middle], {
      ...stroked(fg, 1, 0.25),
      'stroke-dasharray': '2 3',
    })
  }
  const rounded = { 'stroke-linecap': 'round', 'stroke-linejoin': 'round' }
  return (
    svgElement('polyline', { points: writePoints(spots), fill: 'none', ...stroked(fg, 1.75), ...rounded }) +
    svgElement('circle', { cx: last.x, cy: last.y, r: 2.4, fill: fg })
  )
}
