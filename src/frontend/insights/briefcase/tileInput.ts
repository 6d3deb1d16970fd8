import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import type { VisualData } from '@/frontend/insights/exports/visualSummaries'
import type {
  BriefcaseDimension,
  BriefcaseSelection,
  BriefcaseTileFrame,
} from '@/shared/exports/briefcaseTile'
import type { ExportSummaryTable } from '@/shared/exports/insightExport'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import type { ScorecardSources } from '@/shared/insights/engine/scorecard/sourcePlan'
import type { InsightDefinition } from '@/shared/insights/insightDefinition'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import type { InsightVisualType } from '@/shared/insights/visualType'

const MAX_SELECTABLE_VALUES = 100

/** One visual as the window shows it. */
export interface BriefcaseTileInput
  extends VisualData,
    Pick<InsightDefinition, 'decompConfig' | 'calendarConfig' | 'scorecardConfig'> {
  frame: BriefcaseTileFrame
  visualType: InsightVisualType
  classifiedFields?: ClassifiedField[]
  rowsTruncated?: boolean
  /** Its rows failed to load, or are still on their way. */
  isUnread?: boolean
  scorecardSources?: ScorecardSources
  /** A scorecard narrows the sources of its metrics by them. */
  crossFilters?: CrossFilter[]
  geoDataUrl?: string | null
  geoSummaryTable?: ExportSummaryTable | null
}

export interface TileSetting {
  theme: ChartTheme
  /** Without it nothing goes into the file that only filters would need. */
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
