import { limitTime, RunningQueries } from '@/providers/common/runningQueries'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult, ResultSet } from '@/shared/data/queryResult'
import { keepInterrupting, type MemorySession } from './memoryDatabase'
import { requireQuery, runSql } from './runSql'

/** The queries of one session, each in its turn. Stopping one never hits what runs in another turn. */
export class QueryLine {
  private readonly queries = new RunningQueries()

  constructor(private readonly session: MemorySession) {}

  get isIdle(): boolean {
    return this.queries.isIdle
  }

  /** The time-out counts from the start of the query's turn; 0 is none. */
  run(request: QueryRequest, timeoutMs = 0): Promise<QueryResult> {
    return this.takeTurn(request, timeoutMs, () => runSql(this.session.connection, request))
  }

  /** Runs the text only if it is a query. */
  read(request: QueryRequest, timeoutMs = 0): Promise<QueryResult> {
    return this.takeTurn(request, timeoutMs, async () => {
      await requireQuery(this.session.connection, request.sql)
      return runSql(this.session.connection, request)
    })
  }

  /** Whether the query was running or waiting. */
  cancel(queryId: string): Promise<boolean> {
    return this.queries.cancel(queryId)
  }

  private takeTurn(
    request: QueryRequest,
    timeoutMs: number,
    work: () => Promise<ResultSet[]>,
  ): Promise<QueryResult> {
    return this.queries.run(request, 'duckdb', async (run) => {
      const { signal } = run
      const runNow = async () => {
        run.begin()
        const limit = limitTime(signal, timeoutMs)
        try {
          return await this.runUntil(limit, work)
        } catch (error) {
          // The engine's error only says that the query was interrupted. The signal's reason says why.
          throw limit.aborted ? limit.reason : error
        }
      }
      return { resultSets: await this.session.takeTurn(runNow, signal) }
    })
  }

  private async runUntil(signal: AbortSignal, work: () => Promise<ResultSet[]>): Promise<ResultSet[]> {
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
