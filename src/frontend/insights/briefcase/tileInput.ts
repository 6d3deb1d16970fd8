import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import type { ShownVisual } from '@/frontend/insights/exports/shownVisual'
import type { BriefcaseDimension, BriefcaseSelection } from '@/shared/exports/briefcaseTile'
import type { ExportSummaryTable } from '@/shared/exports/insightExport'

const MAX_SELECTABLE_VALUES = 100

/** A visual together with the map pictures, which only the window can draw. */
export interface BriefcaseTileInput extends ShownVisual {
  map?: { light: string | undefined; dark: string | undefined; table: ExportSummaryTable | undefined }
}

export interface TileSetting {
  theme: ChartTheme
  /** False leaves out of the file what only filters need. */
  isFilterable: boolean
}

/** How a tile is selected: by the values of its first dimension. */
export const describeSelection = (dimensions: BriefcaseDimension[], values: string[]): BriefcaseSelection => {
  const [first] = dimensions
  if (!first) return {}
  const dateBuckets = dimensions
    .filter(({ field }, place) => dimensions.findIndex((other) => other.field === field) === place)
    .flatMap(({ field, dateBucket = 'raw' }) => (dateBucket === 'raw' ? [] : { field, dateBucket }))
  return {
    dimensionColumn: first.field,
    crossFilterValues: [...new Set(values)].slice(0, MAX_SELECTABLE_VALUES),
    ...(dateBuckets.length > 0 && { dateBuckets }),
  }
}
