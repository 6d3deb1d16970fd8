import { hasOwnRows } from '@/frontend/insights/drafts/hasOwnRows'
import type { InsightSource } from '@/shared/insights/insightSource'

/** Where an insight's rows come from, in one line. */
export const describeSource = (source: InsightSource): string => {
  if (!hasOwnRows(source)) return 'Select Data Source'
  switch (source.kind) {
    case 'table':
      return `Table: ${source.fullName}`
    case 'saved_query':
      return `Saved Query: ${source.nameSnapshot}`
    case 'wizard':
      return `Wizard: ${source.title || 'Visual Query'}`
    case 'sql':
      return `SQL: ${source.title || 'Query Result'}`
  }
}
