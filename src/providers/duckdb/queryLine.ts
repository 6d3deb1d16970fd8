import type { DuckDBConnection } from '@duckdb/node-api'
import type { QueryOutput } from '@/providers/common/answerQuery'
import { limitTime, RunningQueries } from '@/providers/common/runningQueries'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import { extractErrorMessage } from '@/shared/errorMessage'
import { quoteIdent } from '@/shared/sql/quoting'
import { keepInterrupting, type MemorySession } from './memoryDatabase'
import { requireQuery, runSql } from './runSql'

/** The table that a query failed for the lack of. */
export const findMissingTable = (error: string): string | undefined =>
  /Table with name (.+) does not exist!/.exec(error)?.[1]

/** What no other session has. */
const describeOwn = async (connection: DuckDBConnection): Promise<string | undefined> => {
  const sql = `SELECT 1 FROM duckdb_tables() WHERE temporary UNION ALL
    SELECT 1 FROM duckdb_views() WHERE temporary AND NOT internal`
  return (await connection.runAndReadAll(sql)).currentRowCount > 0 ? 'temporary tables' : undefined
}

/** The queries of one session, each in its turn. Stopping one never hits what runs in another turn. */
export class QueryLine {
  private readonly queries = new RunningQueries()

  constructor(
    private readonly session: MemorySession,
    /** The table that stands in for a missing one in this text. */
    private readonly findStandIn?: (sql: string) => string | undefined,
  ) {}

  get isIdle(): boolean {
    return this.queries.isIdle
  }

  get waiting(): string[] {
    return this.queries.waiting
  }

  /** The time-out counts from the start of the query's turn; 0 is none. */
  run(request: QueryRequest, timeoutMs = 0): Promise<QueryResult> {
    const { connection } = this.session
    return this.takeTurn(request, timeoutMs, async () => ({
      resultSets: await runSql(connection, request),
      ownSession: await describeOwn(connection),
    }))
  }

  /** Runs the text only if it is a query. */
  read(request: QueryRequest, timeoutMs = 0): Promise<QueryResult> {
    return this.takeTurn(request, timeoutMs, async () => {
      await requireQuery(this.session.connection, request.sql)
      return { resultSets: await runSql(this.session.connection, request) }
    })
  }

  /** Whether the query was running or waiting. */
  cancel(queryId: string): Promise<boolean> {
    return this.queries.cancel(queryId)
  }

  private takeTurn(
    request: QueryRequest,
    timeoutMs: number,
    work: () => Promise<QueryOutput>,
  ): Promise<QueryResult> {
    return this.queries.run(request, 'duckdb', async (run) => {
      const { signal } = run
      const runNow = async () => {
        run.begin()
        const limit = limitTime(signal, timeoutMs)
        try {
          return await this.runWithStandIn(request.sql, () => this.runUntil(limit, work))
        } catch (error) {
          // The engine's error only says that the query was interrupted. The signal's reason says why.
          throw limit.aborted ? limit.reason : error
        }
      }
      return this.session.takeTurn(runNow, signal)
    })
  }

  /** The other name lasts no longer than the run, so that a mistyped one leaves nothing behind. */
  private async runWithStandIn(sql: string, run: () => Promise<QueryOutput>): Promise<QueryOutput> {
    try {
      return await run()
    } catch (error) {
      const missing = findMissingTable(extractErrorMessage(error))
      const table = missing && this.findStandIn?.(sql)
      if (!missing || !table) throw error
      const { connection } = this.session
      const view = quoteIdent(missing, 'duckdb')
      // The error may have ended the user's transaction.
      await connection.run(`CREATE TEMP VIEW ${view} AS FROM ${quoteIdent(table, 'duckdb')}`).catch(() => {
        throw error
      })
      const drop = () => connection.run(`DROP VIEW temp.${view}`).catch(() => {})
      const output = await run().finally(drop)
      const message = `There is no table ${missing}. The rows are from ${table}, the only table of the file.`
      return {
        ...output,
        ownSession: output.ownSession && (await describeOwn(connection)),
        messages: [message],
      }
    }
  }

  private async runUntil(signal: AbortSignal, work: () => Promise<QueryOutput>): Promise<QueryOutput> {
    let endInterrupting: (() => void) | undefined
    const stop = () => {
      endInterrupting = keepInterrupting(this.session.connection)
    }
    signal.addEventListener('abort', stop)
    try {
      return await work()
    } finally {
      signal.removeEventListener('abort', stop)
      endInterrupting?.()
    }
  }
}
