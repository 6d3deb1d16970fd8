import { isHere } from '@/frontend/app/coming'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import type { StarterInsight } from '@/shared/insights/recognition/showMeRecommendation'

/** The places that make the fewest groups. */
const findPlace = (fields: ClassifiedField[]): ClassifiedField | undefined =>
  fields
    .filter(({ geoRole, stats }) => ['country', 'state', 'city'].includes(geoRole) && stats.distinctCount > 1)
    .toSorted((a, b) => a.stats.distinctCount - b.stats.distinctCount)[0]

/** For a visual that only the next version draws, bars of the same fields stand in. */
export const asDrawnVisual = (starter: StarterInsight, fields: ClassifiedField[]): StarterInsight => {
  if (isHere(starter.visualType)) return starter
  const { x, y } = starter.encoding
  const place = starter.visualType === 'geo_points' ? findPlace(fields) : undefined
  const category = place ?? fields.find(({ name }) => name === x?.field)
  if (!category) return { ...starter, visualType: 'bar' }
  const [measure = { field: category.name, aggregation: 'COUNT', alias: 'Count' }] = y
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
