/*
 * Draws a scorecard as a picture as wide as its tile: a head with the health ring and two lines of
 * text, then one line for each metric, sorted by the severity of its status. The height follows
 * from the number of metrics, so none is left out.
 */
import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { line, stroked } from '@/frontend/insights/visuals/pictureParts'
import { sortMetricResults } from '@/shared/insights/engine/scorecard/buildScorecardResult'
import {
  formatMetricTarget,
  formatScorecardExportNumber,
} from '@/shared/insights/engine/scorecard/scorecardNumbers'
import type {
  ScorecardMetricResult,
  ScorecardResult,
} from '@/shared/insights/engine/scorecard/scorecardResult'
import { STATUSES } from '@/shared/insights/engine/scorecard/statusTexts'
import {
  estimateSvgTextWidth,
  type SvgChildren,
  type SvgPicture,
  svgDocument,
  svgText,
} from '@/shared/svgMarkup'
import { drawRing } from './scorecardSvg'
import { resolveStatusSpec } from './svgMarks'

const HEAD = 72
const LINE = 24

const drawLine = (
  metric: ScorecardMetricResult,
  theme: ChartTheme,
  top: number,
  width: number,
): SvgChildren => {
  const { name, status, actual, format, unitSuffix, target } = metric
  const y = top + LINE / 2 + 4
  // Without a target only the actual figure is shown, with no dangling slash.
  const goal = target === null ? '' : ` / ${formatMetricTarget(metric, true)}`
  const figures = formatScorecardExportNumber(actual, format, unitSuffix, true) + goal
  // The figures are never shortened; the name gets what they leave. At a width of 300 and figures
  // of 100 that is 166, so the name ends at 188 and the figures begin at 196. The 11.5 must match
  // the size at which the figures are drawn.
  const room = width - 34 - estimateSvgTextWidth(figures, 11.5)
  return [
    line([0, top], [width, top], stroked(theme.borderHairline, 0.75)),
    svgText(STATUSES[status].glyph, 4, y, {
      size: 11,
      weight: 700,
      fill: resolveStatusSpec(status, theme).fg,
    }),
    svgText(name, 22, y, { size: 11.5, weight: 500, fill: theme.textPrimary, room }),
    svgText(figures, width - 4, y, { anchor: 'end', size: 11.5, weight: 600, fill: theme.textPrimary }),
  ]
}

/** For a narrow tile, where a whole scorecard is unreadable: its health, and a line for each metric. */
export const buildNarrowScorecardSvg = (
  result: ScorecardResult,
  theme: ChartTheme,
  width: number,
): SvgPicture => {
  const { scoredMetricCount, totalMetrics, healthStatus, periodLabel } = result
  const beside = (text: string, y: number, size: number, weight: number, fill: string) =>
    svgText(text, 76, y, { size, weight, fill, room: width - 80 })
  // Five metrics give 72 + 5 * 24 = 192.
  return svgDocument(width, HEAD + totalMetrics * LINE, [
    ...drawRing(result, theme, 34, 34),
    beside(STATUSES[healthStatus].label, 30, 14, 700, resolveStatusSpec(healthStatus, theme).fg),
    beside(
      [`${scoredMetricCount} of ${totalMetrics} KPIs scored`, periodLabel].filter(Boolean).join(' · '),
      48,
      11,
      500,
      theme.textSecondary,
    ),
    ...sortMetricResults(result.flatMetrics, 'status_severity').flatMap((metric, index) =>
      drawLine(metric, theme, HEAD + index * LINE, width),
    ),
  ])
}
