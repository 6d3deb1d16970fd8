import type { SavedQuery } from '@/shared/queries/savedQuery'

/** Whether it opens in the query wizard rather than the SQL editor. */
export const isWizardSavedQuery = (query: SavedQuery): boolean => query.preferredMode === 'wizard'
