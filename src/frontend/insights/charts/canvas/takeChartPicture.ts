import type { EChartsType } from 'echarts/core'
import { breakLegend } from '@/shared/insights/engine/chart/breakLegend'
import { firstPart, listParts } from '@/shared/insights/engine/chart/optionParts'

const PIXEL_RATIO = 2
const MARK = 9
const MARK_GAP = 6
const ENTRY_GAP = 14
const LINE_HEIGHT = 18
/** Pixels for the margins and arrows of the legend in the chart. */
const MARGIN = 40
/** What the names get of the height: with more below it, the chart would be a thumbnail on its page. */
const LEGEND_SHARE = 1 / 3

interface LegendEntry {
  name: string
  isOff: boolean
  color: string
  width: number
}

const measureEntry = (context: CanvasRenderingContext2D, name: string): number =>
  MARK + MARK_GAP + context.measureText(name).width + ENTRY_GAP

/** What the chart's legend names: slices or series. */
const listEntries = (chart: EChartsType, context: CanvasRenderingContext2D): LegendEntry[] => {
  const option = chart.getOption()
  const [legend] = listParts(option.legend).filter(({ show, type }) => show !== false && type === 'scroll')
  if (!legend) return []
  const { fontSize, fontFamily, color } = firstPart(legend.textStyle)
  context.font = `${fontSize}px ${fontFamily}`
  context.fillStyle = String(color)
  const series = listParts(option.series)
  const slices = series[0]?.type === 'pie' ? listParts(series[0].data) : undefined
  const listed = Array.isArray(legend.data) && legend.data.length > 0 ? legend.data : undefined
  const selected = firstPart(legend.selected)
  return (slices ?? series).flatMap(({ name }, index) => {
    if (typeof name !== 'string' || listed?.includes(name) === false) return []
    const mark = slices ? { seriesIndex: 0, dataIndex: index } : { seriesIndex: index }
    const isOff = selected[name] === false
    const color = isOff ? legend.inactiveColor : chart.getVisual(mark, 'color')
    return [{ name, isOff, color: String(color), width: measureEntry(context, name) }]
  })
}

/** The names without room are counted at the end. */
const fitLines = (entries: LegendEntry[], context: CanvasRenderingContext2D, room: number, most: number) => {
  for (let count = entries.length; ; count--) {
    const name = `+ ${entries.length - count} more`
    const rest = { name, isOff: false, color: 'transparent', width: measureEntry(context, name) }
    const shown = [...entries.slice(0, count), rest]
    const lines = breakLegend(count < entries.length ? shown : entries, room)
    if (lines.length <= most) return lines
  }
}

const drawLines = (context: CanvasRenderingContext2D, lines: LegendEntry[][], width: number, top: number) => {
  const textColor = context.fillStyle
  context.textBaseline = 'middle'
  for (const [index, line] of lines.entries()) {
    const y = top + (index + 0.5) * LINE_HEIGHT
    let x = (width - line.reduce((sum, entry) => sum + entry.width, -ENTRY_GAP)) / 2
    for (const entry of line) {
      context.fillStyle = entry.color
      context.beginPath()
      context.arc(x + MARK / 2, y, MARK / 2, 0, 2 * Math.PI)
      context.fill()
      if (!entry.isOff) context.fillStyle = textColor
      context.fillText(entry.name, x + MARK + MARK_GAP, y)
      x += entry.width
    }
  }
}

/**
 * A PNG at twice the chart's size, without controls that need a user. All categories are drawn, as there is
 * no zoom slider. A legend that would need arrows is drawn below the chart, in several lines.
 */
export const takeChartPicture = async (chart: EChartsType, background: string): Promise<string> => {
  // Thousands of points are drawn little by little, unless this is off.
  chart.setOption({ progressive: 0 })
  const zooms = listParts(chart.getOption().dataZoom)
  const batch = zooms.map((_, dataZoomIndex) => ({ dataZoomIndex, start: 0, end: 100 }))
  if (batch.length > 0) chart.dispatchAction({ type: 'dataZoom', batch }, { flush: true })
  const take = (...without: string[]) =>
    chart.getDataURL({
      type: 'png',
      pixelRatio: PIXEL_RATIO,
      backgroundColor: background,
      excludeComponents: ['dataZoom', ...without],
    })
  const canvas = document.createElement('canvas')
  const context = canvas.getContext('2d')
  const [width, height] = [chart.getWidth(), chart.getHeight()]
  if (!context) return take()
  const mostLines = Math.ceil((height * LEGEND_SHARE) / LINE_HEIGHT)
  const lines = fitLines(listEntries(chart, context), context, width - MARGIN, mostLines)
  if (lines.length < 2) return take()

  const image = new Image()
  image.src = take('legend')
  const { font, fillStyle } = context
  canvas.width = width * PIXEL_RATIO
  canvas.height = (height + (lines.length + 0.5) * LINE_HEIGHT) * PIXEL_RATIO
  context.fillStyle = background
  context.fillRect(0, 0, canvas.width, canvas.height)
  await image.decode()
  context.drawImage(image, 0, 0)
  context.scale(PIXEL_RATIO, PIXEL_RATIO)
  Object.assign(context, { font, fillStyle })
  drawLines(context, lines, width, height)
  return canvas.toDataURL('image/png')
}
