/*
 * Saves an SQL tab or the wizard's query and brings the tab, the wizard and the lists into line
 * with the result. Both actions work out a connection and a name, send the query, mark their
 * source as saved and announce it. The user can go on editing meanwhile, so after each wait the
 * current state is compared with what was sent. Both give null when nothing was saved, and they
 * take their turn in the same queue, so their saves don't overlap.
 */
import { keepWithinReach, useFederationStore } from '@/frontend/federation/federationStore'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { reportFailure, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { findSqlTab, savedQueryIdFor, showsSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { labelTabs } from '@/frontend/state/workbench/tabs/labelTabs'
import { settleWizardSql, watchWizardQuery } from '@/frontend/state/workbench/wizard/wizardQuery'
import type { SavedQueryActions } from '@/frontend/state/workbench/workbenchActions'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'
import { extractFederationSessionId } from '@/shared/federation/federationConnectionId'
import { isSameData } from '@/shared/isSameData'
import type { SavedQuery, SavedQueryInput } from '@/shared/queries/savedQuery'
import { withoutSqlSuffix } from '@/shared/queries/withoutSqlSuffix'
import { inQueryTurn } from './queryTurns'

export const createSaveActions = (
  set: SetWorkbench,
  get: GetWorkbench,
): Pick<SavedQueryActions, 'saveSqlTab' | 'saveWizardQuery'> => {
  // Returns null so that a save can end with this call as its own result.
  const reportNoConnection = () => {
    showToast('Connect to a database to save queries', 'error')
    return null
  }

  /** Adds the saved query to the lists that show it, and tells the user. */
  const announce = async ({ id, connectionId, name }: SavedQuery, kind: string, federatedKind: string) => {
    // Only a federated connection has a session id. Its queries are listed with the sandbox, and
    // their use isn't noted in the library.
    const sessionId = extractFederationSessionId(connectionId)
    if (sessionId) await useFederationStore.getState().refreshSandboxArtifacts(sessionId)
    else {
      useLibraryStore.getState().recordItemAccess(connectionId, 'savedQueries', id)
      await get().refreshSavedQueries(connectionId)
    }
    // A query of a sandbox lasts only as long as the sandbox itself. If that hasn't been saved,
    // the message asks the user to do so.
    const isKept = !sessionId || useFederationStore.getState().activeSavedSandboxId !== null
    // The kind brings its own trailing space, as in: Saved visual query "Orders". For plain SQL it
    // is empty.
    const message = isKept
      ? `Saved ${sessionId ? federatedKind : kind}"${name}"`
      : `Saved "${name}" — click Save Sandbox to keep sources across restarts`
    showToast(message, 'success')
  }

  const send = async (input: SavedQueryInput, failure: string): Promise<SavedQuery | null> => {
    try {
      // Comes before the save and under the same catch: if this fails, nothing is sent, and the
      // user gets the same kind of message.
      await keepWithinReach(input.connectionId)
      // The kind also becomes the preferred mode, which decides whether the query opens in the
      // wizard or in the editor next time.
      return await workbench.savedQueries.save({ ...input, preferredMode: input.kind })
    } catch (error) {
      reportFailure(error, failure)
      return null
    }
  }

  // The wizard is compared with the graph that was sent, not simply called clean. A table added
  // during the save therefore leaves it dirty, while the untouched state becomes the saved one.
  const markWizardSaved = ({ id, name: wizardTitle }: SavedQuery, savedIr: QueryGraphIr) =>
    set(({ wizardIr }) => ({
      wizardTitle,
      wizardSavedQueryId: id,
      wizardDirty: !isSameData(wizardIr, savedIr),
      wizardUntouched: { wizardTitle, wizardIr: savedIr },
    }))

  /** If the wizard shows the same text, it is linked to the saved query too. */
  const linkWizard = (saved: SavedQuery) => {
    const { id, connectionId, sql } = saved
    const { wizardIr, wizardSql, wizardConnectionId, activeConnectionId, wizardSavedQueryId } = get()
    // A wizard query without a saved id passes the last test, because the id of the saved one
    // stands in for it. One that is linked to another saved query doesn't, so its link isn't taken
    // away.
    const isSameQuery =
      wizardSql.trim() === sql.trim() &&
      (wizardConnectionId ?? activeConnectionId) === connectionId &&
      (wizardSavedQueryId ?? id) === id
    if (isSameQuery) markWizardSaved(saved, wizardIr)
  }

  return {
    saveSqlTab: inQueryTurn(async (sqlTabId, name) => {
      const sqlTab = findSqlTab(get(), sqlTabId)
      if (!sqlTab) return null
      const connectionId = sqlTab.connectionId ?? get().activeConnectionId
      if (!connectionId) return reportNoConnection()
      const { title, sql, originWizardIr, originWizardSql } = sqlTab
      // Who was asked for a name saves a new query, also if the connection has changed meanwhile.
      const id = name === undefined ? savedQueryIdFor(sqlTab, connectionId) : undefined
      // A query that was saved before keeps its title as it is; a new one loses the SQL suffix. A
      // name of nothing but spaces ends the save without a message.
      const newName = (name ?? (id ? title : withoutSqlSuffix(title))).trim()
      if (!newName) return null

      // The graph is saved only while it still fits the text. If a WHERE was added by hand, the
      // texts differ, and the query is saved as plain SQL without a graph.
      const isVisual = Boolean(originWizardIr?.tables.length) && originWizardSql?.trim() === sql.trim()
      const kind = isVisual ? 'wizard' : 'sql'
      const queryGraphIr = isVisual ? originWizardIr : undefined
      const saved = await send(
        { id, connectionId, name: newName, kind, sql, queryGraphIr },
        'Failed to save query',
      )
      if (!saved) return null

      // Works on the tabs as they are now. If the tab was closed during the save, nothing matches
      // here, and the query is still announced below.
      set(({ sqlTabs, workspaceTabs }) => {
        /** What was typed during the save isn't saved. */
        const dirty = sqlTabs.some((tab) => tab.id === sqlTabId && tab.sql !== sql)
        const links = { savedQueryId: saved.id, savedQueryConnectionId: connectionId }
        // cleanSql is the text that was sent. If "SELECT 1" was sent and the tab reads "SELECT 12"
        // by now, the tab stays dirty with "SELECT 1" as its clean text.
        return {
          sqlTabs: sqlTabs.map((tab) =>
            tab.id === sqlTabId ? { ...tab, ...links, title: saved.name, dirty, cleanSql: sql } : tab,
          ),
          workspaceTabs: labelTabs(workspaceTabs, (tab) => showsSqlTab(tab, sqlTabId), {
            title: saved.name,
            dirty,
          }),
        }
      })
      if (isVisual) linkWizard(saved)

      // The tab is marked as saved before this, so it needn't wait for the lists to be refreshed.
      await announce(saved, isVisual ? 'visual query ' : '', 'federated query ')
      return saved
    }),

    saveWizardQuery: inQueryTurn(async (name) => {
      // Has to begin before the first wait, or a query opened during that wait would be taken for
      // the one the user meant to save.
      const isSameQuery = watchWizardQuery(get)
      // The state is read after this and not before, so the graph and the SQL that are sent belong
      // together.
      await settleWizardSql(get)
      const { activeConnectionId, wizardConnectionId, wizardTitle, wizardSavedQueryId, wizardIr, wizardSql } =
        get()
      const connectionId = wizardConnectionId ?? activeConnectionId
      if (!connectionId) return reportNoConnection()
      const newName = (name ?? (wizardSavedQueryId ? wizardTitle : withoutSqlSuffix(wizardTitle))).trim()
      // If the wizard has gone on to another query, that one must not be saved under this name.
      if (!newName || !isSameQuery()) return null
      if (!wizardSql.trim()) {
        showToast('Nothing to save yet: the visual query has no SQL', 'error')
        return null
      }

      const saved = await send(
        {
          id: wizardSavedQueryId ?? undefined,
          connectionId,
          name: newName,
          kind: 'wizard',
          sql: wizardSql,
          queryGraphIr: wizardIr,
        },
        'Failed to save visual query',
      )
      if (!saved) return null
      // The wizard may show another query by now and must not take over this id and title. The
      // save itself succeeded and is announced either way.
      if (isSameQuery()) markWizardSaved(saved, wizardIr)
      await announce(saved, 'visual query ', 'federated visual query ')
      return saved
    }),
  }
}
