import type { InsightSource } from '@/shared/insights/insightSource'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { ID_LIKE_RE, tokenizeFieldName } from '@/shared/insights/recognition/fieldNames'

const nameOf = (source: InsightSource): string => {
  if (source.kind === 'table') return source.tableName
  return (source.kind === 'saved_query' ? source.nameSnapshot : source.title) ?? ''
}

/**
 * Of equals the first is charted, so the order matters. "Monthly Revenue Trend" is about its revenue, whichever
 * figure stands first in its columns; and the fewer values a key has, the more its groups say.
 */
export const putTellingFieldsFirst = (
  source: InsightSource,
  fields: ClassifiedField[],
): ClassifiedField[] => {
  const words = new Set(tokenizeFieldName(nameOf(source)))
  const rate = ({ kind, name, stats }: ClassifiedField): number => {
    if (kind === 'measure') return tokenizeFieldName(name).filter((word) => words.has(word)).length
    return ID_LIKE_RE.test(name) ? -stats.distinctCount : 0
  }
  return fields.toSorted((a, b) => rate(b) - rate(a))
}
