import type { GridExportPayload } from '@/frontend/grids/sqlResultsGridProps'
import { mayRunUnjoined } from '@/frontend/state/workbench/wizard/askUnjoined'
import { settleWizardSql, watchWizardQuery } from '@/frontend/state/workbench/wizard/wizardQuery'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { QueryResult } from '@/shared/data/queryResult'
import { withoutSqlSuffix } from '@/shared/queries/withoutSqlSuffix'

const { getState } = useWorkbenchStore

/** A new insight on the query as it stands, which is run for it. */
export const visualizeQuery = async (): Promise<void> => {
  const isSameQuery = watchWizardQuery(getState)
  await settleWizardSql(getState)
  if (!(await mayRunUnjoined(getState)) || !isSameQuery()) return
  const { wizardSql: sql, wizardIr: queryGraphIr, wizardTitle: title, wizardConnectionId } = getState()
  await getState().openInInsights({
    source: { kind: 'wizard', sql, queryGraphIr, title },
    name: withoutSqlSuffix(title),
    ...(wizardConnectionId && { connectionId: wizardConnectionId, dialect: 'duckdb' }),
  })
}

/** A new insight on the rows at hand. The graph goes along unless it has changed since they came. */
export const visualizeResult = ({
  sql,
  connectionId,
  dialect,
  resultSets,
  executionTimeMs,
  ownSession,
}: QueryResult): void => {
  const { wizardSql, wizardIr, wizardTitle: title, openInInsights } = getState()
  void openInInsights({
    source: { kind: 'wizard', sql, title, ...(wizardSql.trim() === sql && { queryGraphIr: wizardIr }) },
    name: withoutSqlSuffix(title),
    resultSet: resultSets[0],
    executionTimeMs,
    ownSession,
    connectionId,
    dialect,
  })
}

export const exportResult = ({ sql, connectionId, ownSession }: QueryResult, rows: GridExportPayload): void =>
  getState().openExportModal({
    connectionId,
    tableName: withoutSqlSuffix(getState().wizardTitle),
    sql,
    ownSession,
    ...rows,
  })
