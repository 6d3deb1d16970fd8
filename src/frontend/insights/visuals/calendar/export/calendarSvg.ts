/*
 * Draws the whole calendar as SVG markup for export. buildCalendarSvgMarkup first settles the
 * width and collects what the parts share in a Drawing, then lists the blocks from top to bottom.
 * A block states its height and draws itself once it is given its top edge, so none of them needs
 * to know what stands above it.
 */
import {
  type CalendarRampColors,
  resolveCalendarRamp,
} from '@/frontend/insights/charts/colors/calendarColors'
import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { colorOfDay } from '@/frontend/insights/visuals/calendar/calendarScene'
import { describeYear, listWeekdayLabels } from '@/frontend/insights/visuals/calendar/calendarTexts'
import { type Block, rect, space, stackBlocks, stroked } from '@/frontend/insights/visuals/pictureParts'
import type { CalendarConfig } from '@/shared/insights/calendarConfig'
import type { CalendarGrid, CalendarHeatmapResult } from '@/shared/insights/engine/calendar/calendarHeatmap'
import { formatCalendarNumber } from '@/shared/insights/engine/calendar/formatCalendarNumber'
import { MISSING_NUMBER } from '@/shared/insights/numbers/numberFormats'
import { type SvgPicture, svgElement, svgText } from '@/shared/svgMarkup'

const MARGIN = 24
const CELL = 13
const GAP = 3
/**
 * From the left edge of one day to that of the next. The last column has no gap after it, so n
 * weeks take n * 16 - 3.
 */
const PITCH = CELL + GAP
const SWATCH = 12

interface Drawing {
  model: CalendarHeatmapResult
  config: CalendarConfig
  theme: ChartTheme
  ramp: CalendarRampColors
  /** The left edge of the first day. */
  left: number
  width: number
}

const describeRange = ({
  resolvedRangeMode,
  resolvedYear,
  availableYears,
}: CalendarHeatmapResult): string => {
  if (resolvedRangeMode === 'rolling_12m') return 'Last 12 Months'
  // The rolling range has returned above, so a null year here means all years.
  return resolvedYear === null ? `All Years (${availableYears.length})` : `Calendar Year ${resolvedYear}`
}

const heading = (title: string, { theme, width }: Drawing): Block => ({
  height: 18,
  draw: (top) => [
    svgText(title, MARGIN, top + 15, {
      size: 15,
      weight: 700,
      fill: theme.textPrimary,
      room: width - 2 * MARGIN,
    }),
  ],
})

const period = ({ model, theme }: Drawing): Block => ({
  height: 28,
  draw: (top) => [
    svgText(describeRange(model), MARGIN, top + 15, { size: 11, weight: 500, fill: theme.textSecondary }),
  ],
})

/**
 * One row of cards. Of the height of 62 the cards take 44, and the rest is space below them.
 */
const figures = ({ model, theme, width }: Drawing): Block => {
  const { total, activeDays, totalDays, dailyAverage, peakDay, longestStreak } = model.summary
  const write = (value: number | null) => formatCalendarNumber(value, model, true)
  const cards = [
    [model.measureLabel, write(total)],
    ['Active Days', `${activeDays.toLocaleString()} / ${totalDays.toLocaleString()}`],
    ['Daily Avg', write(dailyAverage)],
    ['Peak Day', peakDay ? `${write(peakDay.value)} (${peakDay.date})` : MISSING_NUMBER],
    ['Longest Streak', `${longestStreak?.days ?? 0}d`],
  ] as const
  // The 4 is the number of gaps between five cards, so it must change along with the list. A width
  // of 927 gives (927 - 48 - 40) / 5 = 167.8 for a card.
  const cardWidth = (width - 2 * MARGIN - 4 * 10) / cards.length
  return {
    height: 62,
    draw: (y) =>
      cards.flatMap(([label, value], index) => {
        const x = MARGIN + index * (cardWidth + 10)
        return [
          rect(
            { x, y, width: cardWidth, height: 44 },
            8,
            theme.workspaceSubtle,
            stroked(theme.borderSubtle, 1),
          ),
          svgText(label.toUpperCase(), x + 10, y + 15, {
            size: 9.5,
            weight: 600,
            fill: theme.textMuted,
            room: cardWidth - 20,
          }),
          svgText(value, x + 10, y + 34, { size: 13, weight: 700, fill: theme.textPrimary }),
        ]
      }),
  }
}

/**
 * Draws a day of the grid or a swatch of the legend, which is why the size is a parameter.
 */
const drawDay = (
  x: number,
  y: number,
  size: number,
  day: Parameters<typeof colorOfDay>[0],
  { config, ramp }: Drawing,
): string => {
  const isEmpty = day.level === 0
  // colorOfDay looks up level - 1, so level 0 finds nothing and gets the empty colour. Such a day
  // also gets an outline to stay visible.
  const look = {
    fill: colorOfDay(day, ramp),
    ...(isEmpty && { stroke: ramp.emptyStroke, 'stroke-width': 0.75 }),
  }
  // SVG centres a stroke on the edge, so half of the 0.75 lies outside. The slightly smaller
  // radius of an empty circle keeps its outline about within the cell.
  return config.cellShape === 'circle'
    ? svgElement('circle', {
        cx: x + size / 2,
        cy: y + size / 2,
        r: size / 2 - (isEmpty ? 0.35 : 0),
        ...look,
      })
    : svgElement('rect', { x, y, width: size, height: size, rx: 3, ...look })
}

/**
 * Used when there are several grids, to tell the years apart. The totals start at a fixed 70, so
 * the label has 46 to fit in.
 */
const yearLine = (grid: CalendarGrid, { model, theme }: Drawing): Block => ({
  height: 20,
  draw: (top) => [
    svgText(grid.label, MARGIN, top + 12, { size: 12, weight: 700, fill: theme.textPrimary }),
    svgText(describeYear(grid, model), 70, top + 12, { size: 10.5, weight: 500, fill: theme.textMuted }),
  ],
})

const monthLine = ({ monthLabels }: CalendarGrid, { theme, left }: Drawing): Block => ({
  height: 16,
  draw: (top) =>
    monthLabels.map(({ label, colIndex }) =>
      svgText(label, left + colIndex * PITCH, top + 11, { size: 10, weight: 600, fill: theme.textMuted }),
    ),
})

/**
 * Seven rows take 7 * 16 - 3 = 109. The last grid is recognised by identity, so the grid must be
 * the model's own object and not a copy; it gets less space below than the others.
 */
const days = (grid: CalendarGrid, drawing: Drawing): Block => {
  const { model, config, theme, left } = drawing
  return {
    height: 7 * PITCH - GAP + (grid === model.grids.at(-1) ? 14 : 20),
    // SVG places text by its baseline, and 0.78 of a cell down puts the label about level with its
    // row.
    draw: (top) => [
      ...(config.showWeekdayLabels ? listWeekdayLabels(config.weekStart) : []).map(({ label, row }) =>
        svgText(label, MARGIN, top + row * PITCH + 0.78 * CELL, {
          size: 9.5,
          weight: 500,
          fill: theme.textMuted,
        }),
      ),
      ...grid.cells.map((cell) =>
        drawDay(left + cell.weekCol * PITCH, top + cell.dayRow * PITCH, CELL, cell, drawing),
      ),
    ],
  }
}

const legend = (drawing: Drawing): Block => ({
  height: SWATCH + 8,
  draw: (top) => {
    // Measured from the right edge. At a width of 927 the legend starts at 755, its swatches run
    // from 789 to 865, and the last word starts at 873.
    const left = drawing.width - 172
    const word = (text: string, x: number) =>
      svgText(text, x, top + 0.82 * SWATCH, { size: 10, weight: 500, fill: drawing.theme.textMuted })
    // From empty to the strongest level. Without isNegative these take the colours of the positive
    // levels.
    const swatches = [0, 1, 2, 3, 4].map((level) =>
      drawDay(left + 34 + level * (SWATCH + 4), top, SWATCH, { level }, drawing),
    )
    return [word('Less', left), ...swatches, word('More', left + 118)]
  },
})

/** Every grid of the range, also those that the screen leaves out. There must be at least one. */
export const buildCalendarSvgMarkup = (
  model: CalendarHeatmapResult,
  theme: ChartTheme,
  config: CalendarConfig,
  /** Absent where the title stands above the picture. */
  title: string | undefined,
): SvgPicture => {
  // Weekday labels need a column of 34 before the first day.
  const left = MARGIN + (config.showWeekdayLabels ? 34 : 0)
  // The widest grid decides, so all years fit. For 53 weeks with weekday labels this is 58 + 848 -
  // 3 + 24 = 927. Without grids Math.max would give -Infinity.
  const width = left + Math.max(...model.grids.map(({ weekCount }) => weekCount)) * PITCH - GAP + MARGIN
  const drawing = { model, config, theme, ramp: resolveCalendarRamp(config.colorRamp, theme), left, width }
  // The order here is the order on the picture. A part that is switched off leaves false in its
  // place. An undefined title drops the heading, while an empty one is replaced by the name of the
  // measure.
  const blocks = [
    space(20),
    title !== undefined && heading(title || `${model.measureLabel} Activity Calendar`, drawing),
    period(drawing),
    config.showSummaryStats && figures(drawing),
    ...model.grids.flatMap((grid) => [
      model.grids.length > 1 && yearLine(grid, drawing),
      config.showMonthLabels && monthLine(grid, drawing),
      days(grid, drawing),
    ]),
    config.showLegend && legend(drawing),
    space(14),
  ]
  return stackBlocks(blocks, width, { fill: theme.workspaceBg, rx: 10 })
}
