/*
 * Lays out a scorecard as a column of blocks and turns them into one SVG picture. A block states
 * its height and draws itself from the top position it is given, so blocks can be left out without
 * moving the others by hand. The entry point picks the blocks from the config and the result:
 * title, health band, column headings, then the metrics, grouped by perspective or flat. Rows and
 * cards come from metricsSvg, and the shared look carries theme, config and whether gaps in the
 * data are told.
 */
import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { type Block, rect, space, stackBlocks, stroked } from '@/frontend/insights/visuals/pictureParts'
import { countOf } from '@/shared/counts'
import type {
  ScorecardPerspectiveResult,
  ScorecardResult,
} from '@/shared/insights/engine/scorecard/scorecardResult'
import { STATUSES } from '@/shared/insights/engine/scorecard/statusTexts'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import { SCORECARD_STATUSES } from '@/shared/insights/scorecard/scorecardStatus'
import { estimateSvgTextWidth, fitSvgText, type SvgPicture, svgElement, svgText } from '@/shared/svgMarkup'
import { truncateText } from '@/shared/truncateText'
import { across, cardRows, type Look, MARGIN, matrixHeadings, matrixRows, WIDTH } from './metricsSvg'
import { renderStatusPillSvg, resolveStatusSpec } from './svgMarks'

/**
 * The period sits in a pill at the right margin and the heading starts at the left one. The accent
 * line begins 14 above the block's end and is 2 thick, which leaves 12 of blank space below it.
 */
const header = (title: string, periodLabel: string | undefined, theme: ChartTheme): Block => {
  const height = 44
  const heading = truncateText(title, 72)
  const drawPeriod = (period: string, top: number) => {
    // The pill is 22 wider than its text, so of the 50 held back here at least 28 remain as a gap
    // between heading and pill, going by the estimated widths.
    const text = fitSvgText(period, 10.5, WIDTH - 2 * MARGIN - 50 - estimateSvgTextWidth(heading, 17))
    const width = estimateSvgTextWidth(text, 10.5) + 22
    const x = WIDTH - MARGIN - width
    return [
      rect({ x, y: top + 1, width, height: 22 }, 11, theme.workspaceSubtle, stroked(theme.borderSubtle, 1)),
      svgText(text, x + width / 2, top + 15.5, {
        anchor: 'middle',
        size: 10.5,
        weight: 600,
        fill: theme.textSecondary,
      }),
    ]
  }
  return {
    height,
    draw: (top) => [
      svgText(heading, MARGIN, top + 16, { size: 17, weight: 700, fill: theme.textPrimary }),
      ...(periodLabel ? drawPeriod(periodLabel, top) : []),
      rect(across(top + height - 14, 2), 1, theme.warmAccent),
    ],
  }
}

/**
 * Draws the track, the arc for the score and the texts in the middle. Without a score, or at zero,
 * the arc is left out: its round caps could otherwise leave a dot that looks like progress. The
 * list then holds false in its place.
 */
export const drawRing = (
  { healthScore0to100: score, healthScoreText, healthStatus }: ScorecardResult,
  theme: ChartTheme,
  cx: number,
  cy: number,
) => {
  const circle = { cx, cy, r: 27, fill: 'none' }
  // The dash is as long as the full circle and is pushed back by the missing share. The length is
  // about 169.6, so a score of 75 gives an offset of about 42.4 and leaves three quarters visible.
  // The arc is rotated by -90 degrees because a circle's stroke starts at the right, not at the
  // top.
  const length = 2 * Math.PI * circle.r
  return [
    svgElement('circle', { ...circle, ...stroked(theme.borderSubtle, 6) }),
    score !== null &&
      score > 0 &&
      svgElement('circle', {
        ...circle,
        ...stroked(resolveStatusSpec(healthStatus, theme).fg, 6),
        'stroke-linecap': 'round',
        'stroke-dasharray': length,
        'stroke-dashoffset': length * (1 - score / 100),
        transform: `rotate(-90 ${cx} ${cy})`,
      }),
    svgText(healthScoreText, cx, cy + 4, {
      anchor: 'middle',
      size: 16,
      weight: 800,
      fill: theme.textPrimary,
    }),
    svgText('SCORE', cx, cy + 15, { anchor: 'middle', size: 7.5, weight: 700, fill: theme.textMuted }),
  ]
}

const drawCounts = ({ statusCounts }: ScorecardResult, theme: ChartTheme, left: number, y: number) => {
  // Moves along as pills are drawn, so the statuses must be handled in order.
  let x = left
  return SCORECARD_STATUSES.map((status) => {
    const { glyph, label, counted } = STATUSES[status]
    const count = statusCounts[counted]
    // Leaving before x is advanced keeps a skipped pill from leaving a hole. The other statuses
    // are shown even with a count of zero.
    if (count === 0 && (status === 'no_target' || status === 'error')) return false
    const text = `${glyph} ${count} ${label}`
    // The width is guessed from the number of characters: 12 characters give 91.2, and the next
    // pill starts 99.2 further right. The minimum of 76 takes effect below ten characters.
    const box = { x, y, width: Math.max(76, text.length * 6.1 + 18), height: 19 }
    x += box.width + 8
    return renderStatusPillSvg(status, theme, box, text)
  })
}

/**
 * The box is 82 high in a block of 98, so 16 remain below it, and the ring's centre at 41 is the
 * middle of the box. With no scored metric the text asks for targets instead of naming a health
 * status.
 */
const healthBand = (result: ScorecardResult, theme: ChartTheme): Block => {
  const { scoredMetricCount: scored, totalMetrics: total, healthStatus } = result
  const coverage =
    scored > 0
      ? `${scored} of ${total} KPIs scored · ${STATUSES[healthStatus].label}`
      : `${total} KPIs tracked · Add targets to compute health`
  return {
    height: 98,
    draw: (top) => [
      rect(across(top, 82), 10, theme.workspaceSubtle, stroked(theme.borderSubtle, 1)),
      ...drawRing(result, theme, 70, top + 41),
      svgText('Composite Health Score', 114, top + 28, { size: 13, weight: 700, fill: theme.textPrimary }),
      svgText(coverage, 114, top + 46, { size: 10.5, weight: 500, fill: theme.textSecondary }),
      ...drawCounts(result, theme, 114, top + 55),
    ],
  }
}

/**
 * The accent colour falls back to the primary accent if the theme has no series colour in that
 * slot. In the matrix, the KPI count is placed after the name by an estimate of 6.8 per character:
 * "General" puts it at 99.6. The score pill needs both the setting and a score that isn't null.
 */
const perspectiveHeading = (perspective: ScorecardPerspectiveResult, { theme, config }: Look): Block => {
  const { accentSlot, score0to100: score, status, metrics } = perspective
  const isMatrix = config.layoutMode === 'matrix'
  const name = truncateText(perspective.name, isMatrix ? 60 : 56)
  const { bg, fg } = resolveStatusSpec(status, theme)
  return {
    height: isMatrix ? 32 : 36,
    draw: (top) => [
      rect(across(top, 28), 6, theme.workspaceSubtle),
      rect(
        { x: MARGIN, y: top + 4, width: 4, height: 20 },
        2,
        theme.series[accentSlot] || theme.primaryAccent,
      ),
      svgText(name, 38, top + 18, { size: isMatrix ? 11 : 11.5, weight: 700, fill: theme.textPrimary }),
      isMatrix &&
        svgText(countOf(metrics.length, 'KPI'), 52 + name.length * 6.8, top + 18, {
          size: 9.5,
          weight: 500,
          fill: theme.textMuted,
        }),
      config.showPerspectiveScores &&
        score !== null &&
        rect({ x: WIDTH - 98, y: top + 4, width: 68, height: 20 }, 10, bg) +
          svgText(`${score.toFixed(1)} / 100`, WIDTH - 64, top + 17.5, {
            anchor: 'middle',
            size: 9.5,
            weight: 700,
            fill: fg,
          }),
    ],
  }
}

/**
 * The whole scorecard as a picture, regardless of the window's size, filters and folded groups. Without a title it
 * is for a page that has the title and the notes above it.
 */
export const buildScorecardSvgMarkup = (
  result: ScorecardResult,
  theme: ChartTheme,
  config: ScorecardConfig,
  title: string,
): SvgPicture => {
  // An empty title also tells the rows and cards not to mention gaps, as the page around the
  // picture does that.
  const look = { theme, config, tellsGaps: title !== '' }
  const isMatrix = config.layoutMode === 'matrix'
  // The space after the metrics belongs to the list, so it separates one perspective from the next
  // and also follows the flat list.
  const list = (metrics: ScorecardResult['flatMetrics']) =>
    isMatrix ? [...matrixRows(metrics, look), space(10)] : [...cardRows(metrics, look), space(6)]
  // The order here is the order from top to bottom. A period label alone is enough for a header,
  // and the matrix headings are drawn once, above the first perspective.
  const blocks = [
    space(20),
    ...(title || result.periodLabel ? [header(title, result.periodLabel, theme)] : []),
    ...(config.showHealthHeader ? [healthBand(result, theme)] : []),
    ...(isMatrix ? [matrixHeadings(look)] : []),
    ...(config.showPerspectives
      ? result.perspectives.flatMap((perspective) => [
          perspectiveHeading(perspective, look),
          ...list(perspective.metrics),
        ])
      : list(result.flatMetrics)),
    space(14),
  ]
  return stackBlocks(blocks, WIDTH, { fill: theme.workspaceBg, rx: 12, leastHeight: 180 })
}
