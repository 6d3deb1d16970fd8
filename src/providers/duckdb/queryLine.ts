import { answerQuery } from '@/providers/common/answerQuery'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import { extractErrorMessage } from '@/shared/errorMessage'
import { keepInterrupting, type MemoryDatabase } from './memoryDatabase'
import { runSql } from './runSql'

const CANCELLED = 'Query cancelled.'

/** The queries of one database, each in its turn. Stopping one never hits what runs in another turn. */
export class QueryLine {
  /** Those that nobody has cancelled yet, the waiting ones too. */
  private readonly wanted = new Set<string>()
  private running?: { queryId: string; stop: () => void }

  constructor(private readonly database: MemoryDatabase) {}

  /** The time-out counts from the start of the query's turn; 0 is none. */
  run(request: QueryRequest, timeoutMs = 0): Promise<QueryResult> {
    return answerQuery(request, 'duckdb', async (queryId) => {
      this.wanted.add(queryId)
      try {
        return { resultSets: [await this.database.takeTurn(() => this.runNow(queryId, request, timeoutMs))] }
      } catch (error) {
        return { resultSets: [], error: this.wanted.has(queryId) ? extractErrorMessage(error) : CANCELLED }
      } finally {
        this.wanted.delete(queryId)
      }
    })
  }

  /** Whether the query was running or waiting. */
  cancel(queryId: string): boolean {
    if (!this.wanted.delete(queryId)) return false
    if (this.running?.queryId === queryId) this.running.stop()
    return true
  }

  private async runNow(queryId: string, request: QueryRequest, timeoutMs: number) {
    if (!this.wanted.has(queryId)) throw new Error(CANCELLED)
    const { connection } = this.database
    let endInterrupting: (() => void) | undefined
    const stop = () => {
      endInterrupting ??= keepInterrupting(connection)
    }
    const timer = timeoutMs > 0 ? setTimeout(stop, timeoutMs).unref() : undefined
    this.running = { queryId, stop }
    try {
      return await runSql(connection, request)
    } finally {
      clearTimeout(timer)
      endInterrupting?.()
      this.running = undefined
    }
  }
}
