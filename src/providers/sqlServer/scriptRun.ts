import type { QueryOutput } from '@/providers/common/answerQuery'
import { explainLostRun } from '@/providers/common/explainLostRun'
import { explainStop } from '@/providers/common/explainStop'
import { ResultPage } from '@/providers/common/resultPage'
import { extractRichSqlError, readErrorLine } from '@/providers/common/richSqlError'
import { RowCounting } from '@/providers/common/rowCounting'
import { type Run, TimedOutError } from '@/providers/common/runningQueries'
import { SOME_MAY_LAST } from '@/providers/common/scriptProgress'
import { beginsTransaction, ROLLED_BACK } from '@/providers/common/transactionText'
import { tellSession } from '@/providers/common/userSession'
import { countOf } from '@/shared/counts'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultColumn, ResultSet } from '@/shared/data/queryResult'
import { placeOfLine } from '@/shared/sql/editorText/lineAt'
import { splitTsqlBatches, type TsqlBatch } from '@/shared/sql/tsqlBatches'
import type { ServerColumn } from './client/readAnswer'
import type { BatchReceiver, ServerSession } from './client/serverSession'
import { describeOwn, isLockTimeout } from './withSession'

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

const TIMEOUT_MS = 120_000

const LOCKED = 'Your open transaction may hold these rows: run COMMIT or ROLLBACK, then try again.'

/** After most errors the server goes on with the next statement, so it's no use to name the one that failed. */
const OTHERS_LAST = 'Other statements of the text took effect: check which ones before you run it again.'

const ENDS_TRANSACTION = /\b(?:COMMIT|ROLLBACK)\b/i

/** Lends a session for as long as the work lasts. */
type Lend = (use: (session: ServerSession) => Promise<void>) => Promise<void>

/** One run of a text, batch by batch. */
export class ScriptRun {
  private readonly resultSets: ResultSet[] = []
  private readonly messages: string[] = []
  private session?: ServerSession
  /** A transaction of an earlier run was open when this one began. */
  private wasOpen = false
  /** The transaction that the text began is undone, since the text failed. */
  private isUndone = false
  private batch?: TsqlBatch
  private hasChanges = false
  private hasCommitted = false

  constructor(
    private readonly request: QueryRequest,
    /** The run reads for the program, in a transaction of its own. */
    private readonly isReader: boolean,
    private readonly run: Run,
  ) {}

  /** Never rejects. All batches share one session, and so a transaction, a temporary table or USE spans them. */
  async start(lend: Lend): Promise<QueryOutput> {
    const { resultSets, messages } = this
    const batches = splitTsqlBatches(this.request.sql)
    if (!batches.length) return { resultSets, messages }
    try {
      await lend((session) => this.runBatches(session, batches))
    } catch (error) {
      const line = readErrorLine(error, this.batch?.firstLine)
      const stoppedAt = line && placeOfLine(this.request.sql, line)
      return { resultSets, messages, error: this.explain(error), stoppedAt }
    }
    if (!resultSets.length) resultSets.push({ columns: [], rows: [], rowCount: 0, affectedRows: 0 })
    if (!this.session || this.isReader) return { resultSets, messages }
    const { isInTransaction } = this.session
    const own = describeOwn(this.session, this.request.sql)
    return { resultSets, messages, ...tellSession({ isInTransaction, own }) }
  }

  private async runBatches(session: ServerSession, batches: TsqlBatch[]): Promise<void> {
    this.session = session
    this.wasOpen = session.isInTransaction
    try {
      for (const batch of batches) {
        this.batch = batch
        await this.runBatch(session, batch.text)
        this.noteProgress(session)
      }
    } catch (error) {
      await session.idle
      this.isUndone = this.mustUndo(session)
      if (this.isUndone) await session.send('ROLLBACK TRANSACTION')
      throw error
    }
  }

  private noteProgress({ isInTransaction }: ServerSession): void {
    if (!isInTransaction) this.hasCommitted = this.hasChanges
  }

  private get mayHaveBegun(): boolean {
    return !this.wasOpen && beginsTransaction(this.request.sql, 'tsql')
  }

  private mustUndo({ isLost, isInTransaction }: ServerSession): boolean {
    return !isLost && isInTransaction && this.mayHaveBegun
  }

  /** The server's own words, and what has become of the user's changes. */
  private explain(error: unknown): string {
    const hint = ' The database server may be busy or the connection was interrupted.'
    const text = extractRichSqlError(error, this.batch) + (error instanceof TimedOutError ? hint : '')
    const { session, request, wasOpen, mayHaveBegun } = this
    if (this.isReader && isLockTimeout(error)) return `${text}\n${LOCKED}`
    if (!session || this.isReader) return text
    const hadTransaction = wasOpen || mayHaveBegun
    if (session.isLost) {
      return explainLostRun(error, request.sql, 'tsql', { hadTransaction, own: session.place })
    }
    const isUndone = this.isUndone || this.mustUndo(session)
    // Some errors make the server end the transaction, unless the text had ended it before.
    const isEnded = hadTransaction && !isUndone && !session.isInTransaction
    if (isEnded && ENDS_TRANSACTION.test(request.sql)) return `${text}\n${SOME_MAY_LAST}`
    const wasRolledBack = isUndone || isEnded
    const othersLast = wasRolledBack ? this.hasCommitted : this.hasChanges
    const lines = [text, ...(wasRolledBack ? [ROLLED_BACK] : []), ...(othersLast ? [OTHERS_LAST] : [])]
    return lines.length > 1 ? lines.join('\n') : explainStop(text, error, request.sql, 'tsql')
  }

  private async runBatch(session: ServerSession, batch: string): Promise<void> {
    const pages: ResultPage[] = []
    const stop = async () => session.cancel()
    const counting = new RowCounting(batch, 'tsql', stop)
    const receiver: BatchReceiver = {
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
        this.hasChanges = true
        this.noteProgress(session)
      },
      onMessage: (message) => {
        this.messages.push(message)
      },
    }
    const { timeoutMs = TIMEOUT_MS } = this.request
    const resultSets = await counting.follow(async () => {
      const rowsAffected = await this.run.send(stop, () => session.runBatch(batch, receiver), timeoutMs)
      if (!pages.length) {
        const count = rowsAffected.reduce((sum, rows) => sum + rows, 0)
        this.messages.push(`(${countOf(count, 'row')} affected)`)
      }
      return pages.map((page, index) => {
        const affectedRows = rowsAffected[index]
        return { ...page.finish(), ...(affectedRows === undefined ? {} : { affectedRows }) }
      })
    })
    this.resultSets.push(...resultSets)
  }
}
