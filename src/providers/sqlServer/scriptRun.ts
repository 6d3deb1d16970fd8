import type { QueryOutput } from '@/providers/common/answerQuery'
import { LastingChanges, SOME_MAY_LAST } from '@/providers/common/lastingChanges'
import { ResultPage } from '@/providers/common/resultPage'
import { extractRichSqlError } from '@/providers/common/richSqlError'
import { RowCounting } from '@/providers/common/rowCounting'
import { beginsTransaction, describeLostTransaction, ROLLED_BACK } from '@/providers/common/transactionText'
import { countOf } from '@/shared/counts'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultColumn, ResultSet } from '@/shared/data/queryResult'
import type { ServerColumn } from './client/readAnswer'
import type { ServerSession } from './client/serverSession'

/** For a result's columns, the server tells which one it numbers, but not which ones are the key. */
const describeColumn = ({
  name,
  dataType = 'NVARCHAR',
  nullable,
  isIdentity,
}: ServerColumn): ResultColumn => ({
  name,
  dataType,
  nullable,
  ...(isIdentity ? { isIdentity, isPrimaryKey: true } : {}),
})

/** No timer can run for longer. */
const LONGEST_TIMEOUT_MS = 2 ** 31 - 1

const ENDS_TRANSACTION = /\b(?:COMMIT|ROLLBACK)\b/i

/** Lends a session for as long as the work lasts. */
type Lend = (use: (session: ServerSession) => Promise<void>) => Promise<void>

/** One run of a text, batch by batch. */
export class ScriptRun {
  private readonly resultSets: ResultSet[] = []
  private readonly messages: string[] = []
  private readonly aborting = new AbortController()
  /** Rejects with the reason of the abort, and never resolves. */
  private readonly aborted: Promise<never>
  private session?: ServerSession
  /** A transaction of an earlier run was open when this one began. */
  private wasOpen = false
  /** The transaction that the text began is undone, since the text failed. */
  private isUndone = false
  private readonly changes: LastingChanges

  constructor(
    private readonly request: QueryRequest,
    private readonly batches: string[],
    /** The run reads for the program, in a transaction of its own. */
    private readonly isReader: boolean,
  ) {
    this.changes = new LastingChanges(request.sql)
    const { signal } = this.aborting
    this.aborted = new Promise((_, reject) => {
      signal.addEventListener('abort', () => reject(signal.reason))
    })
  }

  /** Tells the server to stop and ends the run at once, with the reason as its error. */
  abort(reason: string): void {
    this.session?.cancel()
    this.aborting.abort(new Error(reason))
  }

  /** Never rejects. All batches share one session, and so a transaction, a temporary table or USE spans them. */
  async run(lend: Lend): Promise<QueryOutput> {
    const { resultSets, messages } = this
    try {
      await Promise.race([lend((session) => this.runBatches(session)), this.aborted])
    } catch (error) {
      return { resultSets, messages, error: this.explain(error) }
    }
    if (!resultSets.length) resultSets.push({ columns: [], rows: [], rowCount: 0, affectedRows: 0 })
    return { resultSets, messages }
  }

  private async runBatches(session: ServerSession): Promise<void> {
    // It may have been cancelled while it waited for its turn.
    this.aborting.signal.throwIfAborted()
    this.session = session
    this.wasOpen = session.isInTransaction
    try {
      for (const batch of this.batches) {
        await this.runBatch(session, batch)
        this.changes.add(false, session.isInTransaction)
      }
    } catch (error) {
      await session.idle
      this.isUndone = this.mustUndo(session)
      if (this.isUndone) await session.send('ROLLBACK TRANSACTION')
      throw error
    }
  }

  private get mayHaveBegun(): boolean {
    return !this.wasOpen && beginsTransaction(this.request.sql, 'tsql')
  }

  private mustUndo({ isLost, isInTransaction }: ServerSession): boolean {
    return !isLost && isInTransaction && this.mayHaveBegun
  }

  /** The server's own words, and what has become of the user's changes. */
  private explain(error: unknown): string {
    const text = extractRichSqlError(error)
    const { session, request, wasOpen, mayHaveBegun } = this
    if (!session || this.isReader) return text
    const hadTransaction = wasOpen || mayHaveBegun
    if (session.isLost) return hadTransaction ? describeLostTransaction(request.sql, 'tsql') : text
    const isUndone = this.isUndone || this.mustUndo(session)
    // Some errors make the server end the transaction, unless the text had ended it before.
    const isEnded = hadTransaction && !isUndone && !session.isInTransaction
    if (isEnded && ENDS_TRANSACTION.test(request.sql)) return `${text}\n${SOME_MAY_LAST}`
    const wasRolledBack = isUndone || isEnded
    return this.changes.explain(wasRolledBack ? `${text}\n${ROLLED_BACK}` : text, wasRolledBack)
  }

  private async runBatch(session: ServerSession, batch: string): Promise<void> {
    const { signal } = this.aborting
    signal.throwIfAborted()
    const pages: ResultPage[] = []
    const counting = new RowCounting(batch, 'tsql', async () => session.cancel())
    const answer = session.runBatch(batch, {
      onColumns: (columns) => {
        const page = new ResultPage(columns.map(describeColumn), this.request)
        pages.push(page)
        return (readValues) => {
          page.add(readValues)
          // With some settings, stopping a statement ends its transaction.
          if (this.isReader || !session.isInTransaction) counting.watch(page)
        }
      },
      onChange: () => {
        this.changes.add(true, session.isInTransaction)
      },
      onMessage: (message) => {
        if (!signal.aborted) this.messages.push(message)
      },
    })
    const timer = this.startTimer()
    try {
      const rowsAffected = await Promise.race([answer, this.aborted])
      this.resultSets.push(
        ...pages.map((page, index) => {
          const affectedRows = rowsAffected[index]
          return { ...page.finish(), ...(affectedRows === undefined ? {} : { affectedRows }) }
        }),
      )
      if (pages.length) return
      const count = rowsAffected.reduce((sum, rows) => sum + rows, 0)
      this.messages.push(`(${countOf(count, 'row')} affected)`)
    } catch (error) {
      const uncounted = signal.aborted ? undefined : await counting.end()
      if (!uncounted) throw error
      this.resultSets.push(uncounted)
    } finally {
      clearTimeout(timer)
      await counting.end()
    }
  }

  private startTimer(): NodeJS.Timeout | undefined {
    const { timeoutMs } = this.request
    if (!timeoutMs || !Number.isFinite(timeoutMs) || timeoutMs < 0) return
    const reason = `Query timed out after ${Math.round(timeoutMs / 1000)}s. The database server may be busy or the connection was interrupted.`
    return setTimeout(() => this.abort(reason), Math.min(timeoutMs, LONGEST_TIMEOUT_MS))
  }
}
