import type { DonutTotal } from '@/shared/insights/engine/chart/fitShownSlices'

/** An option of the window's charts after its journey as JSON: the parts that a report reads or changes. */
export interface ExportedOption {
  backgroundColor?: string
  color?: string[]
  textStyle?: Style
  tooltip?: Style
  progressiveThreshold?: number
  title: Title[]
  legend?: Style & {
    data?: string[]
    selectedMode?: boolean
    selected?: Record<string, boolean>
    textStyle?: Style
  }
  dataZoom?: (Style & { startValue?: number; endValue?: number })[]
  xAxis: Axis[]
  yAxis: Axis[]
  series: Series[]
}

type Style = Record<string, unknown>

interface Title {
  show?: boolean
  text?: string
  /** Of the figure in the middle of a donut. */
  total?: DonutTotal
  textStyle?: Style
  subtextStyle?: Style
}

export interface Axis {
  type?: string
  /** Of a category axis. A second one holds the parents of a hierarchy. */
  data?: string[]
  axisLabel?: Style
  axisLine?: { lineStyle?: Style }
  splitLine?: { lineStyle?: Style }
  nameTextStyle?: Style
}

export interface Series {
  name: string
  type: string
  stack?: string
  showSymbol?: boolean
  padAngle?: number
  itemStyle?: Style & { color?: string }
  label?: Style
  labelLine?: Style
  emphasis?: { itemStyle?: Style }
  emptyCircleStyle?: Style
  data: Item[]
}

export type Item = number | null | number[] | StyledItem

interface StyledItem {
  name?: string
  value: number | null | number[]
  itemStyle?: Style
}

export const isStyled = (item: Item | undefined): item is StyledItem =>
  typeof item === 'object' && item !== null && !Array.isArray(item)

const COLOR_KEYS = new Set(['color', 'borderColor', 'fillerColor'])

/** A copy to work on, with each colour adapted, and with lists where the library takes one part or several. */
export const copyOption = (
  option: Record<string, unknown>,
  adapt: (color: string) => string,
): ExportedOption => {
  const copy = JSON.parse(JSON.stringify(option), (key, value) => {
    if (!COLOR_KEYS.has(key)) return value
    if (Array.isArray(value)) return value.map(adapt)
    return typeof value === 'string' ? adapt(value) : value
  })
  for (const part of ['title', 'xAxis', 'yAxis', 'series']) copy[part] = [copy[part] ?? []].flat()
  return copy
}

export const categoryAxesOf = ({ xAxis, yAxis }: ExportedOption): Axis[] =>
  [...xAxis, ...yAxis].filter(({ type }) => type === 'category')
