/*
 * Reorders classified fields so that measures sharing words with the source's name come first.
 */
import type { InsightSource } from '@/shared/insights/insightSource'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { tokenizeFieldName } from '@/shared/insights/recognition/fieldNames'

const nameOf = (source: InsightSource): string => {
  if (source.kind === 'table') return source.tableName
  return (source.kind === 'saved_query' ? source.nameSnapshot : source.title) ?? ''
}

/** "Monthly Revenue Trend" is about its revenue, whichever figure stands first in its columns. */
export const leadWithNamedMeasure = (source: InsightSource, fields: ClassifiedField[]): ClassifiedField[] => {
  const words = new Set(tokenizeFieldName(nameOf(source)))
  // For "Monthly Revenue Trend", a measure whose name has the word revenue rates 1; other kinds of
  // field rate 0.
  const rate = ({ kind, name }: ClassifiedField): number =>
    kind === 'measure' ? tokenizeFieldName(name).filter((word) => words.has(word)).length : 0
  // The sort is stable, so equal rates keep their column order, and the input array stays as it
  // was.
  return fields.toSorted((a, b) => rate(b) - rate(a))
}
