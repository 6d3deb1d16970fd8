import { workbench } from '@/frontend/shell/workbench'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractErrorMessage } from '@/shared/errorMessage'
import {
  getRowBudget,
  type ScorecardJob,
  type ScorecardSourceResult,
} from '@/shared/insights/engine/scorecard/sourcePlan'
import { readSummaryRows, type TableSummary } from '@/shared/insights/engine/scorecard/tableSummary'
import type { ScorecardTableSource } from '@/shared/insights/scorecard/scorecardMetricSource'
import { lowerSqlRowLimit } from '@/shared/sql/rowLimits/lowerSqlRowLimit'
import { type FailureTexts, listLiveSql, runReadOnlySelect } from './runReadOnlySourceQuery'

const SCORECARD_CONCURRENCY_CAP = 4

/** A row for each day of a century, and for some filters. */
const SUMMARY_ROWS = 100_000

const TEXTS: FailureTexts = {
  blank: 'No SQL query configured for metric source.',
  refused: 'Scorecard sources execute read-only SELECT queries only.',
  failed: 'Failed to load metric source.',
}

const loadWorkbook = async (worksheetId: string): Promise<ScorecardSourceResult> => {
  try {
    const workbook = await workbench.worksheets.get(worksheetId, false)
    return workbook ? { ok: true, workbook } : { ok: false, error: 'Formula Worksheet not found.' }
  } catch (error) {
    return { ok: false, error: extractErrorMessage(error) || TEXTS.failed }
  }
}

/** Runs what it is given in turn, a few at a time. */
const createQueue = (width: number) => {
  const waiting: (() => void)[] = []
  let running = 0
  return async <Result>(work: () => Promise<Result>): Promise<Result> => {
    if (running < width) running++
    else await new Promise<void>((resolve) => waiting.push(resolve))
    try {
      return await work()
    } finally {
      const next = waiting.shift()
      if (next) next()
      else running--
    }
  }
}

/** Executes the jobs of one run, for which the saved queries are listed once. It never rejects. */
export const createScorecardRun = (connectionId: string, dialect: SqlDialect) => {
  const enqueue = createQueue(SCORECARD_CONCURRENCY_CAP)
  let liveSql: Promise<Map<string, string>> | undefined

  const summarizeTable = async (
    source: ScorecardTableSource,
    summary: TableSummary,
  ): Promise<ScorecardSourceResult> => {
    const getSql = async () => {
      const { buildTableSummarySql } = await import('@/shared/insights/engine/scorecard/tableSummarySql')
      return buildTableSummarySql(source, summary, dialect)
    }
    const result = await runReadOnlySelect({ connectionId, dialect, rowLimit: SUMMARY_ROWS, getSql }, TEXTS)
    if (!result.ok) return result
    const { dataset } = result
    return { ok: true, dataset: { ...dataset, rows: readSummaryRows(dataset.rows, summary) } }
  }

  const executeSingleScorecardJob = async ({
    source,
    summary,
  }: ScorecardJob): Promise<ScorecardSourceResult> => {
    if (source.kind === 'worksheet_cell') return loadWorkbook(source.worksheetId)
    if (source.kind === 'table' && summary) return summarizeTable(source, summary)
    const rowLimit = getRowBudget(source)
    const getSql = async () => {
      if (source.kind === 'table') {
        const { buildScorecardTableSql } = await import('@/shared/insights/engine/scorecard/tableSourceSql')
        return buildScorecardTableSql(source, dialect)
      }
      liveSql ??= listLiveSql(connectionId)
      return lowerSqlRowLimit(
        (await liveSql).get(source.savedQueryId) || source.sqlSnapshot,
        rowLimit,
        dialect,
      )
    }
    return runReadOnlySelect({ connectionId, dialect, rowLimit, getSql }, TEXTS)
  }
  return (job: ScorecardJob): Promise<ScorecardSourceResult> => enqueue(() => executeSingleScorecardJob(job))
}
