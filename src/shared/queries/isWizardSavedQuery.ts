import type { SavedQuery } from './savedQuery'

/** Whether it opens in the query wizard rather than the SQL editor. */
export const isWizardSavedQuery = (query: SavedQuery): boolean => query.preferredMode === 'wizard'
