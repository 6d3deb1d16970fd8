import { getPreferredRowLimit } from '@/frontend/common/preferredRowLimit'
import { workbench } from '@/frontend/shell/workbench'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { InsightSource } from '@/shared/insights/insightSource'
import { getSourceRowLimit } from '@/shared/insights/source/getSourceRowLimit'
import { buildInsightDataset, type InsightDataset } from '@/shared/insights/source/insightDataset'
import { resolveSourceSql } from '@/shared/insights/source/resolveSourceSql'
import type { Failure } from '@/shared/outcome'

export type SourceQueryOutcome = { ok: true; dataset: InsightDataset } | Failure

/** Reads the rows of a source. Every failure is an outcome: this never rejects. */
export const runReadOnlySourceQuery = async (
  connectionId: string,
  source: InsightSource,
  dialect: SqlDialect,
): Promise<SourceQueryOutcome> => {
  try {
    const preferredLimit = getPreferredRowLimit()
    const rowLimit = getSourceRowLimit(source, preferredLimit)
    const sql =
      (await findLiveSql(connectionId, source)) ?? resolveSourceSql(source, dialect, preferredLimit).trim()
    if (!sql) return fail('No SQL query is configured for this data source.')
    const refusal = await findRefusal(sql, dialect)
    if (refusal) return fail(refusal)

    const { error, resultSets, executionTimeMs } = await workbench.query.execute({
      connectionId,
      sql,
      maxRows: rowLimit,
    })
    if (error) return fail(error)
    const dataset = buildInsightDataset(resultSets[0], { rowLimit, executionTimeMs, resolvedSql: sql })
    return { ok: true, dataset }
  } catch (error) {
    return fail(extractErrorMessage(error) || 'Failed to load dataset for Insight.')
  }
}

const fail = (error: string): Failure => ({ ok: false, error })

/** What the saved query says now; its snapshot serves once it is gone. */
const findLiveSql = async (connectionId: string, source: InsightSource): Promise<string | undefined> => {
  if (source.kind !== 'saved_query') return undefined
  try {
    const queries = await workbench.savedQueries.list(connectionId)
    return queries.find(({ id }) => id === source.savedQueryId)?.sql.trim() || undefined
  } catch {
    return undefined
  }
}

const findRefusal = async (sql: string, dialect: SqlDialect): Promise<string | null> => {
  try {
    const check = await workbench.insights.validateReadOnlySql(sql, dialect)
    if (check.ok) return null
    return (
      check.reason || 'Vuzuveru executes read-only SELECT queries only. Write or DDL statements are blocked.'
    )
  } catch (error) {
    const message = extractErrorMessage(error)
    return message ? `Read-only validation failed: ${message}` : 'Unable to validate read-only SQL safety.'
  }
}
