import { type Filters, followedSelection, narrowRows } from '@/briefcase/filters'
import type { BriefcasePayloadTile } from '@/shared/exports/briefcasePayload'
import type { BriefcaseCrossFilterRow } from '@/shared/exports/briefcaseTile'
import { totalOf, writeTotal } from '@/shared/insights/engine/chart/fitShownSlices'
import { LEVEL_SEPARATOR, placeParentLabels } from '@/shared/insights/engine/chart/levelLabels'
import { nameInLegend } from '@/shared/insights/engine/chart/nameInLegend'
import { isPieOrDonut } from '@/shared/insights/visualType'
import { categoryAxesOf, type ExportedOption, type Item, isStyled, type Series } from './exportedOption'

const narrowSlices = (option: ExportedOption, rows: BriefcaseCrossFilterRow[]): void => {
  const [pie] = option.series
  if (!pie) return
  const exported = new Map(pie.data.filter(isStyled).map((slice) => [slice.name, slice]))
  const shown = rows.filter(({ value }) => value > 0)
  const taken = new Set(shown.map(({ category }) => exported.get(category)?.itemStyle?.color))
  const free = option.color?.filter((color) => !taken.has(color)) ?? []
  pie.data = shown.map(({ category, value }) => {
    // What was in "Other" has no colour of its own yet.
    const look = exported.get(category) ?? { itemStyle: { color: free.shift() } }
    return { ...look, name: category, value }
  })
  // The gap between slices would cut a notch into a full circle.
  if (shown.length === 1) pie.padAngle = 0
  for (const title of option.title) {
    if (title.total) {
      title.total.value = totalOf(shown, title.total)
      title.text = writeTotal(title.total)
    }
    // The other titles describe all slices, also the hidden ones.
    else title.show = false
  }
  const names = shown.map(({ category }) => category)
  if (option.legend) Object.assign(option.legend, nameInLegend(names))
}

/** As in the window, one series alone has no legend, and shows even if it was switched off there. */
const narrowSeries = (option: ExportedOption, series: Series[]): void => {
  option.series = series
  if (series.length === 1) delete option.legend
}

const narrowCategories = (option: ExportedOption, rows: BriefcaseCrossFilterRow[]): void => {
  const [axis, parentAxis] = categoryAxesOf(option)
  if (!axis) return
  const exportedPlaces = new Map(axis.data?.map((category, place) => [category, place]))
  const categories = [...new Set(rows.map(({ category }) => category))]
  const narrowed = option.series.flatMap((series) => {
    const own = rows.filter((row) => (row.series ?? series.name) === series.name)
    if (own.length === 0) return []
    const values = new Map(own.map(({ category, value }) => [category, value]))
    const data = categories.map((category): Item => {
      const value = values.get(category) ?? null
      const exported = series.data[exportedPlaces.get(category) ?? -1]
      return isStyled(exported) ? { ...exported, value } : value
    })
    // A line of one point can't be seen without its symbol.
    return { ...series, data, ...(own.length === 1 && { showSymbol: true }) }
  })
  narrowSeries(option, narrowed)
  axis.data = categories
  if (parentAxis) parentAxis.data = placeParentLabels(categories.map((name) => name.split(LEVEL_SEPARATOR)))
  if (categories.length === 1) {
    axis.axisLabel = { ...axis.axisLabel, rotate: 0 }
    delete option.dataZoom
  }
  for (const zoom of option.dataZoom ?? []) {
    delete zoom.startValue
    delete zoom.endValue
  }
}

/** Leaves the marks that pass the filters, each with the value, the colour and the order that it had. */
export const narrowOption = (option: ExportedOption, tile: BriefcasePayloadTile, filters: Filters): void => {
  if (tile.visualType === 'scatter') {
    // Its one dimension is the colour, and each colour is a series.
    const selected = followedSelection(tile, filters)
    if (selected !== undefined)
      narrowSeries(
        option,
        option.series.filter(({ name }) => name === selected),
      )
    return
  }
  const rows = narrowRows(tile, filters)
  if (!rows) return
  if (isPieOrDonut(tile.visualType)) narrowSlices(option, rows)
  else narrowCategories(option, rows)
}
