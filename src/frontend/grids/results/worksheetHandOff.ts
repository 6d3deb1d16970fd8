import { pullRows } from '@/frontend/grids/pullRows'
import { shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { expectOpening } from '@/frontend/state/workbench/tabs/lateOpening'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { RowValues } from '@/shared/data/cellValue'
import type { QueryResult, ResultColumn } from '@/shared/data/queryResult'
import { withoutSqlSuffix } from '@/shared/queries/withoutSqlSuffix'
import type { ShownPart } from '@/shared/worksheets/worksheetSource'

interface BackingQuery {
  sourceKind: 'brackwell' | 'sql'
  title: string
  sql?: string
  savedQueryId?: string
  /** Absent: the active connection. */
  connectionId?: string
}

/** A refresh reads without what the user's session has of its own, and would put other rows in the place of these. */
const refreshable = (result: QueryResult | null, sql: string): string | undefined =>
  result?.ownSession ? undefined : sql.trim() || undefined

/** The query behind the rows on screen. */
export const getBackingQueryContext = (): BackingQuery => {
  const state = useWorkbenchStore.getState()
  if (state.activeView === 'wizard') {
    return {
      sourceKind: 'brackwell',
      title: withoutSqlSuffix(state.wizardTitle || 'Brackwell'),
      sql: refreshable(state.wizardInlineResult, state.wizardInlineResult?.sql ?? state.wizardSql),
      savedQueryId: state.wizardSavedQueryId ?? undefined,
      connectionId: state.wizardConnectionId ?? undefined,
    }
  }
  const { title, lastExecutedSql, sql, savedQueryId, connectionId, result } = shownSqlTab(state)
  return {
    sourceKind: 'sql',
    title: withoutSqlSuffix(title || 'SQL Results'),
    sql: refreshable(result, lastExecutedSql ?? sql),
    savedQueryId,
    // Rows stay in view when another connection is opened, and are refreshed from their own.
    connectionId: result?.connectionId ?? connectionId,
  }
}

interface Snapshot extends ShownPart {
  columns: Pick<ResultColumn, 'name' | 'dataType'>[]
  rows: RowValues[]
  truncated: boolean
  totalAvailableRows?: number
}

/** A suffix says which of the rows they are. */
const openWorksheet = ({ title, ...source }: BackingQuery, { columns, ...rows }: Snapshot, suffix?: string) =>
  useWorkbenchStore.getState().openGridInWorksheet({
    ...source,
    ...rows,
    columns: columns.map(({ name, dataType }) => ({ name, dataType })),
    sourceLabel: suffix ? `${title} (${suffix})` : title,
    name: `${title} ${suffix ?? 'Worksheet'}`,
    sheetName: title,
  })

/** The rows at hand become a worksheet. */
export const openRowsInWorksheet = (snapshot: Snapshot, suffix?: string): void => {
  if (snapshot.rows.length > 0) openWorksheet(getBackingQueryContext(), snapshot, suffix)
}

/** What can be run again for more rows than the grid has; nothing without a query or a connection. */
export const findPullSource = () => {
  const { connectionId, sql, ...source } = getBackingQueryContext()
  const target = connectionId ?? useWorkbenchStore.getState().activeConnectionId
  return target && sql ? { ...source, sql, connectionId: target } : undefined
}

export const handlePull10kSqlInWorksheet = async (
  source: NonNullable<ReturnType<typeof findPullSource>>,
): Promise<void> => {
  const { connectionId, sourceKind, sql } = source
  const openLate = expectOpening()
  const pulled = await pullRows({ connectionId, sourceKind, sql })
  if (pulled) openLate(() => openWorksheet(source, pulled))
}
