import { emptyNote, html } from '@/briefcase/elements'
import { dimensionOf, type Filter, labelOf } from '@/briefcase/filters'
import { select, type TileView } from '@/briefcase/tiles/tileView'
import type { BriefcasePayloadTile } from '@/shared/exports/briefcasePayload'
import { fitCategoryLabels } from '@/shared/insights/engine/chart/fitCategoryLabels'
import { fitDataLabels } from '@/shared/insights/engine/chart/fitDataLabels'
import { fitLegend } from '@/shared/insights/engine/chart/fitLegend'
import { fitShownSlices } from '@/shared/insights/engine/chart/fitShownSlices'
import { fitSlices } from '@/shared/insights/engine/chart/fitSlices'
import { fitSteps } from '@/shared/insights/engine/chart/fitSteps'
import type { Part } from '@/shared/insights/engine/chart/optionParts'
import { categoryAxesOf, copyOption, type ExportedOption } from './exportedOption'
import { narrowOption } from './narrowOption'
import { themeOption } from './themeOption'
import { type Mark, wordOption } from './wordOption'

interface Chart {
  setOption(option: object, replaces: boolean): void
  on(event: 'click', handler: (mark: Mark) => void): void
  on(event: 'legendselectchanged', handler: (change: { selected: Record<string, boolean> }) => void): void
  resize(): void
}

/** Set up by the script before this one. */
declare const chartLibrary: { init(host: HTMLElement): Chart } | undefined

/** The filter that a click on a mark sets; in a hierarchy, on its outermost level. The rest has no row and sets none. */
export const filterOfMark = (
  tile: BriefcasePayloadTile,
  { name, seriesName }: Pick<Mark, 'name' | 'seriesName'>,
): Filter | undefined => {
  const { dimensionColumn: field, visualType, crossFilterRows } = tile
  if (!field) return undefined
  const row = crossFilterRows?.find(({ category }) => category === name)
  const value = visualType === 'scatter' ? seriesName : row && labelOf(tile, row, field)
  return value === undefined ? undefined : { ...dimensionOf(tile, field), value }
}

const buildFilteredChartOption = ({ tile, page, theme }: TileView): ExportedOption => {
  const option = copyOption(tile.chartOption ?? {}, theme.adapt)
  // The wheel scrolls the report, also over a chart.
  option.dataZoom &&= page.isPrinted ? undefined : option.dataZoom.filter(({ type }) => type !== 'inside')
  // The printer doesn't wait for points that are drawn little by little.
  option.progressiveThreshold = Number.POSITIVE_INFINITY
  themeOption(option, theme)
  narrowOption(option, tile, page.filters)
  wordOption(option, tile.chartWording)
  return option
}

const leastHeight = ({ heightPx = 0, rowSpan }: BriefcasePayloadTile): number =>
  heightPx >= 180 ? Math.min(640, heightPx) : rowSpan === 2 ? 360 : 260

const measureIn = ({ fontSize, fontFamily }: Record<string, unknown> = {}) => {
  const context = document.createElement('canvas').getContext('2d')
  if (context) context.font = `${fontSize}px ${fontFamily}`
  return (text: string): number => context?.measureText(text).width ?? 0
}

/** The parts of a chart that depend on the size of its box. */
const fitToBox = (option: ExportedOption, { clientWidth: width, clientHeight: height }: HTMLElement) => {
  const size = { width, height }
  const measureName = measureIn(categoryAxesOf(option)[0]?.axisLabel)
  // Each finds the room that the ones before have left.
  const steps: ((whole: Part) => Part)[] = [
    (whole) => fitLegend(whole, size, measureIn(option.legend?.textStyle)),
    (whole) => fitCategoryLabels(whole, size, measureName),
    (whole) => fitSteps(whole, size, measureName),
    (whole) => fitDataLabels(whole, size),
    fitShownSlices,
    (whole) => fitSlices(whole, size, measureIn(option.series[0]?.label)),
  ]
  const fitted: Part = {}
  for (const step of steps) Object.assign(fitted, step({ ...option, ...fitted }))
  return fitted
}

/** Charts are kept when the page is redrawn: making them anew for every filter would be slow. */
interface KeptChart {
  box: HTMLElement
  /** To be called once the box is in the page. */
  show: (view: TileView) => void
}

const keptCharts = new WeakMap<BriefcasePayloadTile, KeptChart>()

const keepChart = (init: (host: HTMLElement) => Chart): KeptChart => {
  const box = html('div')
  let chart: Chart | undefined
  let shown: { view: TileView; option: ExportedOption; optionText: string } | undefined
  /** What the reader has switched off or on in the legend. Each filter and theme makes the option anew. */
  const switched: Record<string, boolean> = {}

  const fitOption = (option: ExportedOption) => {
    const { legend } = option
    if (legend && legend.selectedMode !== false) legend.selected = { ...legend.selected, ...switched }
    return fitToBox(option, box)
  }

  const create = (): Chart => {
    const created = init(box)
    created.on('click', (mark) => {
      const view = shown?.view
      const filter = view?.isSource && filterOfMark(view.tile, mark)
      // Selecting redraws the page, and the chart can't take a new option while it handles the click.
      if (view && filter) queueMicrotask(() => select(view, filter))
    })
    created.on('legendselectchanged', ({ selected }) => {
      Object.assign(switched, selected)
      // The labels of the other series may have more room now.
      if (shown) created.setOption(fitOption(shown.option), false)
    })
    let isFirstReport = true
    new ResizeObserver(() => {
      if (!isFirstReport) {
        created.resize()
        if (shown) created.setOption(fitOption(shown.option), false)
      }
      isFirstReport = false
    }).observe(box)
    return created
  }

  const show = (view: TileView) => {
    const option = buildFilteredChartOption(view)
    const optionText = JSON.stringify(option)
    chart ??= create()
    if (optionText !== shown?.optionText) chart.setOption({ ...option, ...fitOption(option) }, true)
    shown = { view, option, optionText }
  }
  return { box, show }
}

export const renderChartTile = (view: TileView): HTMLElement => {
  if (!view.tile.chartOption) return emptyNote('No visual data embedded.')
  if (typeof chartLibrary === 'undefined') return emptyNote('Chart runtime unavailable.')
  const kept = keptCharts.get(view.tile) ?? keepChart(chartLibrary.init)
  keptCharts.set(view.tile, kept)
  view.onMount(() => void kept.show(view))
  return html('div.bf-chart-host', { style: `min-height: ${leastHeight(view.tile)}px` }, kept.box)
}
