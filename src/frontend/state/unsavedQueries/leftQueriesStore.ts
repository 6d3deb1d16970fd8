import { create } from 'zustand'
import { reportFailure } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { findSavedQuery } from '@/frontend/state/workbench/savedQueries/findSavedQuery'
import { holdsUnsavedQuery } from '@/frontend/state/workbench/wizard/replaceWizardQuery'
import { startWizardQuery } from '@/frontend/state/workbench/wizard/wizardQuery'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { federationIdOf } from '@/shared/federation/federationConnectionId'
import type { UnsavedQuery } from '@/shared/queries/unsavedQuery'
import { createTurns } from '@/shared/turns'
import { keepNow } from './keepUnsavedQueries'

/** The queries that were unsaved when an earlier window closed. */
export const useLeftQueries = create<readonly UnsavedQuery[]>(() => [])

export const loadLeftQueries = async (): Promise<void> => {
  // Without them the program starts all the same.
  useLeftQueries.setState(await workbench.unsavedQueries.listLeft().catch(useLeftQueries.getState), true)
}

const take = (connectionId: string | undefined): UnsavedQuery[] => {
  const all = useLeftQueries.getState()
  useLeftQueries.setState(
    all.filter((query) => query.connectionId !== connectionId),
    true,
  )
  return all.filter((query) => query.connectionId === connectionId)
}

const forget = (queries: readonly UnsavedQuery[]): Promise<void> =>
  workbench.unsavedQueries
    .forget(queries.map(({ id }) => id))
    .catch((error: unknown) => reportFailure(error, 'Failed to discard unsaved queries'))

const isOpen = (savedId: string): boolean => {
  const { sqlTabs, wizardSavedQueryId } = useWorkbenchStore.getState()
  return wizardSavedQueryId === savedId || sqlTabs.some(({ savedQueryId }) => savedQueryId === savedId)
}

/** Opens the query, still unsaved. The canvas holds only one; others open as text linked to their drawing. */
const reopen = ({ title, sql, queryGraphIr: ir, ...query }: UnsavedQuery): void => {
  const { getState: get, setState: set } = useWorkbenchStore
  // Of two tabs with one saved query, the older text could be saved over the newer one.
  const savedQueryId = query.savedQueryId && isOpen(query.savedQueryId) ? undefined : query.savedQueryId
  const connectionId = federationIdOf(query.connectionId)
  if (ir && !holdsUnsavedQuery(get())) {
    startWizardQuery({ title, ir, sql, dirty: true, savedQueryId, connectionId }, set, get)
    return
  }
  const origin = ir && { originWizardIr: ir, originWizardSql: sql }
  const cleanSql = findSavedQuery(get(), savedQueryId)?.sql
  get().createSqlTab(title, sql, { dirty: true, cleanSql, savedQueryId, connectionId, ...origin })
}

/** Returns whether the connection is open in the end. Without its password, the user is asked to sign in. */
const goTo = async (connectionId: string): Promise<boolean> => {
  const { getState, subscribe } = useWorkbenchStore
  if (await getState().connectToProfile(connectionId)) return true
  while (getState().connectModalOpen) {
    await new Promise<void>((resolve) => {
      const stop = subscribe(() => {
        stop()
        resolve()
      })
    })
  }
  return getState().activeConnectionId === connectionId
}

/** Goes to the connection of the queries first. Until that is open, the queries are still offered. */
export const openLeftQueries = createTurns()(async (connectionId: string | undefined): Promise<void> => {
  const { connections, activeConnectionId } = useWorkbenchStore.getState()
  const profile = connections.find(({ id }) => id === connectionId)
  if (profile && profile.id !== activeConnectionId && !(await goTo(profile.id))) return
  // Their saved queries may have changed since the start.
  await loadLeftQueries()
  const queries = take(connectionId)
  queries.forEach(reopen)
  await keepNow()
  await forget(queries)
})

export const discardLeftQueries = (connectionId: string | undefined): Promise<void> =>
  forget(take(connectionId))
