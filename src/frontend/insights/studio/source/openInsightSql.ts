import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { InsightSource } from '@/shared/insights/insightSource'
import { getInsightDialect } from '@/shared/insights/source/getInsightDialect'
import { writtenSql } from '@/shared/insights/source/writtenSql'
import { formatQualifiedTable } from '@/shared/sql/quoting'

/** For a source that hasn't been run. */
const writeSql = (source: InsightSource, dialect: SqlDialect): string => {
  if (source.kind !== 'table') return writtenSql(source)
  return `SELECT *\nFROM ${formatQualifiedTable(source.schema, source.tableName, dialect)}\nLIMIT 1000;`
}

/** The statement behind the working insight, in an editor of its own. */
export const openInsightSql = (): void => {
  const { draft, dataset } = useInsightsStore.getState()
  if (!draft) return
  const { connectionId, source, name } = draft
  const { catalog, createSqlTab } = useWorkbenchStore.getState()
  const dialect = getInsightDialect(connectionId, catalog?.dialect)
  const sql = dataset?.resolvedSql || writeSql(source, dialect)
  if (sql.trim()) createSqlTab(name || 'Insight', sql, { connectionId, dialect })
}
