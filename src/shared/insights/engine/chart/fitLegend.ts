import { isRecord } from '@/shared/isRecord'
import { breakLegend } from './breakLegend'
import { changeParts, type Fit, firstPart, listParts, type Part } from './optionParts'
import { tellApart } from './tellApart'

/** In pixels: an entry without its name, the legend's margins, and each line after the first. */
const BESIDE_NAME = 22
const MARGINS = 26
const LINE = 19
/** In pixels, around the lines below a pie. */
const BESIDE_LINES = 9
/** Of the chart's height. The library fails to draw a pie without any room. */
const LEAST_FOR_PIE = 0.2
/** Of the pixels beside a name, those before the next entry. The last of a line needs none. */
const GAP = 8
/** Names shorter than this can't be read. */
const LEAST_NAME = 56
/** As a share of the chart's height. */
const MOST_FOR_LINES = 0.3

/** Pixels for a paged legend's arrows and margins, without its entries and page number. */
const BESIDE_ENTRIES = 56
/** The library reserves the width of this text for the page number. */
const LONGEST_PAGE_NUMBER = 'xx/xx'
const LONGEST_PAGED_NAME = 140

interface Layout {
  type: 'plain' | 'scroll'
  lines: number
  /** What each name is cut to; null when all fit. */
  nameWidth: number | null
}

/** All names in as many lines as there is room for. In columns, cut names leave room for more of them. */
const layLines = (widths: number[], room: number, most: number): Layout | undefined => {
  const mostLines = Math.floor(most / LINE) + 1
  const entries = widths.map((width) => ({ width: width + BESIDE_NAME }))
  const { length: lines } = breakLegend(entries, room)
  if (lines <= mostLines && entries.every(({ width }) => width <= room))
    return { type: 'plain', lines, nameWidth: null }
  const columns = Math.ceil(widths.length / mostLines)
  const nameWidth = Math.floor(room / columns) - BESIDE_NAME
  return nameWidth < LEAST_NAME
    ? undefined
    : { type: 'plain', lines: Math.ceil(widths.length / columns), nameWidth }
}

/** The library may end a legend's page within a name. Entries of equal width fill each page exactly. */
const layPages = (widths: number[], room: number): Layout => {
  const widest = Math.min(LONGEST_PAGED_NAME, Math.max(...widths)) + BESIDE_NAME
  const perPage = Math.max(1, Math.floor(0.05 + room / widest))
  return { type: 'scroll', lines: 1, nameWidth: room / perPage - BESIDE_NAME }
}

const lower = (box: Part, by: number): Part => ({ ...box, top: Number(box.top) + by })

/** The slices, and the figure in the middle of a donut, whose place is a share of the height. */
const raisePie = ({ series, title }: Part, by: number, height: number): Part => ({
  series: changeParts(series, (pie) => ({ ...pie, bottom: by })),
  title: changeParts(title, (one) =>
    String(one.top).endsWith('%')
      ? { ...one, top: `${(Number.parseFloat(String(one.top)) * (height - by)) / height}%` }
      : one,
  ),
})

const lowerGrid = ({ grid }: Part, by: number): Part => ({
  grid: changeParts(grid, (one) => ({
    ...lower(one, by),
    ...(isRecord(one.outerBounds) && { outerBounds: lower(one.outerBounds, by) }),
  })),
})

/**
 * Only the legend says which colour is whose, so it shows all names: in several lines if needed, for which the
 * marks make room, and with the ends or middles of long names cut. Only if that doesn't do, it turns pages.
 * Returns the parts of the option that change with the chart's size.
 */
export const fitLegend: Fit = (option, { width, height }, measure) => {
  const { legend } = option
  // A map's legend has a box of its own.
  if (!isRecord(legend) || legend.show === false || legend.id === 'groups') return {}
  const series = listParts(option.series)
  const names = (Array.isArray(legend.data) ? legend.data : series.map(({ name }) => name)).map(String)
  const widths = names.map(measure)
  const isPie = series[0]?.type === 'pie'
  // A pie in a narrow chart leaves some of the height unused.
  const most = isPie ? height - (1 - MOST_FOR_LINES) * Math.min(width, height) : height * MOST_FOR_LINES
  const { type, lines, nameWidth } =
    layLines(widths, width - MARGINS + GAP, most) ??
    layPages(widths, width - BESIDE_ENTRIES - measure(LONGEST_PAGE_NUMBER))
  return {
    legend: {
      ...legend,
      type,
      width: width - MARGINS,
      formatter: nameWidth && tellApart(names, nameWidth, measure),
      // The library keeps the full width of a short text only if the text has a background.
      textStyle: {
        ...firstPart(legend.textStyle),
        width: nameWidth,
        overflow: 'truncate',
        backgroundColor: 'transparent',
      },
    },
    // The grid has room for the first line.
    ...(isPie
      ? raisePie(option, Math.min(BESIDE_LINES + lines * LINE, height * (1 - LEAST_FOR_PIE)), height)
      : lowerGrid(option, Math.max(0, lines - 1) * LINE)),
  }
}
