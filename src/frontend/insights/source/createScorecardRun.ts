/*
 * Executes the source jobs of one scorecard run, at most four at a time. A job passes through the
 * run's queue to a workbook, a table reader or a saved query, and comes back as a result that is
 * either ok or carries an error text. The table reader and the list of saved queries are made when
 * a job first needs them, then shared by the later jobs of the run.
 */
import { readWorkbook } from '@/frontend/worksheets/readWorkbook'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractErrorMessage } from '@/shared/errorMessage'
import {
  getRowBudget,
  type ScorecardJob,
  type ScorecardSourceResult,
} from '@/shared/insights/engine/scorecard/sourcePlan'
import { lowerSqlRowLimit } from '@/shared/sql/rowLimits/lowerSqlRowLimit'
import type { TableReader } from './createTableReader'
import { type FailureTexts, listLiveQueries, runReadOnlySelect } from './runReadOnlySourceQuery'

const SCORECARD_CONCURRENCY_CAP = 4

const TEXTS: FailureTexts = {
  blank: 'No SQL query configured for metric source.',
  refused: 'Scorecard sources execute read-only SELECT queries only.',
  failed: 'Failed to load metric source.',
}

const loadWorkbook = async (worksheetId: string): Promise<ScorecardSourceResult> => {
  const workbook = await readWorkbook(worksheetId, false)
  return workbook ? { ok: true, workbook } : { ok: false, error: 'Formula Worksheet not found.' }
}

/** Runs tasks in order, a few at a time. */
const createQueue = (width: number) => {
  const waiting: (() => void)[] = []
  let running = 0
  return async <Result>(work: () => Promise<Result>): Promise<Result> => {
    // A finishing task hands its place straight to the one that has waited longest, so the count
    // drops only when nobody waits. With a width of 4, a fifth task waits; when one of the four
    // ends, the fifth starts and the count stays 4.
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
  let tables: Promise<TableReader> | undefined
  let liveQueries: ReturnType<typeof listLiveQueries> | undefined

  const executeSingleScorecardJob = async ({
    source,
    summary,
  }: ScorecardJob): Promise<ScorecardSourceResult> => {
    if (source.kind === 'worksheet_cell') return loadWorkbook(source.worksheetId)
    if (source.kind === 'table') {
      tables ??= import('./createTableReader').then(({ createTableReader }) =>
        createTableReader(connectionId, dialect, TEXTS),
      )
      const { readTable, summarizeTable } = await tables
      return summary ? summarizeTable(source, summary) : readTable(source)
    }
    const rowLimit = getRowBudget(source)
    const getSql = async () => {
      // The promise is kept rather than its outcome, so jobs that start together share one
      // listing.
      liveQueries ??= listLiveQueries(connectionId)
      return lowerSqlRowLimit(
        (await liveQueries).get(source.savedQueryId)?.sql || source.sqlSnapshot,
        rowLimit,
        dialect,
      )
    }
    const isLimitOpen = source.maxRows === undefined
    return runReadOnlySelect({ connectionId, dialect, rowLimit, isLimitOpen, getSql }, TEXTS)
  }
  // The catch stands outside the queue, so a failed job has given up its place before its error
  // becomes a result.
  return (job: ScorecardJob): Promise<ScorecardSourceResult> =>
    enqueue(() => executeSingleScorecardJob(job)).catch((error) => ({
      ok: false,
      error: extractErrorMessage(error) || TEXTS.failed,
    }))
}
