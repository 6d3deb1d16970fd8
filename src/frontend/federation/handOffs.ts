/*
 * Carries the open sandbox over to the other parts of the workbench: SQL tabs, the wizard,
 * worksheets and insights. Each handler turns the session id into a federation connection id and
 * passes it on together with SQL that fits the staged sources. The sources come from the
 * federation store while the session id comes from the caller, so both must belong to the same
 * session, or the SQL names aliases that session doesn't have.
 */
import { pullRows } from '@/frontend/grids/pullRows'
import { expectOpening } from '@/frontend/state/workbench/tabs/lateOpening'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { makeFederationConnectionId } from '@/shared/federation/federationConnectionId'
import { hasZozorUdFederationDemoSources, ZOZORUD_DEMO_JOIN_SQL } from '@/shared/samples/zozorUdDemo'
import { quoteIdent } from '@/shared/sql/quoting'
import { useFederationStore } from './federationStore'
import { writeStarterSql } from './starterSql'

/**
 * Row limit for the pull that fills a worksheet; the SQL tab and the insight get the query itself
 * and don't use it.
 */
const MAX_ROWS = 5000

export const DEMO_TITLE = 'ZozorUD vs Q4 Targets (Federated)'

const DEMO_ROWS = {
  sql: ZOZORUD_DEMO_JOIN_SQL,
  title: DEMO_TITLE,
  insightName: 'ZozorUD vs Q4 Targets',
  worksheetName: 'ZozorUD vs Q4 Targets',
  sheetName: 'Revenue vs Targets',
}

/** What a worksheet or an insight begins with: the demo's join, else the first source. */
const findFirstRows = (): typeof DEMO_ROWS | undefined => {
  const { sources } = useFederationStore.getState()
  if (hasZozorUdFederationDemoSources(sources)) return DEMO_ROWS
  // Without any source there is nothing to select from, and the worksheet and insight handlers
  // then return without opening anything. With orders as first source, the title becomes "orders
  // (Federated)" and the insight "orders Insight".
  const alias = sources[0]?.alias
  if (!alias) return undefined
  return {
    sql: `SELECT * FROM ${quoteIdent(alias, 'duckdb')}`,
    title: `${alias} (Federated)`,
    insightName: `${alias} Insight`,
    worksheetName: `${alias} Federation Worksheet`,
    sheetName: alias,
  }
}

/** The demo's join runs at once. */
export const handleOpenFederationSql = async (sessionId: string): Promise<void> => {
  const { sources, catalog } = useFederationStore.getState()
  const { createSqlTab, runSqlInTab } = useWorkbenchStore.getState()
  const scope = { connectionId: makeFederationConnectionId(sessionId) }
  // The starter SQL is only put into a tab, for the user to edit and run.
  if (hasZozorUdFederationDemoSources(sources)) {
    await runSqlInTab(createSqlTab('ZozorUD_vs_Q4_Targets', `${ZOZORUD_DEMO_JOIN_SQL}\n`, scope))
  } else createSqlTab('Federated_Query', writeStarterSql(sources, catalog), scope)
}

export const handleOpenFederationWizard = (sessionId: string): Promise<void> =>
  useWorkbenchStore.getState().openFederationInWizard(sessionId)

export const handleOpenFederationWorksheet = async (sessionId: string): Promise<void> => {
  const first = findFirstRows()
  if (!first) return
  const connectionName = useFederationStore.getState().sessionName ?? 'Cross-Source Sandbox'
  // Made before the wait for rows, so it stems from the moment the user asked and not from when
  // the rows arrived. Moving it below the pull would lose that.
  const openLate = expectOpening()
  const connectionId = makeFederationConnectionId(sessionId)
  const source = { connectionId, sourceKind: 'sql', sql: first.sql } as const
  const pulled = await pullRows(source, MAX_ROWS, 'Could not load federated data into Worksheet')
  if (!pulled) return
  // `pulled` is spread after `source`, so it wins where both have a field of the same name.
  openLate(() =>
    useWorkbenchStore.getState().openGridInWorksheet({
      ...source,
      ...pulled,
      connectionName,
      sourceLabel: first.title,
      name: first.worksheetName,
      sheetName: first.sheetName,
    }),
  )
}

export const handleOpenFederationInsights = async (sessionId: string, name?: string): Promise<void> => {
  const first = findFirstRows()
  if (!first) return
  // The insight gets SQL and no rows. A given `name` replaces the derived one, but only null or
  // undefined falls back.
  await useWorkbenchStore.getState().openInInsights({
    connectionId: makeFederationConnectionId(sessionId),
    dialect: 'duckdb',
    source: { kind: 'sql', sql: first.sql, title: first.title },
    name: name ?? first.insightName,
  })
}
