import type { QueryOutput } from '@/providers/common/answerQuery'
import { ResultPage } from '@/providers/common/resultPage'
import { extractRichSqlError } from '@/providers/common/richSqlError'
import { RowCounting } from '@/providers/common/rowCounting'
import { beginsTransaction } from '@/providers/common/transactionText'
import { countOf } from '@/shared/counts'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultColumn, ResultSet } from '@/shared/data/queryResult'
import type { ActiveSqlServerConnection } from './activeConnection'
import type { ServerColumn } from './client/readAnswer'
import type { ServerSession } from './client/serverSession'
import { withSession } from './withSession'

/** The server tells of a result's columns which one it numbers, and not which are the key. */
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

const NAMES_TEMPORARY_TABLE = /(?<![\w#])#\w/
const USE = /\bUSE\b/i

/** One run of a text, batch by batch. */
export class ScriptRun {
  private readonly resultSets: ResultSet[] = []
  private readonly messages: string[] = []
  private readonly aborting = new AbortController()
  /** Rejects with the reason, and never resolves. */
  private readonly aborted: Promise<never>
  private session?: ServerSession

  constructor(private readonly request: QueryRequest) {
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
  async run(connection: ActiveSqlServerConnection, batches: string[]): Promise<QueryOutput> {
    const { resultSets, messages } = this
    const done = withSession(
      connection,
      async (session) => {
        // It may have been cancelled while it waited for its turn.
        this.aborting.signal.throwIfAborted()
        this.session = session
        const { sql } = this.request
        // In another database the program would read the wrong tables: a session that goes there isn't kept.
        session.hasTemporaryTables =
          (session.hasTemporaryTables || NAMES_TEMPORARY_TABLE.test(sql)) && !USE.test(sql)
        for (const batch of batches) await this.runBatch(session, batch)
      },
      { beginsTransaction: beginsTransaction(this.request.sql, 'tsql') },
    )
    try {
      await Promise.race([done, this.aborted])
    } catch (error) {
      return { resultSets, messages, error: extractRichSqlError(error) }
    }
    if (!resultSets.length) resultSets.push({ columns: [], rows: [], rowCount: 0, affectedRows: 0 })
    return { resultSets, messages }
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
          // Some settings end a transaction with a statement that is stopped.
          if (!session.isInTransaction) counting.watch(page)
        }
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
