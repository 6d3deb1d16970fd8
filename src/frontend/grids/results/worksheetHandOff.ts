import { workbench } from '@/frontend/shell/workbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { RowValues } from '@/shared/data/cellValue'
import type { ResultColumn } from '@/shared/data/queryResult'
import { extractErrorMessage } from '@/shared/errorMessage'

const PULLED_ROWS = 10_000
const PULL_FAILED = 'Failed to pull rows for Worksheet'

/** The query behind the rows on screen. */
const getBackingQueryContext = () => {
  const state = useWorkbenchStore.getState()
  const isWizard = state.activeView === 'wizard'
  const tab = state.sqlTabs.find(({ id }) => id === state.activeSqlTabId) ?? state.sqlTabs[0]
  const title = isWizard ? state.wizardTitle || 'Brackwell' : tab?.title || 'SQL Results'
  const sql = isWizard ? state.wizardSql : (tab?.lastExecutedSql ?? tab?.sql)
  const savedQueryId = isWizard ? state.wizardSavedQueryId : tab?.savedQueryId
  const connectionId = isWizard ? state.wizardConnectionId : tab?.connectionId
  return {
    sourceKind: isWizard ? ('brackwell' as const) : ('sql' as const),
    title: title.replace(/\.sql$/i, ''),
    sql: sql?.trim() || undefined,
    savedQueryId: savedQueryId ?? undefined,
    connectionId: connectionId ?? undefined,
  }
}

interface Snapshot {
  columns: ResultColumn[]
  rows: RowValues[]
  truncated: boolean
  totalAvailableRows: number
}

/** The rows at hand become a worksheet; a suffix says which of them they are. */
export const openRowsInWorksheet = ({ columns, ...rows }: Snapshot, suffix?: string): void => {
  if (rows.rows.length === 0) return
  const { title, ...source } = getBackingQueryContext()
  useWorkbenchStore.getState().openGridInWorksheet({
    ...source,
    ...rows,
    columns: columns.map(({ name, dataType }) => ({ name, dataType })),
    sourceLabel: suffix ? `${title} (${suffix})` : title,
    name: suffix ? `${title} ${suffix}` : `${title} Worksheet`,
    sheetName: title,
  })
}

/** What can be run again for more rows than the grid has; nothing without a query or a connection. */
export const findPullSource = () => {
  const { connectionId, sql, ...source } = getBackingQueryContext()
  const target = connectionId ?? useWorkbenchStore.getState().activeConnectionId
  return target && sql ? { ...source, sql, connectionId: target } : undefined
}

export const pullIntoWorksheet = async ({
  title,
  savedQueryId,
  ...query
}: NonNullable<ReturnType<typeof findPullSource>>): Promise<void> => {
  const { connectionEpoch, showToast } = useWorkbenchStore.getState()
  try {
    const source = await workbench.worksheets.fetchSource({ ...query, maxRows: PULLED_ROWS }, PULLED_ROWS)
    const { openGridInWorksheet, connectionEpoch: currentEpoch } = useWorkbenchStore.getState()
    if (currentEpoch !== connectionEpoch) return
    if (!source.ok) return showToast(source.error || PULL_FAILED, 'error')
    const { columns, rows, truncated, totalAvailableRows } = source
    openGridInWorksheet({
      ...query,
      savedQueryId,
      sourceLabel: title,
      name: `${title} Worksheet`,
      sheetName: title,
      columns: columns.map(({ name, dataType }) => ({ name, dataType })),
      rows,
      truncated,
      totalAvailableRows,
    })
  } catch (error) {
    showToast(extractErrorMessage(error) || PULL_FAILED, 'error')
  }
}
