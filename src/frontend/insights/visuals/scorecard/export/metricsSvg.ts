/*
 * Draws the metrics of a scorecard as SVG, either as cards in three columns or as the rows of a
 * matrix. Both come as blocks: a height that is known at once, and a draw function that takes the
 * top edge later, so that a caller can add up the heights before anything is drawn. Headings and
 * rows take their columns from the same placeColumns, which keeps them aligned. SVG doesn't wrap
 * or clip these texts by itself, so lengths are limited by estimated widths per character.
 */
import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { type Block, type Box, line, rect, stroked } from '@/frontend/insights/visuals/pictureParts'
import {
  formatMetricTarget,
  formatScorecardExportNumber,
  formatSignedPct,
  isInBand,
  nameMetricStatus,
} from '@/shared/insights/engine/scorecard/scorecardNumbers'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { describeGaps } from '@/shared/insights/engine/scorecard/statusTexts'
import { MISSING_NUMBER } from '@/shared/insights/numbers/numberFormats'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import { type SvgChildren, type SvgTextStyle, svgText } from '@/shared/svgMarkup'
import { truncateText } from '@/shared/truncateText'
import { renderBulletGaugeSvg, renderMetricPillSvg, renderSparklineSvg } from './svgMarks'

/**
 * The inner width is 1080 - 48 = 1032, and all cards and columns are measured from it or from the
 * margins.
 */
export const WIDTH = 1080
export const MARGIN = 24
const INNER_WIDTH = WIDTH - 2 * MARGIN

export interface Look {
  theme: ChartTheme
  config: ScorecardConfig
  /** Off where the notes on the data stand above the picture: they would make it higher, and its texts smaller. */
  tellsGaps: boolean
}

/**
 * A box from margin to margin.
 */
export const across = (y: number, height: number): Box => ({ x: MARGIN, y, width: INNER_WIDTH, height })

/** Drops the unit of a text that is too long: it would run into the figure beside it. */
const withinRoom = (
  write: (metric: ScorecardMetricResult) => string,
  metric: ScorecardMetricResult,
  maxChars: number,
): string => {
  // Tries the full text first, then the text without its unit, and cuts only what is still too
  // long. A cut number could be misread, so the unit goes before any digit.
  const text = write(metric)
  return text.length <= maxChars ? text : truncateText(write({ ...metric, unitSuffix: undefined }), maxChars)
}

const formatActual = (metric: ScorecardMetricResult, maxChars: number) =>
  withinRoom(
    ({ actual, format, unitSuffix }) => formatScorecardExportNumber(actual, format, unitSuffix, true),
    metric,
    maxChars,
  )

const formatGoal = (metric: ScorecardMetricResult, maxChars: number) =>
  withinRoom((goal) => formatMetricTarget(goal, true), metric, maxChars)

const formatAttainment = (percent: number) => `${percent.toFixed(0)}% att.`

/** The small print under a metric; empty where it has none. */
const remarkOn = (metric: ScorecardMetricResult, { theme, config, tellsGaps }: Look) => {
  // An error replaces everything else, since gaps, owner and note matter less than a metric that
  // failed.
  const { error, owner, note } = metric
  if (error) return { remark: `! ${error}`, fill: theme.roseFg }
  // False when the gaps are told elsewhere; the filter below drops it along with blank owners and
  // notes, so no stray separator remains. Any gap turns the whole line amber, the owner and note
  // included.
  const gaps = tellsGaps && describeGaps(metric)
  return {
    remark: [gaps, config.showOwners && owner?.trim(), config.showNotes && note?.trim()]
      .filter(Boolean)
      .join(' · '),
    fill: gaps ? theme.amberFg : theme.textMuted,
  }
}

const drawPriorChange = (
  metric: ScorecardMetricResult,
  theme: ChartTheme,
  words: string,
  x: number,
  y: number,
  anchor?: SvgTextStyle['anchor'],
) => {
  const { deltaVsPriorPct: percent, priorTrendFavorable: isFavorable } = metric
  // Without a prior value there is no change to show, and the false takes up no place in the list
  // of children.
  if (percent === null) return false
  // The colour tells whether the change is welcome and the arrow which way it went, so a ▼ may
  // well be mint. A change of 0 gets ▲.
  const fill = isFavorable === null ? theme.textMuted : isFavorable ? theme.mintFg : theme.roseFg
  const change = `${percent < 0 ? '▼' : '▲'} ${formatSignedPct(percent)} ${words}`
  return svgText(change, x, y, { anchor, size: 9.5, weight: 600, fill })
}

const CARD_COLUMNS = 3
const CARD_GAP = 12
/**
 * (1032 - 2 * 12) / 3 = 336.
 */
const CARD_WIDTH = (INNER_WIDTH - CARD_GAP * (CARD_COLUMNS - 1)) / CARD_COLUMNS

const drawCard = (metric: ScorecardMetricResult, look: Look, card: Box): SvgChildren => {
  const { theme, config } = look
  // The footer hangs from the bottom edge: its rule lies at height - 25, which is 103 in a compact
  // card of 128 and 123 in one of 148. The line on the prior value, at 95 or 107, must stay above
  // it.
  const { y, height } = card
  const [left, right] = [card.x + 12, card.x + CARD_WIDTH - 12]
  const { attainmentPct } = metric
  const { remark, fill } = remarkOn(metric, look)
  // Written before the actual figure, because both share a line and the goal's length decides what
  // is left. A goal of 20 characters leaves (336 - 30 - 110) / 12.5, so 15 characters for the
  // figure.
  const goal = `${metric.polarity === 'target_band' ? 'Band' : 'Target'}: ${formatGoal(metric, 20)}`
  const small = { size: 10, weight: 600, fill: theme.textSecondary }
  // A compact card draws its lower half closer together, so that all stays above its footer.
  const [figureY, gaugeY, varianceY, priorY, trendY] =
    config.density === 'compact' ? ([46, 55, 82, 95, 72] as const) : ([50, 64, 93, 107, 80] as const)
  return [
    rect(card, 10, theme.workspaceBg, stroked(theme.borderSubtle, 1)),
    svgText(truncateText(metric.name, Math.floor((CARD_WIDTH - 110) / 6.5)), left, y + 21, {
      size: 11.5,
      weight: 700,
      fill: theme.textPrimary,
    }),
    renderMetricPillSvg(metric, theme, { x: right - 80, y: y + 8, width: 82, height: 19 }),
    svgText(
      formatActual(metric, Math.floor((CARD_WIDTH - 30 - goal.length * 5.5) / 12.5)),
      left,
      y + figureY,
      { size: 22, weight: 800, fill: theme.textPrimary },
    ),
    svgText(goal, right, y + figureY - 2, { anchor: 'end', ...small }),
    config.showBulletGauges &&
      renderBulletGaugeSvg(metric, theme, { x: left, y: y + gaugeY, width: CARD_WIDTH - 28, height: 9 }),
    svgText(
      attainmentPct === null ? nameMetricStatus(metric) : formatAttainment(attainmentPct),
      left,
      y + varianceY,
      small,
    ),
    drawPriorChange(metric, theme, 'vs prior', left, y + priorY),
    config.showSparklines &&
      metric.sparkline.length >= 2 &&
      renderSparklineSvg(metric, theme, { x: right - 76, y: y + trendY, width: 76, height: 26 }),
    remark && line([left, y + height - 25], [right, y + height - 25], stroked(theme.borderHairline, 0.75)),
    remark &&
      svgText(truncateText(remark, Math.floor((CARD_WIDTH - 24) / 5.2)), left, y + height - 10, {
        size: 9,
        weight: 500,
        fill,
      }),
  ]
}

/**
 * Seven metrics make three rows, the last with a single card. The gap is part of each block's
 * height, 160 or 140 when compact, so that stacked blocks need no spacing of their own.
 */
export const cardRows = (metrics: ScorecardMetricResult[], look: Look): Block[] => {
  const height = look.config.density === 'compact' ? 128 : 148
  return Array.from({ length: Math.ceil(metrics.length / CARD_COLUMNS) }, (_, row) => ({
    height: height + CARD_GAP,
    draw: (y) =>
      metrics.slice(row * CARD_COLUMNS, (row + 1) * CARD_COLUMNS).flatMap((metric, column) =>
        drawCard(metric, look, {
          x: MARGIN + column * (CARD_WIDTH + CARD_GAP),
          y,
          width: CARD_WIDTH,
          height,
        }),
      ),
  }))
}

/** Where a column's texts begin or, for figures, end; for the trend and the status, its middle. */
const placeColumns = ({ showSparklines, showBulletGauges }: ScorecardConfig) => {
  // Placed from right to left, so the room of a hidden column goes to the metric's name. With
  // sparklines and gauges, status is 964, trend 880 and progress 594, and the actual figure ends
  // at 488. Without both, progress moves to 852 and the figure ends at 746.
  const status = WIDTH - MARGIN - 92
  const trend = status - (showSparklines ? 84 : 0)
  const progress = trend - 112 - (showBulletGauges ? 174 : 0)
  return {
    metric: MARGIN + 10,
    actual: progress - 106,
    target: progress - 10,
    progress: progress + 10,
    variance: trend - 10,
    trend: trend + 42,
    status: status + 46,
  }
}

export const matrixHeadings = ({ theme, config }: Look): Block => {
  const columns = placeColumns(config)
  return {
    height: 24,
    // A hidden column must lose its heading under the same switch that removes it from the rows.
    draw: (top) => {
      const heading = (text: string, x: number, anchor?: SvgTextStyle['anchor']) =>
        svgText(text, x, top + 12, { anchor, size: 9, weight: 700, fill: theme.textMuted })
      return [
        heading('METRIC', columns.metric),
        heading('ACTUAL', columns.actual, 'end'),
        heading('TARGET', columns.target, 'end'),
        config.showBulletGauges && heading('PROGRESS TO GOAL', columns.progress),
        heading('VARIANCE', columns.variance, 'end'),
        config.showSparklines && heading('TREND', columns.trend, 'middle'),
        heading('STATUS', columns.status, 'middle'),
        line([MARGIN, top + 18], [WIDTH - MARGIN, top + 18], stroked(theme.borderSubtle, 1)),
      ]
    },
  }
}

/**
 * Put before the name and counted in its length, so a marked name is cut slightly earlier.
 */
const POLARITY_MARKS = { higher_better: '', lower_better: '↓ ', target_band: '↔ ' }

/**
 * A metric inside its band says so whatever its percentages are. Otherwise the distance from the
 * target comes first, then the attainment, and the sign for a missing number only when neither
 * exists.
 */
const describeVariance = (metric: ScorecardMetricResult): string => {
  const { deltaVsTargetPct, attainmentPct } = metric
  if (isInBand(metric)) return 'In band'
  if (deltaVsTargetPct !== null) return `${formatSignedPct(deltaVsTargetPct)} tgt`
  return attainmentPct === null ? MISSING_NUMBER : formatAttainment(attainmentPct)
}

export const matrixRows = (metrics: ScorecardMetricResult[], look: Look): Block[] =>
  metrics.map((metric, index) => {
    const { theme, config } = look
    const columns = placeColumns(config)
    const isCompact = config.density === 'compact'
    const { remark, fill } = remarkOn(metric, look)
    // A remark needs a second line under the name: 62 instead of 48, or 50 instead of 38 when
    // compact. The height is settled outside draw, because the caller needs it before it knows the
    // top.
    const height = isCompact ? (remark ? 50 : 38) : remark ? 62 : 48
    // The actual figure is aligned at its end and grows leftwards towards the name, so 98 are kept
    // free for it. With all columns shown, 488 - 34 - 98 = 356 remain, enough for 56 characters of
    // the name.
    const room = columns.actual - columns.metric - 98
    const draw = (top: number): SvgChildren => {
      const middle = top + height / 2
      // In a row of 62 the middle is 31, so the name sits at 28 and its remark at 43. Without a
      // remark the name lines up with the figures.
      const nameY = remark ? middle - 3 : middle + 4
      // Moves up when the change against the prior value is drawn below it, or the two texts would
      // touch.
      const varianceY = metric.deltaVsPriorPct === null ? middle + 4 : middle - 2
      // SVG paints in order, so the shade of every second row must come first or it would cover
      // the texts. The striping starts afresh with each list of metrics that is passed in.
      return [
        index % 2 === 1 && rect(across(top, height), 4, theme.workspaceSubtle, { 'fill-opacity': 0.45 }),
        svgText(
          truncateText(POLARITY_MARKS[metric.polarity] + metric.name, Math.floor(room / 6.3)),
          columns.metric,
          nameY,
          { size: 11.5, weight: 600, fill: theme.textPrimary },
        ),
        remark &&
          svgText(truncateText(remark, Math.floor(room / 5.2)), columns.metric, nameY + 15, {
            size: 9.5,
            weight: 500,
            fill,
          }),
        svgText(formatActual(metric, 13), columns.actual, middle + 4, {
          anchor: 'end',
          size: 12,
          weight: 700,
          fill: theme.textPrimary,
        }),
        svgText(formatGoal(metric, 15), columns.target, middle + 4, {
          anchor: 'end',
          size: 11,
          weight: 500,
          fill: theme.textSecondary,
        }),
        config.showBulletGauges &&
          renderBulletGaugeSvg(metric, theme, { x: columns.progress, y: middle - 5, width: 150, height: 10 }),
        svgText(describeVariance(metric), columns.variance, varianceY, {
          anchor: 'end',
          size: 10.5,
          weight: 600,
          fill: theme.textPrimary,
        }),
        drawPriorChange(metric, theme, 'prior', columns.variance, middle + 12, 'end'),
        config.showSparklines &&
          renderSparklineSvg(metric, theme, { x: columns.trend - 36, y: middle - 12, width: 72, height: 24 }),
        renderMetricPillSvg(metric, theme, { x: columns.status - 42, y: middle - 10, width: 84, height: 20 }),
        line([MARGIN, top + height], [WIDTH - MARGIN, top + height], stroked(theme.borderHairline, 0.7)),
      ]
    }
    return { height, draw }
  })
