import { emptyNote, html } from '@/briefcase/elements'
import { dimensionOf, type Filter, labelOf } from '@/briefcase/filters'
import { select, type TileView } from '@/briefcase/tiles/tileView'
import type { BriefcasePayloadTile } from '@/shared/exports/briefcasePayload'
import { OTHER_LABEL } from '@/shared/insights/engine/values/labels'
import { copyOption, type ExportedOption } from './exportedOption'
import { narrowOption } from './narrowOption'
import { themeOption } from './themeOption'
import { type Mark, wordOption } from './wordOption'

interface Chart {
  setOption(option: ExportedOption): void
  on(event: 'click', handler: (mark: Mark) => void): void
  resize(): void
  dispose(): void
}

/** Set up by the script before this one. */
declare const chartLibrary: { init(host: HTMLElement): Chart } | undefined

/** What a click on a mark selects; in a hierarchy its outermost level. "Other" is no value of the data. */
export const filterOfMark = (
  tile: BriefcasePayloadTile,
  { name, seriesName }: Pick<Mark, 'name' | 'seriesName'>,
): Filter | undefined => {
  const { dimensionColumn: field, visualType, crossFilterRows } = tile
  if (!field || name === OTHER_LABEL) return undefined
  const row = crossFilterRows?.find(({ category }) => category === name)
  const value = visualType === 'scatter' ? seriesName : row && labelOf(tile, row, field)
  return value === undefined ? undefined : { ...dimensionOf(tile, field), value }
}

const buildFilteredChartOption = ({ tile, page, theme }: TileView): ExportedOption => {
  const option = copyOption(tile.chartOption ?? {}, theme.adapt)
  // The wheel scrolls the report, also over a chart.
  option.dataZoom &&= option.dataZoom.filter(({ type }) => type !== 'inside')
  themeOption(option, theme)
  narrowOption(option, tile, page.filters)
  wordOption(option, tile.chartWording)
  return option
}

const leastHeight = ({ heightPx = 0, rowSpan }: BriefcasePayloadTile): number =>
  heightPx >= 180 ? Math.min(640, heightPx) : rowSpan === 2 ? 360 : 260

export const renderChartTile = (view: TileView): HTMLElement => {
  if (typeof chartLibrary === 'undefined') return emptyNote('Chart runtime unavailable.')
  const canvasBox = html('div', '')
  view.onMount(() => {
    const chart = chartLibrary.init(canvasBox)
    chart.setOption(buildFilteredChartOption(view))
    chart.on('click', (mark) => {
      const filter = view.isSource && filterOfMark(view.tile, mark)
      // The next drawing ends this chart, which is still busy with the click.
      if (filter) queueMicrotask(() => select(view, filter))
    })
    let isFirstReport = true
    const observer = new ResizeObserver(() => {
      if (!isFirstReport) chart.resize()
      isFirstReport = false
    })
    observer.observe(canvasBox)
    return () => {
      observer.disconnect()
      chart.dispose()
    }
  })
  return html('div', { class: 'bf-chart-host', style: `min-height: ${leastHeight(view.tile)}px` }, canvasBox)
}
