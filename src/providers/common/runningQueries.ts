import type { QueryRequest } from '@/shared/data/queryRequest'
import { QUERY_CANCELLED, type QueryResult } from '@/shared/data/queryResult'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractErrorMessage } from '@/shared/errorMessage'
import { answerQuery, type QueryOutput } from './answerQuery'
import { isPlainQuery } from './rowCounting'

/** Has the server stop what a session does. */
export type Stop = () => Promise<unknown>

/** `Run.send` for one session. */
export type Send = <T>(work: (stop: Stop) => Promise<T>) => Promise<T>

/** One query or change, from the moment it is asked for. It can be stopped at any time. */
export class Run {
  private readonly controller = new AbortController()
  /** Aborts with the reason that the user is told. */
  readonly signal = this.controller.signal
  hasBegun = false

  stop(reason: StoppedError): void {
    this.controller.abort(reason)
  }

  /** To be called right before each statement goes out: once a run is stopped, it sends nothing more. */
  begin(): void {
    this.signal.throwIfAborted()
    this.hasBegun = true
  }

  /**
   * Does the work of one statement on a server, where a stop ends it. Waits for a late stop, which would hit the
   * session's next statement.
   */
  async send<T>(tellServer: Stop, work: (stop: Stop) => Promise<T>, timeoutMs?: number): Promise<T> {
    this.begin()
    const stops: Promise<unknown>[] = []
    const stop = () => {
      const told = tellServer()
      stops.push(told)
      return told
    }
    const signal = limitTime(this.signal, timeoutMs)
    signal.addEventListener('abort', stop)
    try {
      return await work(stop)
    } catch (error) {
      const { aborted, reason } = signal
      if (!aborted) throw error
      if (reason instanceof StoppedError) reason.hasHit = true
      throw reason
    } finally {
      signal.removeEventListener('abort', stop)
      await Promise.all(stops)
    }
  }

  /** The work's outcome; if the run is stopped before it sends anything, at once the reason. */
  finish<T>(work: Promise<T>): Promise<T> {
    const { signal } = this
    const stopped = new Promise<never>((_, reject) => {
      signal.addEventListener('abort', () => {
        if (!this.hasBegun) reject(signal.reason)
      })
    })
    return Promise.race([work, stopped])
  }
}

interface TrackedRun {
  run: Run
  end: Promise<object>
}

/** All that runs or waits on a connection. Each can be cancelled by its id. */
export class RunningQueries {
  private readonly runs = new Map<string, TrackedRun>()

  get isIdle(): boolean {
    return this.runs.size === 0
  }

  /** The ids of those that have sent nothing yet. */
  get waiting(): string[] {
    return [...this.runs].flatMap(([queryId, { run }]) => (run.hasBegun ? [] : queryId))
  }

  /** Never rejects: a failure is the result's error. */
  run(
    request: QueryRequest,
    dialect: SqlDialect,
    work: (run: Run) => Promise<QueryOutput>,
  ): Promise<QueryResult> {
    return answerQuery(request, dialect, async (queryId) => {
      try {
        return await this.track(queryId, async (run) => {
          const output = await work(run)
          // It changed nothing, and for MySQL a SLEEP that is stopped succeeds.
          if (run.signal.aborted && !output.error && isPlainQuery(request.sql, dialect))
            throw run.signal.reason
          return output
        })
      } catch (error) {
        return { resultSets: [], error: extractErrorMessage(error) }
      }
    })
  }

  /** Lets `cancel` stop the work. */
  async track<T extends object>(queryId: string, work: (run: Run) => Promise<T>): Promise<T> {
    const run = new Run()
    const tracked = { run, end: run.finish(work(run)) }
    this.runs.set(queryId, tracked)
    try {
      return await tracked.end
    } finally {
      if (this.runs.get(queryId) === tracked) this.runs.delete(queryId)
    }
  }

  /** Waits for the end, and returns whether this was it: a statement may be done before the stop arrives. */
  async cancel(queryId: string): Promise<boolean> {
    const tracked = this.runs.get(queryId)
    if (!tracked) return false
    tracked.run.stop(new StoppedError(QUERY_CANCELLED))
    return tracked.end.then(
      (outcome) => 'error' in outcome && outcome.error !== undefined,
      () => true,
    )
  }

  async cancelAll(): Promise<void> {
    await Promise.all(Array.from(this.runs.keys(), (queryId) => this.cancel(queryId)))
  }
}

/** The reason of a stopped run, which becomes its error. */
export class StoppedError extends Error {
  /** A statement was running by then. */
  hasHit = false
}

export class TimedOutError extends StoppedError {}

/** A signal that also aborts when the time-out is over, counted from now. 0 means no time-out. */
export const limitTime = (signal: AbortSignal, timeoutMs = 0): AbortSignal => {
  if (timeoutMs <= 0) return signal
  const limit = new AbortController()
  const end = () => limit.abort(new TimedOutError(`Query timed out after ${Math.round(timeoutMs / 1000)}s.`))
  setTimeout(end, timeoutMs).unref()
  return AbortSignal.any([signal, limit.signal])
}
