import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { InsightSource } from '@/shared/insights/insightSource'
import { getInsightDialect } from '@/shared/insights/source/getInsightDialect'
import { writtenSql } from '@/shared/insights/source/writtenSql'
import { buildSelectTopSql } from '@/shared/sql/objectSql'

const STARTER_ROWS = 1000

/** For a source that hasn't been run. */
const writeSql = (source: InsightSource, dialect: SqlDialect): string =>
  source.kind === 'table'
    ? buildSelectTopSql({ schema: source.schema, name: source.tableName }, dialect, STARTER_ROWS)
    : writtenSql(source)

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
