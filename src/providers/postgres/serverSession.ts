import { DatabaseError, type PoolClient } from 'pg'
import { LastingChanges } from '@/providers/common/lastingChanges'

/** Errors with which the server ends the session: a shutdown, a lost line, too long idle in a transaction. */
const ENDS_SESSION = /^(57P|08|25P03)/

/** Only such an error says that the statement has ended and the next one can come. */
const isStatementError = (error: unknown): boolean =>
  error instanceof DatabaseError && !ENDS_SESSION.test(error.code ?? '')

/** Stands around a read in the user's transaction, and puts back whatever the read may have left. */
const SAVEPOINT = 'program_reads'

/** For what isn't the user's text. His temporary tables don't hide others. */
const LIKE_OTHER_SESSIONS = `RESET search_path; RESET timezone; RESET datestyle;
  SELECT set_config('search_path', concat_ws(', ', nullif(current_setting('search_path'), ''), 'pg_temp'), true);`

/** One session of the server, lent to one run or one edit at a time. */
export class ServerSession {
  /** The server's process that works for it, once that has told. */
  pid?: number
  /** The server may still be at work in it, or out of reach. */
  isLost = false
  wasRolledBack = false
  /** The last transaction has done more than read. */
  hasChanges = false
  /** Those of the text that ran last. */
  changes = new LastingChanges('')
  /** They can be seen only here. */
  hasUncommittedChanges = false

  constructor(readonly client: PoolClient) {}

  get isInTransaction(): boolean {
    return this.client.getTransactionStatus() === 'T' || this.hasFailedTransaction
  }

  /** The server refuses everything in it but its end. */
  get hasFailedTransaction(): boolean {
    return this.client.getTransactionStatus() === 'E'
  }

  /** To be called after what the user ran: later the program may be at work here. */
  noteChanges(): void {
    this.hasUncommittedChanges = this.hasChanges && this.client.getTransactionStatus() === 'T'
  }

  async send<T>(work: (client: PoolClient) => Promise<T>): Promise<T> {
    if (this.isLost) throw new Error('The connection is lost.')
    try {
      return await work(this.client)
    } catch (error) {
      if (!isStatementError(error)) this.isLost = true
      throw error
    }
  }

  /** Learns who works for the session. That also shows whether it is still there. */
  async start(firstSql = ''): Promise<void> {
    const answer = await this.send((client) =>
      client.query<{ pid: number }>(`${firstSql}SELECT pg_backend_pid() AS pid`),
    )
    this.pid = [answer].flat().at(-1)?.rows[0]?.pid
  }

  /** Whether it is still there, as the last run left it. */
  async resume(): Promise<boolean> {
    // A query at the begin of a transaction would settle how isolated that is.
    if (this.isInTransaction) await this.catchUp()
    else await this.start().catch(() => {})
    return !this.isLost
  }

  /**
   * Does the work where nothing can be changed. In the user's transaction it sees what isn't committed yet, and its
   * failure costs the user nothing.
   */
  async readOnly<T>(work: () => Promise<T>, { isUsersText = false } = {}): Promise<T> {
    const isGuest = this.isInTransaction
    const settings = isUsersText ? '' : LIKE_OTHER_SESSIONS
    await this.start(
      isGuest
        ? `SAVEPOINT ${SAVEPOINT}; ${settings} SET LOCAL transaction_read_only = on;`
        : 'BEGIN READ ONLY;',
    )
    try {
      return await work()
    } finally {
      const end = isGuest ? `ROLLBACK TO ${SAVEPOINT}; RELEASE ${SAVEPOINT}` : 'ROLLBACK'
      await this.send((client) => client.query(end)).catch(() => {})
    }
  }

  /** An error arrives before the state of its transaction, which comes with the next answer at the latest. */
  async catchUp(): Promise<void> {
    await this.send((client) => client.query('')).catch(() => {})
  }

  async rollBack(): Promise<void> {
    this.wasRolledBack = true
    // What fails here is a lost session, whose transaction is over too.
    await this.send((client) => client.query('ROLLBACK')).catch(() => {})
  }
}
