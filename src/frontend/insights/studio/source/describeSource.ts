import type { InsightSource } from '@/shared/insights/insightSource'
import { hasOwnRows } from '@/shared/insights/source/hasOwnRows'

/** Where an insight's rows come from: the kind of thing, absent for none, and its name. */
export const getSourceWords = (source: InsightSource): { kind?: string; name: string } => {
  if (!hasOwnRows(source)) return { name: 'Select Data Source' }
  switch (source.kind) {
    case 'table':
      return { kind: 'Table:', name: source.fullName }
    case 'saved_query':
      return { kind: 'Saved Query:', name: source.nameSnapshot }
    case 'wizard':
      return { kind: 'Wizard:', name: source.title || 'Visual Query' }
    case 'sql':
      return { kind: 'SQL:', name: source.title || 'Query Result' }
  }
}

/** The same in one line. */
export const describeSource = (source: InsightSource): string => {
  const { kind, name } = getSourceWords(source)
  return kind ? `${kind} ${name}` : name
}
