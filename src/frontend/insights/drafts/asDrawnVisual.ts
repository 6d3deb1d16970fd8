/*
 * Replaces a suggested chart that can't be drawn here with bars, or with a line over dates, built
 * from the same fields. A suggestion that can be drawn is returned as it is, unless it is a pivot
 * without an x field.
 */
import { isHere } from '@/frontend/shell/coming'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { countRows } from '@/shared/insights/recognition/countRows'
import { pickBestDateBucket } from '@/shared/insights/recognition/pickBestDateBucket'
import type { StarterInsight } from '@/shared/insights/recognition/showMeRecommendation'

/** The places that make the fewest groups, but more than one. */
const findPlaces = (fields: ClassifiedField[]): ClassifiedField | undefined =>
  fields
    .filter(({ geoRole, stats }) => ['country', 'state', 'city'].includes(geoRole) && stats.distinctCount > 1)
    .toSorted((a, b) => a.stats.distinctCount - b.stats.distinctCount)[0]

/**
 * Prefers places to an x field that can't tell groups apart: with one country, 5 states and 40
 * cities, a chart by country becomes one by state. Without such places the x field stays, if there
 * is one.
 */
const findCategory = (
  { visualType, encoding }: StarterInsight,
  fields: ClassifiedField[],
): ClassifiedField | undefined => {
  const own = fields.find(({ name }) => name === encoding.x?.field)
  const saysLittle = visualType === 'geo_points' || (own?.kind === 'geo' && own.stats.distinctCount === 1)
  return (saysLittle && findPlaces(fields)) || own
}

/** For a visual that only the next version draws, bars of the same fields stand in; for dates alone, a line. */
export const asDrawnVisual = (starter: StarterInsight, fields: ClassifiedField[]): StarterInsight => {
  const isEmptyPivot = starter.visualType === 'pivot_grid' && !starter.encoding.x
  if (isHere(starter.visualType) && !isEmptyPivot) return starter
  const category = findCategory(starter, fields)
  if (category) {
    // Only the first measure is kept; without one, the bars count rows.
    const [measure = countRows(category.name)] = starter.encoding.y
    // Up to 8 distinct values stand as upright bars; from 9 on they lie down.
    return {
      visualType: category.stats.distinctCount > 8 ? 'horizontal_bar' : 'bar',
      encoding: {
        x: { field: category.name },
        y: [measure],
        sortBy: { target: 'y', direction: 'desc' },
        showLegend: false,
      },
      title: `${measure.alias ?? measure.field} by ${category.name}`,
    }
  }
  const date = fields.find(({ kind }) => kind === 'date')
  // With neither a category nor a date, an empty pivot stays as it is.
  if (!date) return isEmptyPivot ? starter : { ...starter, visualType: 'bar' }
  return {
    visualType: 'line',
    encoding: { x: { field: date.name, dateBucket: pickBestDateBucket(date) }, y: [countRows(date.name)] },
    title: `Count over ${date.name}`,
  }
}
