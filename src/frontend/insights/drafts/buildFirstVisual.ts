import { findVisual } from '@/frontend/insights/insightVisuals'
import type { VisualContext } from '@/frontend/insights/visuals/visual'
import { getBasemap, type VisualSettings } from '@/frontend/insights/visuals/visualPatch'
import { readNameWords } from '@/shared/columns/nameWords'
import type { RowValues } from '@/shared/data/cellValue'
import type { InsightSource } from '@/shared/insights/insightSource'
import { autoBuildInitialEncoding } from '@/shared/insights/recognition/autoBuildInitialEncoding'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'

const nameOf = (source: InsightSource): string => {
  if (source.kind === 'table') return source.tableName
  return (source.kind === 'saved_query' ? source.nameSnapshot : source.title) ?? ''
}

/** Of equal fields the first is charted: one that the source's name mentions, such as "Monthly Revenue Trend". */
const putTellingFieldsFirst = (source: InsightSource, fields: ClassifiedField[]): ClassifiedField[] => {
  const words = new Set(readNameWords(nameOf(source)))
  const rate = ({ name }: ClassifiedField): number =>
    readNameWords(name).filter((word) => words.has(word)).length
  return fields.toSorted((a, b) => rate(b) - rate(a))
}

/** How rows are shown first: as the kind of visual that the user began with, or as what fits them best. */
export const buildFirstVisual = (
  source: InsightSource,
  rows: RowValues[],
  context: VisualContext,
  begun?: VisualSettings,
): VisualSettings & { title: string } => {
  const fields = putTellingFieldsFirst(source, context.classifiedFields)
  const { title, visualType, encoding, mapConfig } = autoBuildInitialEncoding(fields, rows)
  const starter = findVisual(begun?.visualType)?.starter
  if (begun && starter) {
    return {
      title,
      visualType: begun.visualType,
      encoding,
      ...starter.fromFirstRows({ ...begun, encoding }, context),
    }
  }
  const basemap = getBasemap(context.streetBasemapEnabled)
  return { title, visualType, encoding, mapConfig: mapConfig && { ...mapConfig, basemap } }
}
