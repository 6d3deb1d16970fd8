import type { RowValues } from '@/shared/data/cellValue'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightSource } from '@/shared/insights/insightSource'
import { autoBuildInitialEncoding } from '@/shared/insights/recognition/autoBuildInitialEncoding'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { ID_LIKE_RE, tokenizeFieldName } from '@/shared/insights/recognition/fieldNames'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import { buildStarterCalendarConfig } from '@/shared/insights/starters/buildStarterCalendarConfig'
import { buildStarterDecompConfig } from '@/shared/insights/starters/buildStarterDecompConfig'
import { buildStarterScorecardConfig } from '@/shared/insights/starters/buildStarterScorecardConfig'
import { asDrawnVisual } from './asDrawnVisual'
import { buildStarterPivotEncoding } from './buildStarterPivotEncoding'
import { getBasemap } from './getBasemap'
import type { KeptVisual } from './keptVisual'
import type { VisualContext } from './switchVisualType'

const nameOf = (source: InsightSource): string => {
  if (source.kind === 'table') return source.tableName
  return (source.kind === 'saved_query' ? source.nameSnapshot : source.title) ?? ''
}

/**
 * Of equals the first is charted, so the order matters. "Monthly Revenue Trend" is about its revenue, whichever
 * figure stands first in its columns; and the fewer values a key has, the more its groups say.
 */
const putTellingFieldsFirst = (source: InsightSource, fields: ClassifiedField[]): ClassifiedField[] => {
  const words = new Set(tokenizeFieldName(nameOf(source)))
  const rate = ({ kind, name, stats }: ClassifiedField): number => {
    if (kind === 'measure') return tokenizeFieldName(name).filter((word) => words.has(word)).length
    return ID_LIKE_RE.test(name) ? -stats.distinctCount : 0
  }
  return fields.toSorted((a, b) => rate(b) - rate(a))
}

type FirstVisual = Pick<
  InsightRecord,
  'visualType' | 'encoding' | 'mapConfig' | 'decompConfig' | 'calendarConfig' | 'scorecardConfig'
>

/** How rows are shown first: as the user's kind of visual, or as what fits them best. */
export const buildFirstVisual = (
  source: InsightSource,
  rows: RowValues[],
  { classifiedFields, streetBasemapEnabled }: VisualContext,
  kept?: KeptVisual,
  scorecardConfig?: ScorecardConfig,
): FirstVisual & { title: string } => {
  const fields = putTellingFieldsFirst(source, classifiedFields)
  const starter = asDrawnVisual(autoBuildInitialEncoding(fields, rows), fields)
  const { encoding, title } = starter
  switch (kept) {
    case 'pivot_grid':
      return { title, visualType: kept, encoding: buildStarterPivotEncoding(classifiedFields, encoding) }
    case 'decomp': {
      const { decompConfig, measureField } = buildStarterDecompConfig(classifiedFields, encoding)
      const levels = decompConfig.explainByFields.slice(0, 3)
      const shelves = { y: [measureField], x: levels[0], xLevels: levels.length > 0 ? levels : undefined }
      return { title, visualType: kept, encoding: { ...encoding, ...shelves }, decompConfig }
    }
    case 'calendar': {
      const { calendarConfig, dateField, measureField } = buildStarterCalendarConfig(
        classifiedFields,
        encoding,
      )
      const shelves = {
        y: measureField ? [measureField] : [],
        x: dateField,
        xLevels: dateField && [dateField],
      }
      return { title, visualType: kept, encoding: { ...encoding, ...shelves }, calendarConfig }
    }
    case 'scorecard':
      return {
        title,
        visualType: kept,
        encoding,
        scorecardConfig: buildStarterScorecardConfig(classifiedFields, scorecardConfig),
      }
    default: {
      const { visualType, mapConfig } = starter
      const basemap = getBasemap(streetBasemapEnabled)
      return { title, visualType, encoding, mapConfig: mapConfig && { ...mapConfig, basemap } }
    }
  }
}
