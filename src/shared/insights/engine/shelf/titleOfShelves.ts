/*
 * Writes a title from an insight's shelves: the measures first, then what they are split by. The
 * groups and the measures' wording are worked out once, and the switch then joins them as suits
 * the visual type. Types without a case of their own take the default, which says "over" for a
 * timeline and "by" otherwise.
 */
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { isPieOrDonut, type VisualType } from '@/shared/insights/visualType'
import { getEffectiveXLevels, getPivotShelves } from './effectiveLevels'
import { formatShelfLabel } from './formatShelfLabel'
import type { Shelves } from './hasNoFields'

/** Takes the place of "Count" in a title when only rows are counted. */
const COUNTED: Partial<Record<VisualType, string>> = { geo_region: 'Distribution', pivot_grid: 'Summary' }

/**
 * A sum goes without saying: SUM of Revenue becomes "Revenue", while an average stays
 * "AVG(Revenue)".
 */
const nameMeasure = (item: ShelfItem): string =>
  formatShelfLabel(item.aggregation === 'SUM' ? { ...item, aggregation: undefined } : item)

/**
 * The set names a field once when it fills several levels, such as a date by year and then by
 * month.
 */
const nameGroups = (items: ShelfItem[]): string =>
  [...new Set(items.map(({ field, alias }) => alias?.trim() || field))].join(' and ')

/**
 * The outermost level alone decides, and a missing bucket counts as raw.
 */
const isTimeline = (visualType: VisualType, [outermost]: ShelfItem[]): boolean =>
  visualType === 'calendar' || (outermost?.dateBucket ?? 'raw') !== 'raw'

/** A map keeps the shelves of the chart before it, but draws its own places. */
const getGroups = ({ visualType, encoding, mapConfig }: Shelves): ShelfItem[] =>
  visualType === 'geo_region' && mapConfig?.locationField
    ? [{ field: mapConfig.locationField }]
    : getEffectiveXLevels(encoding)

/** Scorecards have no shelves in the encoding. */
const nameScorecard = ({ scorecardConfig }: Shelves): string => {
  const { metricField, actualField } = scorecardConfig?.singleQueryBindings ?? {}
  return scorecardConfig?.mode === 'single_query' && metricField && actualField
    ? `${actualField} by ${metricField}`
    : 'Executive Scorecard'
}

/** The name of an insight for which nobody has typed one. */
export const titleOfShelves = (shelves: Shelves): string => {
  const { visualType, encoding } = shelves
  const { x, y, color } = encoding
  const levels = getGroups(shelves)
  // A pivot shows the first measure alone.
  const shown = visualType === 'pivot_grid' ? y.slice(0, 1) : y
  // An empty list passes too, so a chart without measures is titled as a count. A count with
  // another alias is named like other measures.
  const isCount = shown.every(({ aggregation, alias }) => aggregation === 'COUNT' && alias === 'Count')
  const measures = isCount ? (COUNTED[visualType] ?? 'Count') : shown.map(nameMeasure).join(', ')
  const by = (groups: ShelfItem[]) => (groups.length > 0 ? `${measures} by ${nameGroups(groups)}` : measures)
  switch (visualType) {
    case 'scorecard':
      return nameScorecard(shelves)
    case 'geo_points':
      return isCount ? 'Geographic Pin Map' : `${measures} by Location`
    case 'kpi':
      // The first measure alone decides on "Total", which stands in for the SUM that was dropped
      // from its name.
      return y[0]?.aggregation === 'SUM' ? `Total ${measures}` : measures
    case 'scatter':
      return x ? `${measures} vs ${nameGroups([x])}` : measures
    case 'pivot_grid': {
      const { rows, columns } = getPivotShelves(encoding)
      // Counted rows by Region with Product in columns give "Summary by Region and Product".
      const groups = [...rows, ...columns]
      return groups.length > 0 || !isCount ? by(groups) : 'Summary Table'
    }
    case 'decomp':
      // Deeper levels of the hierarchy stay out of this title.
      return by(levels.slice(0, 1))
    default: {
      const colors = color && !isPieOrDonut(visualType) ? [color] : []
      if (levels.length === 0 || !isTimeline(visualType, levels)) return by([...levels, ...colors])
      // Revenue by month of Date, coloured by Region, gives "Revenue over Date by Region".
      const over = `${measures} over ${nameGroups(levels)}`
      return colors.length > 0 ? `${over} by ${nameGroups(colors)}` : over
    }
  }
}
