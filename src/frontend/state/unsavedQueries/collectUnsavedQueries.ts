/*
 * Turns the workbench state into the list of queries that exist only in this window. Unsaved SQL
 * tabs come first, in tab order, and the query on the canvas follows if it is unsaved. Each entry
 * gets an id made from the window and its place there, and links to a connection and saved query
 * where these can be resolved. It reads the given state and changes nothing.
 */
import { holdsUnsavedText, type SqlTab, savedQueryIdFor } from '@/frontend/state/workbench/sql/sqlTab'
import { holdsUnsavedQuery } from '@/frontend/state/workbench/wizard/replaceWizardQuery'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { isFederationConnectionId } from '@/shared/federation/federationConnectionId'
import type { UnsavedQuery } from '@/shared/queries/unsavedQuery'

/** A text left behind by an earlier connection belongs to that connection until it is changed. */
const connectionOf = ({ connectionId, leftBehind, sql }: SqlTab, activeConnectionId: string | null) =>
  connectionId ?? (leftBehind?.sql === sql ? leftBehind.connectionId : activeConnectionId)

/** What would be lost with this window: SQL texts, and the query on the visual canvas. */
export const collectUnsavedQueries = (state: WorkbenchState, windowId: string): UnsavedQuery[] => {
  const { connections, activeConnectionId, sqlTabs } = state
  const isKnown = (id: string | null) =>
    isFederationConnectionId(id) || connections.some((profile) => profile.id === id)
  // A saved query is linked only together with a known connection. If the profile was deleted,
  // both links are left out and the text itself is still collected.
  const linksTo = (connectionId: string | null, savedQueryId: string | null | undefined) =>
    connectionId && isKnown(connectionId) ? { connectionId, ...(savedQueryId && { savedQueryId }) } : {}

  const texts = sqlTabs.filter(holdsUnsavedText).map((tab) => {
    // With "b" active, a tab without a connection whose text "SELECT 1" was left behind by "a"
    // goes to "a". Once the text differs, it goes to "b".
    const connectionId = connectionOf(tab, activeConnectionId)
    return {
      id: `${windowId}:${tab.id}`,
      title: tab.title,
      sql: tab.sql,
      ...linksTo(connectionId, savedQueryIdFor(tab, connectionId)),
    }
  })
  if (!holdsUnsavedQuery(state)) return texts
  const { wizardTitle, wizardSql, wizardIr, wizardConnectionId, wizardSavedQueryId } = state
  const drawn = {
    id: `${windowId}:wizard`,
    title: wizardTitle,
    sql: wizardSql,
    queryGraphIr: wizardIr,
    ...linksTo(wizardConnectionId ?? activeConnectionId, wizardSavedQueryId),
  }
  return [...texts, drawn]
}
