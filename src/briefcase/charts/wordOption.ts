/*
 * Puts formatter functions into a chart option, since functions don't survive JSON. The type of
 * the first series picks one of three wordings. Each of them sets the label formatters on the
 * option as it runs and returns the tooltip formatter, which wordOption then stores. Numbers go
 * through one helper, so that axes, labels and tooltips share the format and scale of their
 * measure.
 */
import { html } from '@/briefcase/elements'
import type { BriefcaseChartWording, BriefcaseMeasure } from '@/shared/exports/briefcaseBlocks'
import { LEVEL_SEPARATOR } from '@/shared/insights/engine/chart/levelLabels'
import { namePeriod } from '@/shared/insights/namePeriod'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import { type Axis, categoryAxesOf, type ExportedOption, type Series } from './exportedOption'

/** A mark as the charting library describes it. */
export interface Mark<Value = number | null | undefined> {
  name: string
  seriesName: string
  value: Value
  color?: string
  percent?: number
}

type TipRow = [label: string, value: string, color?: string]

const write = (
  value: number | null | undefined,
  measure: BriefcaseMeasure | undefined,
  compactAxis = false,
) => formatInsightNumber(value, measure?.format, { scale: measure?.scale, compactAxis })

/**
 * Names from the data go in as text nodes, so markup in them is shown and not interpreted. A row
 * without a colour, such as a total, gets no dot.
 */
const renderTip = (heading: string, rows: TipRow[]): HTMLElement =>
  html(
    'div.bf-chart-tip',
    heading && html('strong', heading),
    ...rows.map(([label, value, color]) => {
      const dot = html('i')
      dot.style.backgroundColor = color ?? ''
      return html('div', color && dot, html('span', label), html('b', value))
    }),
  )

/**
 * The other label settings are kept, so this can run before or after theming.
 */
const setAxisLabels = <Value>(axis: Axis | undefined, formatter: (value: Value) => string): void => {
  if (axis) axis.axisLabel = { ...axis.axisLabel, formatter }
}

const setDataLabels = <Value>(series: Series, formatter: (mark: Mark<Value>) => string): void => {
  series.label = { ...series.label, formatter }
}

/**
 * The label rounds the share to a whole percent and the tooltip gives one decimal: 33.333 reads as
 * 33% and 33.3%.
 */
const wordPie = (option: ExportedOption, { measures: [measure] }: BriefcaseChartWording) => {
  for (const series of option.series)
    setDataLabels(series, ({ name, percent = 0 }) => `${name} (${Math.round(percent)}%)`)
  return ({ name, seriesName, value, percent = 0, color }: Mark) =>
    renderTip(name, [[seriesName, `${write(value, measure)} (${percent.toFixed(1)}%)`, color]])
}

/**
 * A point's value is a list in the order of the measures: x, then y, then any further ones. Labels
 * show y alone, while the tooltip pairs every measure with the value at its index.
 */
const wordScatter = (option: ExportedOption, { measures }: BriefcaseChartWording) => {
  const [x, y] = measures
  setAxisLabels(option.xAxis[0], (value: number) => write(value, x, true))
  setAxisLabels(option.yAxis[0], (value: number) => write(value, y, true))
  for (const series of option.series) setDataLabels<number[]>(series, ({ value }) => write(value[1], y, true))
  return ({ seriesName, value }: Mark<number[]>) =>
    renderTip(
      seriesName,
      measures.map((measure, index) => [measure.name, write(value[index], measure)]),
    )
}

const wordCartesian = (
  option: ExportedOption,
  { measures, isPercent, isCalendar }: BriefcaseChartWording,
) => {
  // Series are matched to measures by name. A series whose name is no measure is written without a
  // format or scale.
  const byName = new Map(measures.map((measure) => [measure.name, measure]))
  const writeShort = (value: number, measure: BriefcaseMeasure | undefined) =>
    isPercent ? `${Math.round(value)}%` : write(value, measure, true)

  const [axis, parentAxis] = categoryAxesOf(option)
  const nameCategory = (category: string) => (isCalendar ? namePeriod(category) : category)
  // With a parent axis, a category is a path of levels and only its last part is shown, as the
  // parents have their own axis. Otherwise the category is named as a period if the chart is a
  // calendar.
  setAxisLabels(
    axis,
    parentAxis ? (name: string) => name.split(LEVEL_SEPARATOR).at(-1) ?? name : nameCategory,
  )
  const valueAxis = [...option.xAxis, ...option.yAxis].find(({ type }) => type === 'value')
  setAxisLabels(valueAxis, (value: number) => writeShort(value, measures[0]))
  for (const series of option.series) {
    // Null and zero get no label, except for zero on a line, where the point is a reading like the
    // others.
    setDataLabels(series, ({ value }: Mark) =>
      value || (value === 0 && series.type === 'line') ? writeShort(value, byName.get(series.name)) : '',
    )
  }

  // A total makes sense only for several series that are all stacked. Stacks of shares get none.
  const hasTotal = !isPercent && option.series.length > 1 && option.series.every(({ stack }) => stack)
  return (marks: Mark[]) => {
    const rows = marks.map(({ seriesName, value, color }): TipRow => {
      const isShare = isPercent && typeof value === 'number'
      return [seriesName, isShare ? `${value.toFixed(1)}%` : write(value, byName.get(seriesName)), color]
    })
    // Gaps count as zero: 4, null and 3 give 7.
    const total = marks.reduce((sum, { value }) => sum + (value ?? 0), 0)
    if (hasTotal) rows.push(['Total', write(total, measures[0])])
    return renderTip(nameCategory(marks[0]?.name ?? ''), rows)
  }
}

/** Gives axes, labels and the tooltip back the texts that they have in the window. */
export const wordOption = (
  option: ExportedOption,
  wording: BriefcaseChartWording = { measures: [] },
): void => {
  // An option without series has no type and is worded as a chart with axes.
  const type = option.series[0]?.type
  const word = type === 'pie' ? wordPie : type === 'scatter' ? wordScatter : wordCartesian
  option.tooltip = { ...option.tooltip, formatter: word(option, wording) }
}
