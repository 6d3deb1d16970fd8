import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractErrorMessage } from '@/shared/errorMessage'
import { answerQuery, type QueryOutput } from './answerQuery'

/** The queries that are running or waiting, each of which can be cancelled by its id. */
export class RunningQueries {
  private readonly controllers = new Map<string, AbortController>()

  constructor(private readonly dialect: SqlDialect) {}

  get isIdle(): boolean {
    return this.controllers.size === 0
  }

  /** The signal tells `run` to stop. The signal's reason then becomes the query's error. */
  run(request: QueryRequest, run: (signal: AbortSignal) => Promise<QueryOutput>): Promise<QueryResult> {
    return answerQuery(request, this.dialect, async (queryId) => {
      const controller = new AbortController()
      this.controllers.set(queryId, controller)
      try {
        return await run(controller.signal)
      } catch (error) {
        return { resultSets: [], error: extractErrorMessage(error) }
      } finally {
        this.controllers.delete(queryId)
      }
    })
  }

  /** Whether there was such a query. */
  cancel(queryId: string): boolean {
    const controller = this.controllers.get(queryId)
    controller?.abort(new Error('Query cancelled.'))
    return controller !== undefined
  }
}

/** A signal that also aborts when the time-out is over, counted from now. 0 means no time-out. */
export const limitTime = (signal: AbortSignal, timeoutMs = 0): AbortSignal => {
  if (timeoutMs <= 0) return signal
  const limit = new AbortController()
  const end = () => limit.abort(new Error(`Query timed out after ${Math.round(timeoutMs / 1000)}s.`))
  setTimeout(end, timeoutMs).unref()
  return AbortSignal.any([signal, limit.signal])
}
