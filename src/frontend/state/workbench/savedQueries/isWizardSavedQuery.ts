import type { SavedQuery } from '@/shared/queries/savedQuery'

/** Whether it opens in the visual builder rather than the SQL editor. */
export const isWizardSavedQuery = (query: SavedQuery): boolean => query.preferredMode === 'wizard'
