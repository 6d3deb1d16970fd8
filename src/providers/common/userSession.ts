import { listTables } from '@/providers/safety/parseSql'
import type { SessionState } from '@/shared/connections/sessionState'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { QueryOutput } from './answerQuery'
import { describeLostSession } from './explainLostRun'
import { writePlainStatements } from './plainStatements'
import { isPlainQuery } from './rowCounting'
import type { SessionSlots } from './sessionSlots'
import { beginsTransaction, describeLostTransaction } from './transactionText'
import { CONNECTION_CLOSED } from './turns'
import { WaitingRuns } from './waitingRuns'

/** Something that is to be done in the user's session. */
export interface UserRun {
  /** Ends the wait for the session. */
  signal?: AbortSignal
  /** What the user runs. An edit of rows has none: it names its table in full. */
  sql?: string
  /** The program reads the text for itself, not for the user. */
  isReader?: boolean
  /** Stops this run when the user needs the session: they never wait for the program's own reads. */
  giveWay?: () => void
}

/** "aside": in another session, which isn't kept. That is for an edit, or a query that reads the same anywhere. */
type Turn = 'own' | 'aside'

/** Stops a program's own read in favour of the user. The read then looks for another session. */
export class GaveWayError extends Error {}

export interface Lasting extends Pick<SessionState, 'place'> {
  readonly isInTransaction: boolean
  /** The transaction ended without the user's word, during the last run. */
  wasRolledBack?: boolean
  /** `ownSession` of a result, as the server has told. By itself it's the place. */
  readonly own?: string
}

/** How one kind of server opens its sessions and takes them back. */
export interface SessionSource<Session> {
  /** Without the user's, which stays open. */
  slots: SessionSlots
  open(isUsers: boolean): Promise<Session>
  /** Whether it still works after it was idle. */
  isAlive(session: Session): Promise<boolean>
  /** Called after each use. Returns whether the session can be used again. */
  takeBack(session: Session, isReader?: boolean): Promise<boolean>
  /** Gives it back to its pool, or ends it. */
  release(session: Session, isUsable: boolean): void | Promise<void>
}

/** Joins what only the user's session has. */
export const joinOwn = (...things: (string | false | undefined)[]): string | undefined =>
  things.filter(Boolean).join(' and ') || undefined

/** What a result tells about the session that it comes from. */
export const tellSession = ({
  isInTransaction,
  place,
  own = place,
}: Lasting): Pick<QueryOutput, 'ownSession' | 'isUncommitted'> => ({
  ...(own && { ownSession: own }),
  ...(isInTransaction && { isUncommitted: true }),
})

/** For reading again what the user's session has shown. Throws if it would read other rows by now. */
export const requireUnchanged = (
  { place, own = place }: Pick<Lasting, 'place' | 'own'>,
  ownSession: string,
): void => {
  if (own === ownSession) return
  throw new Error('Your SQL session has changed since it read these rows. Run the query again first.')
}

/** SQL Server needs no semicolon before SET. */
const SETS = new RegExp(
  [
    String.raw`(?:^|; )(?:SET\b(?! NOCOUNT\b| @[^,;]*(?:;|$))|ALTER SESSION\b)`,
    String.raw`\bSET (?:ANSI|ARITH|CONCAT|DATE|LANGUAGE|LOCK|QUOTED|ROWCOUNT|TEXTSIZE|TRANSACTION)\w* \w`,
    String.raw`\b(?:SET_CONFIG|SP_SET_SESSION_CONTEXT|EXEC(?:UTE)? AS)\b`,
  ].join('|'),
)

/** Whatever runs behind one of these may read otherwise than in a new session. */
const CHANGES_SESSION = new RegExp(
  String.raw`${SETS.source}|(?:^|; )(?:RESET|DISCARD|LOCK)\b|\bUSE \[?\w|\b(?:(?:PG_)?TEMP|TEMPORARY)\b`,
)

/** The servers' own lists of their sessions, and of what these hold and wait for. */
const SESSION_LIST =
  /^(?:(?:pg_catalog\.)?pg_(?:stat_activity|locks)|(?:information_schema|performance_schema|sys)\.(?:processlist|threads|innodb_(?:trx|lock\w*)|data_lock\w*)|sys\.dm_(?:exec|os|tran)_\w+)$/

/** The number of the session that it runs in, which is another one elsewhere. Nobody minds that in a list. */
const OWN_NUMBER = /\b(?:pg_backend_pid|connection_id) ?\(\)|@@spid\b/gi

const NAMES_SESSION: Partial<Record<SqlDialect, RegExp>> = {
  postgres: /^SELECT PG_(?:TERMINATE|CANCEL)_BACKEND ?\( ?\d+ ?\)$/,
  mysql:
    /^(?:KILL (?:(?:HARD|SOFT) )?(?:CONNECTION |QUERY )?\d+|SHOW (?:(?:FULL )?PROCESSLIST|ENGINE \w+ STATUS))$/,
  tsql: /^(?:KILL \d+|(?:EXEC )?SP_WHO2?)$/,
  oracle: /^ALTER SYSTEM KILL SESSION ''(?: IMMEDIATE)?$/,
}

/**
 * Whether a text only lists the server's sessions, or ends one by its number. That is the same from anywhere, and who
 * wants to end what blocks the user's session can't wait for it.
 */
const isAboutSessions = (sql: string, dialect: SqlDialect): boolean => {
  // Long texts take time to read, and are about other things.
  if (sql.length > 1000) return false
  if (NAMES_SESSION[dialect]?.test(writePlainStatements(sql, dialect).replace(/;$/, ''))) return true
  const query = sql.replace(OWN_NUMBER, '0')
  const tables = listTables(query, dialect)
  return (
    tables.length > 0 && tables.every((table) => SESSION_LIST.test(table)) && isPlainQuery(query, dialect)
  )
}

/** The one session in which the user runs everything, for as long as the connection lives. */
export class UserSession<Session extends Lasting> {
  private kept?: Session
  private busy?: Pick<UserRun, 'giveWay'> & { holdsTransaction: boolean }
  /** The session reads as a new one would. */
  private isPlain = true
  private hasSettings = false
  private isClosed = false
  /** Why the user's next statement is refused: it may rely on what is gone with the last session. */
  private refusal = ''
  private readonly line = new WaitingRuns((run: UserRun) => this.admit(run))

  constructor(
    private readonly dialect: SqlDialect,
    private readonly source: SessionSource<Session>,
  ) {}

  /** The session as the last turn left it, also while something runs in it. */
  get latest(): Session | undefined {
    return this.kept
  }

  /** The session, unless the user runs something in it or waits for it. */
  get atRest(): Session | undefined {
    const isWanted = (this.busy && !this.busy.giveWay) || this.line.has(({ isReader }) => !isReader)
    return isWanted ? undefined : this.kept
  }

  /** Whether the user has a transaction open, as far as the server has told. */
  get isInTransaction(): boolean {
    return this.busy?.holdsTransaction ?? this.kept?.isInTransaction ?? false
  }

  get place(): string | undefined {
    return this.kept?.place
  }

  /** Lends the session to one run or one edit. Rejects when none can be had. */
  async lend<T>(use: (session: Session) => Promise<T>, run: UserRun = {}): Promise<T> {
    if ((await this.takeTurn(run)) === 'aside') return this.lendOther(use, run.signal)
    const { source } = this
    let session = this.kept
    try {
      if (session && !(await source.isAlive(session))) {
        await this.lose(session, session.isInTransaction)
        session = undefined
      }
      this.requireNothingLost(run)
      session ??= await source.open(true)
      session.wasRolledBack = false
      this.hasSettings ||= !this.isPlain && SETS.test(writePlainStatements(run.sql ?? '', this.dialect))
      return await use(session)
    } finally {
      const isUsable = session && (await source.takeBack(session, run.isReader)) && !this.isClosed
      // The run itself has told what became of its transaction.
      if (session && !isUsable) await this.lose(session, false)
      this.endTurn(isUsable ? session : undefined)
    }
  }

  /** Lends a session that must be left as it was. */
  lendOther<T>(use: (session: Session) => Promise<T>, signal?: AbortSignal): Promise<T> {
    const { source } = this
    return source.slots.use(async () => {
      const session = await source.open(false)
      try {
        return await use(session)
      } finally {
        await source.release(session, await source.takeBack(session))
      }
    }, signal)
  }

  /** What runs in the session ends it. */
  async close(): Promise<void> {
    this.isClosed = true
    this.line.refuse(new Error(CONNECTION_CLOSED))
    this.source.slots.close()
    const { kept } = this
    this.kept = undefined
    if (kept && !this.busy) await this.source.release(kept, false)
  }

  private async takeTurn(run: UserRun): Promise<Turn> {
    if (this.busy && run.sql && !run.isReader && isAboutSessions(run.sql, this.dialect)) return 'aside'
    if (!run.isReader) {
      this.busy?.giveWay?.()
      this.line.refuse(new GaveWayError(), ({ giveWay }) => giveWay !== undefined)
    }
    return this.line.take(run)
  }

  private async lose(session: Session, isInTransaction: boolean): Promise<void> {
    const own = joinOwn(this.hasSettings && 'settings', session.own ?? session.place)
    this.refusal = [
      ...(isInTransaction ? [describeLostTransaction('', this.dialect)] : []),
      ...(own ? [`${describeLostSession(own)} This statement was not run.`] : []),
    ].join('\n')
    await this.source.release(session, false)
  }

  /** Refuses a statement once, and those behind it. */
  private requireNothingLost({ isReader }: UserRun): void {
    if (!this.refusal) return
    const error = new Error(this.refusal)
    if (!isReader) this.refusal = ''
    // What waits for a transaction is refused with the end of this turn.
    if (!this.busy?.holdsTransaction) this.line.refuse(error)
    throw error
  }

  private admit({ sql, isReader, giveWay }: UserRun): Turn | undefined {
    const isEdit = sql === undefined
    if (!this.isInTransaction && !isReader && (isEdit || (this.busy && this.runsAnywhere(sql)))) {
      return 'aside'
    }
    if (this.busy) return undefined
    const holdsTransaction = this.isInTransaction || (!isEdit && beginsTransaction(sql, this.dialect))
    this.busy = { holdsTransaction, giveWay }
    this.isPlain &&= isEdit || !CHANGES_SESSION.test(writePlainStatements(sql, this.dialect))
    return 'own'
  }

  /** Two runs that need the same state of the session never run beside each other. In doubt, one waits. */
  private runsAnywhere(sql: string): boolean {
    return (
      this.isPlain &&
      !this.kept?.own &&
      !this.place &&
      // Spares the reading of a long dump.
      /\b(?:SELECT|WITH)\b/i.test(sql.slice(0, 1000)) &&
      // The session's variables and temporary tables.
      !/[@#]/.test(sql) &&
      isPlainQuery(sql, this.dialect)
    )
  }

  private endTurn(kept: Session | undefined): void {
    const hasBrokenOff = this.busy?.holdsTransaction && (!kept || kept.wasRolledBack)
    this.kept = kept
    this.isPlain ||= !kept
    this.hasSettings &&= kept !== undefined
    this.busy = undefined
    if (hasBrokenOff) {
      this.line.refuse(
        new Error('This statement was not run: the transaction that it waited for has broken off.'),
      )
    }
    this.line.advance()
  }
}
