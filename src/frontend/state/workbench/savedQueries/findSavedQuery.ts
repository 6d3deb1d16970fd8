import { useFederationStore } from '@/frontend/federation/federationStore'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import type { SavedQuery } from '@/shared/queries/savedQuery'

/** As it was listed last, for the active connection or the open sandbox. */
export const findSavedQuery = (
  { savedQueries }: Pick<WorkbenchState, 'savedQueries'>,
  queryId: string | null | undefined,
): SavedQuery | undefined =>
  [...savedQueries, ...useFederationStore.getState().sandboxSavedQueries].find(({ id }) => id === queryId)
