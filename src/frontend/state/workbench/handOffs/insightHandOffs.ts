/*
 * Turns a saved insight, rows, a table, a saved query or a statement into an insight draft and
 * shows it in a workspace tab. The draft lives in the insights store and the tab in the workbench
 * store; a session key ties the two together. openInInsights settles the connection and SQL scope
 * once, as an Origin, and passes it to the first path that fits. Saved insights, tables and saved
 * queries first look for a tab with their key. A statement has several waits on its way, so it
 * remembers beforehand where the user was and which connection was active.
 */
import { askForParameters } from '@/frontend/common/askForParameters'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { isTileDraft } from '@/frontend/insights/tileDraft'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { ActionGroup } from '@/frontend/state/workbench/actionGroup'
import { watchConnection } from '@/frontend/state/workbench/connections/watchConnection'
import { recordTableLibraryAccess } from '@/frontend/state/workbench/recordTableLibraryAccess'
import { showInsightDraft } from '@/frontend/state/workbench/showView'
import { findSqlScope, type OwnScope, type SqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import { holdsUnsavedWork } from '@/frontend/state/workbench/tabs/collectDirtyTabs'
import { expectOpening } from '@/frontend/state/workbench/tabs/lateOpening'
import type { HandOffActions } from '@/frontend/state/workbench/workbenchActions'
import { confirmOnce } from '@/frontend/ui/overlay/confirm'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { InsightSource, SqlSource, WizardSource } from '@/shared/insights/insightSource'
import { datasetFromResultSet } from '@/shared/insights/source/insightDataset'
import type { SavedQuery } from '@/shared/queries/savedQuery'

/** Of a query that runs for an insight and names no limit itself. */
const MAX_INSIGHT_ROWS = 10_000

/**
 * Used when something was thrown that yields no message of its own.
 */
const RUN_FAILED = 'Failed to run query for Vuzuveru'

/** Where an insight's rows come from, settled before the first wait. */
interface Origin extends SqlScope {
  connectionId: string
}

/**
 * Compares schema and name exactly and looks through the tables before the views. While no catalog
 * is loaded the result is undefined.
 */
const findSourceTable = (source: InsightSource, { catalog }: Origin): CatalogTable | undefined =>
  source.kind === 'table'
    ? [...(catalog?.tables ?? []), ...(catalog?.views ?? [])].find(
        ({ schema, name }) => schema === source.schema && name === source.tableName,
      )
    : undefined

const mayReadAnew = (ownSession: string): Promise<boolean> =>
  confirmOnce({
    title: 'Read the rows anew?',
    text: `These rows were read with what only your SQL session has: ${ownSession}. An insight reads without it, and may find other rows or none. Tables that the SQL names in full stay the same.`,
    confirm: 'Read Anew',
  })

export const createInsightHandOffs: ActionGroup<
  Pick<HandOffActions, 'openSavedInsightInTab' | 'openInInsights'>
> = (_set, get) => {
  // The active connection steps in only where connectionId is undefined. With no connection at all
  // the result is null, and the callers stop there.
  const originOf = ({ connectionId = get().activeConnectionId, dialect }: OwnScope): Origin | null =>
    connectionId ? { connectionId, ...findSqlScope({ connectionId, dialect }, get()) } : null

  /** The same thing opened again is the same tab. */
  const focusTab = (sessionKey: string): boolean => {
    // True tells the caller that a tab was found and brought to the front, so it must not start a
    // draft.
    const tab = get().workspaceTabs.find((tab) => tab.kind === 'insight' && tab.insightTabId === sessionKey)
    if (tab) get().activateWorkspaceTab(tab.id)
    return tab !== undefined
  }

  /** Starts the draft before its tab shows, so that the tab never shows another insight's draft. */
  const openDraft = async (start: () => unknown) => {
    // Deliberately not awaited on this line, or the tab would show only after the rows had loaded.
    // The start function must therefore put its draft into the store before its own first wait.
    const loaded = start()
    showInsightDraft(get)
    await loaded
  }

  const openTable = async (table: CatalogTable, { connectionId, isFederation, dialect }: Origin) => {
    // Recorded before the search for a tab, so going back to an open one counts as a use too.
    recordTableLibraryAccess(connectionId, table)
    // A sandbox may hold a table of the same name.
    const sandbox = isFederation ? `${connectionId}:` : ''
    // For the table "Orders" on connection a the key is ins-tbl:"Orders", or ins-tbl:a:"Orders"
    // when a is a federation.
    const sessionKey = `ins-tbl:${sandbox}${table.fullName}`
    if (focusTab(sessionKey)) return
    await openDraft(() => useInsightsStore.getState().openFromTable(connectionId, table, dialect, sessionKey))
  }

  const openSavedQuery = async (query: SavedQuery, { connectionId, dialect }: Origin) => {
    useLibraryStore.getState().recordItemAccess(connectionId, 'savedQueries', query.id)
    const sessionKey = `ins-sq:${query.id}`
    if (focusTab(sessionKey)) return
    await openDraft(() =>
      useInsightsStore.getState().openFromSavedQuery(connectionId, query, dialect, sessionKey),
    )
  }

  // Looks for no tab and passes no session key: a blank insight has nothing by which it could be
  // found again.
  const openBlank = ({ connectionId }: Origin) =>
    openDraft(() => useInsightsStore.getState().createNewBlankInsight(connectionId))

  // Reported and thrown errors both become ok: false. The promise goes to the insights store as
  // well as to openSql, so neither has to catch a rejection.
  const readRows = async (connectionId: string, source: SqlSource | WizardSource) => {
    // A limit in the source wins; otherwise it is 10,000 rows.
    const { sql, maxRows = MAX_INSIGHT_ROWS } = source
    try {
      const { error, resultSets, executionTimeMs } = await workbench.query.read({
        connectionId,
        sql,
        resultSetIndex: 'resultSetIndex' in source ? source.resultSetIndex : undefined,
        maxRows,
      })
      // The wanted index went out with the request, so the first set that comes back is the one to
      // use.
      const [rows] = resultSets
      return error || !rows
        ? ({ ok: false, error: error || 'Query returned no results to visualize' } as const)
        : ({ ok: true, dataset: datasetFromResultSet(source, rows, executionTimeMs) } as const)
    } catch (error) {
      return { ok: false, error: extractErrorMessage(error) || RUN_FAILED } as const
    }
  }

  /** Runs the statement, which must only read, for the rows of an insight that waits in its own tab. */
  const openSql = async (
    written: SqlSource | WizardSource,
    { connectionId, dialect }: Origin,
    name?: string,
  ) => {
    // Both must be taken before the first wait: they hold the user's place and the connection at
    // the moment of asking.
    const openLate = expectOpening()
    const isSameConnection = watchConnection(get)
    const filled = await askForParameters({ sql: written.sql.trim(), connectionId, dialect })
    // Without filled parameters, or on another connection, this ends without a toast.
    if (!filled || !isSameConnection()) return
    const { sql } = filled
    // What was filled in overrides what was written, so the insight keeps the same SQL that is
    // checked and run.
    const source = { ...written, ...filled }
    // A check that throws is treated like a refusal, with the error's message as its reason.
    const check = await workbench.insights
      .validateReadOnlySql(sql, dialect, connectionId)
      .catch((error: unknown) => ({ ok: false, reason: extractErrorMessage(error) || RUN_FAILED }))
    // The connection may have changed during the check, so it is compared again before anything
    // runs.
    if (!isSameConnection()) return
    if (!check.ok) {
      return showToast(check.reason || 'Vuzuveru only supports read-only SELECT queries', 'error')
    }

    // Started but not awaited: the draft receives the promise and can show that it is loading.
    const rows = readRows(connectionId, source)
    const { loaded, sessionKey } = openLate(() => {
      const loaded = openDraft(() =>
        useInsightsStore.getState().openFromRun(connectionId, source, rows, name),
      )
      // Read straight after the draft has started, while it is still the active session. After a
      // wait the user may be in another insight.
      return { loaded, sessionKey: useInsightsStore.getState().activeSessionKey }
    })
    await loaded
    const outcome = await rows
    if (outcome.ok || !isSameConnection()) return
    showToast(outcome.error, 'error')
    const tab = get().workspaceTabs.find((tab) => tab.kind === 'insight' && tab.insightTabId === sessionKey)
    // The failed insight's tab closes only if it has no unsaved work, for the user may have edited
    // the draft while the query ran.
    if (tab && !holdsUnsavedWork(tab, get())) get().closeWorkspaceTab(tab.id)
  }

  return {
    openSavedInsightInTab: async (insight, ownDialect) => {
      const { id, connectionId } = insight
      const origin = originOf({ connectionId, dialect: ownDialect })
      // Drafts of tiles are left out of the library's record of used insights.
      if (!isTileDraft(insight, useInsightsStore.getState().savedInsights))
        useLibraryStore.getState().recordItemAccess(connectionId, 'insights', id)
      // A saved insight's own id serves as its session key.
      if (!origin || focusTab(id)) return
      await openDraft(() => useInsightsStore.getState().openSavedInsight(insight, origin.dialect))
    },

    openInInsights: async (request) => {
      const { source, resultSet, ownSession, savedQuery, executionTimeMs, name } = request
      const origin = originOf(request)
      if (!origin) return showToast('Connect to a database first', 'error')
      // A table that the caller passes saves the search in the catalog.
      const table = request.table ?? findSourceTable(source, origin)

      // An insight shows from the start what it will read later.
      if (ownSession && !(await mayReadAnew(ownSession))) return
      // Rows read with ownSession are not used even after the user agrees. The request moves on to
      // the branches below, which read again: in the test, id 99 at hand becomes id 1.
      if (resultSet && !ownSession) {
        const { connectionId } = origin
        await openDraft(() =>
          useInsightsStore
            .getState()
            .openFromResultSet(connectionId, source, resultSet, executionTimeMs, name),
        )
      } else if (table) await openTable(table, origin)
      else if (savedQuery) await openSavedQuery(savedQuery, origin)
      else if ((source.kind === 'sql' || source.kind === 'wizard') && source.sql.trim()) {
        await openSql(source, origin, name)
      } else await openBlank(origin)
    },
  }
}
