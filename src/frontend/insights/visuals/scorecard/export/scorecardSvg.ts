import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { countOf } from '@/shared/counts'
import type {
  ScorecardPerspectiveResult,
  ScorecardResult,
} from '@/shared/insights/engine/scorecard/scorecardResult'
import { STATUSES } from '@/shared/insights/engine/scorecard/statusTexts'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import { SCORECARD_STATUSES } from '@/shared/insights/scorecard/scorecardStatus'
import {
  estimateSvgTextWidth,
  fitSvgText,
  type SvgPicture,
  svgDocument,
  svgElement,
  svgText,
} from '@/shared/svgMarkup'
import { truncateText } from '@/shared/truncateText'
import {
  across,
  type Block,
  cardRows,
  type Look,
  MARGIN,
  matrixHeadings,
  matrixRows,
  WIDTH,
} from './metricsSvg'
import { rect, renderStatusPillSvg, resolveStatusSpec, stroked } from './svgMarks'

const space = (height: number): Block => ({ height, draw: () => [] })

const header = (title: string, periodLabel: string | undefined, theme: ChartTheme): Block => {
  const height = 44
  const heading = truncateText(title, 72)
  const drawPeriod = (period: string, top: number) => {
    const text = fitSvgText(period, 10.5, WIDTH - 2 * MARGIN - 50 - estimateSvgTextWidth(heading, 17))
    const width = estimateSvgTextWidth(text, 10.5) + 22
    const x = WIDTH - MARGIN - width
    return [
      rect({ x, y: top + 1, width, height: 22 }, 11, theme.workspaceSubtle, stroked(theme.borderSubtle, 1)),
      svgText(text, {
        x: x + width / 2,
        y: top + 15.5,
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
      svgText(heading, {
        x: MARGIN,
        y: top + 16,
        size: 17,
        weight: 700,
        fill: theme.textPrimary,
      }),
      ...(periodLabel ? drawPeriod(periodLabel, top) : []),
      rect(across(top + height - 14, 2), 1, theme.warmAccent),
    ],
  }
}

export const drawRing = (
  { healthScore0to100: score, healthScoreText, healthStatus }: ScorecardResult,
  theme: ChartTheme,
  cx: number,
  cy: number,
) => {
  const circle = { cx, cy, r: 27, fill: 'none' }
  const length = 2 * Math.PI * circle.r
  const centred = { x: cx, anchor: 'middle' } as const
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
    svgText(healthScoreText, {
      ...centred,
      y: cy + 4,
      size: 16,
      weight: 800,
      fill: theme.textPrimary,
    }),
    svgText('SCORE', { ...centred, y: cy + 15, size: 7.5, weight: 700, fill: theme.textMuted }),
  ]
}

const drawCounts = ({ statusCounts }: ScorecardResult, theme: ChartTheme, left: number, y: number) => {
  let x = left
  return SCORECARD_STATUSES.map((status) => {
    const { glyph, label, counted } = STATUSES[status]
    const count = statusCounts[counted]
    if (count === 0 && (status === 'no_target' || status === 'error')) return false
    const text = `${glyph} ${count} ${label}`
    const box = { x, y, width: Math.max(76, text.length * 6.1 + 18), height: 19 }
    x += box.width + 8
    return renderStatusPillSvg(status, theme, box, text)
  })
}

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
      svgText('Composite Health Score', {
        x: 114,
        y: top + 28,
        size: 13,
        weight: 700,
        fill: theme.textPrimary,
      }),
      svgText(coverage, { x: 114, y: top + 46, size: 10.5, weight: 500, fill: theme.textSecondary }),
      ...drawCounts(result, theme, 114, top + 55),
    ],
  }
}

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
      svgText(name, { x: 38, y: top + 18, size: isMatrix ? 11 : 11.5, weight: 700, fill: theme.textPrimary }),
      isMatrix &&
        svgText(countOf(metrics.length, 'KPI'), {
          x: 52 + name.length * 6.8,
          y: top + 18,
          size: 9.5,
          weight: 500,
          fill: theme.textMuted,
        }),
      config.showPerspectiveScores &&
        score !== null &&
        rect({ x: WIDTH - 98, y: top + 4, width: 68, height: 20 }, 10, bg) +
          svgText(`${score.toFixed(1)} / 100`, {
            x: WIDTH - 64,
            y: top + 17.5,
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
  const look = { theme, config, tellsGaps: title !== '' }
  const isMatrix = config.layoutMode === 'matrix'
  const list = (metrics: ScorecardResult['flatMetrics']) =>
    isMatrix ? [...matrixRows(metrics, look), space(10)] : [...cardRows(metrics, look), space(6)]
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

  let bottom = 0
  const lines = blocks.flatMap(({ height, draw }) => {
    bottom += height
    return draw(bottom - height)
  })
  const height = Math.max(180, bottom)
  return svgDocument(WIDTH, height, [
    rect({ x: 0, y: 0, width: WIDTH, height }, 12, theme.workspaceBg),
    ...lines,
  ])
}
