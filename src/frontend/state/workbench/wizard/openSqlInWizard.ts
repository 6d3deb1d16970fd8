/*
 * Turns a SQL text into a wizard query and hands text, graph and links to startWizardQuery. A
 * graph that came along with the text is used again while the text still matches it; otherwise the
 * text is parsed, and a failed parse gives a blank, paused graph that carries the reason. Drawing
 * takes time, so a graph that arrives after the wizard has moved on is dropped.
 */
import { workbench } from '@/frontend/shell/workbench'
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import { findSqlTab, savedQueryIdFor } from '@/frontend/state/workbench/sql/sqlTab'
import { expectOpening } from '@/frontend/state/workbench/tabs/lateOpening'
import type { WizardActions, WizardSqlMeta } from '@/frontend/state/workbench/workbenchActions'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { blankWizardIr } from '@/shared/designer/defaultWizardIr'
import { hydrateWizardIrWithCatalog } from '@/shared/designer/hydrateWizardIrWithCatalog'
import { inferSqlDialectFromSourceType } from '@/shared/designer/inferSqlDialectFromSourceType'
import { listTablesNamedIn } from '@/shared/designer/knownTables'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { FederationConnectionId } from '@/shared/federation/federationConnectionId'
import { confirmReplacingQuery, holdsUnsavedQuery } from './replaceWizardQuery'
import { startWizardQuery, watchWizardQuery } from './wizardQuery'

/**
 * Both texts are trimmed first, so an added line break at the end keeps the graph, while a changed
 * word leads to a new parse.
 */
const findOriginGraph = (sql: string, { originWizardIr, originWizardSql }: WizardSqlMeta) =>
  originWizardIr?.tables.length && originWizardSql?.trim() === sql.trim() ? originWizardIr : undefined

/** The graph of a text, paused where it can't be drawn. */
export const drawSql = async (
  sql: string,
  dialect: SqlDialect,
  connectionId: FederationConnectionId | undefined,
  get: GetWorkbench,
): Promise<QueryGraphIr> => {
  try {
    const { catalog } = findSqlScope({ connectionId }, get())
    const ir = await workbench.designer.parseSqlToIr(sql, dialect, listTablesNamedIn(sql, catalog))
    // The scope is read again because the catalog may have changed while the parser was at work.
    return hydrateWizardIrWithCatalog(ir, findSqlScope({ connectionId }, get()).catalog)
  } catch (error) {
    const reason = extractErrorMessage(error)
    const syncPausedReason = `Could not parse SQL into visual graph${reason && `: ${reason}`}`
    return { ...blankWizardIr(dialect), visualSync: 'paused', syncPausedReason }
  }
}

export const createOpenSqlInWizard = (
  set: SetWorkbench,
  get: GetWorkbench,
): WizardActions['openSqlInWizard'] => {
  const inferDialect = () => {
    const { catalog, ...state } = get()
    return catalog?.dialect ?? inferSqlDialectFromSourceType(findActiveProfile(state)?.type) ?? 'sqlite'
  }

  // The default is worked out at each call, also when undefined is passed, so it follows the
  // connection that is active then.
  return async (sql, dialect = inferDialect(), meta) => {
    // This comes before the first wait, so that typing during the question or the drawing keeps
    // the user in the tab where they type.
    const openLate = expectOpening()
    if (holdsUnsavedQuery(get()) && !(await confirmReplacingQuery(get))) return
    const isSameQuery = watchWizardQuery(get)
    const connectionId = meta?.connectionId
    // A meta without a title keeps the wizard's present title, while a call without any meta gets
    // "Brackwell".
    const title = meta?.title?.trim() || (meta && get().wizardTitle) || 'Brackwell'

    const ir = findOriginGraph(sql, meta ?? {}) ?? (await drawSql(sql, dialect, connectionId, get))
    if (!isSameQuery()) return

    // The tab is looked up after the drawing, so that its text and dirty flag are current.
    const origin = findSqlTab(get(), meta?.sourceSqlTabId)
    // Text typed while the graph was drawn stays where it is.
    const source = origin?.dirty && origin.sql !== sql ? undefined : origin
    // The link is read from origin, not source, so it holds even when the tab itself is left
    // alone.
    const savedQueryId = origin
      ? savedQueryIdFor(origin, connectionId ?? get().activeConnectionId)
      : meta?.savedQueryId
    const query = {
      title,
      ir,
      sql,
      savedQueryId,
      sourceSqlTabId: source?.id,
      connectionId,
      dirty: source?.dirty ?? false,
    }
    openLate(() => startWizardQuery(query, set, get))
  }
}
