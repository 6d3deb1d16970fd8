import { DatabaseError, type PoolClient, type QueryResult } from 'pg'
import { SILENCE_MS } from '@/providers/common/answersInTime'
import { ScriptProgress } from '@/providers/common/scriptProgress'
import { joinOwn } from '@/providers/common/userSession'

/** Errors with which the server ends the session: a shutdown, a lost line, too long idle in a transaction. */
const ENDS_SESSION = /^(57P|08|25P03)/

/** After any other error, it's unclear whether the statement has ended and the next one can follow. */
const isStatementError = (error: unknown): boolean =>
  error instanceof DatabaseError && !ENDS_SESSION.test(error.code ?? '')

/** Set before a read in the user's transaction, to undo whatever the read may have changed. */
const SAVEPOINT = 'program_reads'

/** For the program's own statements: they ignore the user's settings, and temporary tables hide no others. */
const LIKE_OTHER_SESSIONS = `RESET search_path; RESET timezone; RESET datestyle;
  SELECT set_config('search_path', concat_ws(', ', nullif(current_setting('search_path'), ''), 'pg_temp'), true);`

interface Surroundings {
  schemas: string
  hasTables: boolean
  hasWritten: boolean
}

/**
 * As long as there are no temporary tables, the server looks at none at all. A transaction that writes has a number,
 * and holds a lock on it.
 */
const ASK_SURROUNDINGS = `SELECT array_to_string(current_schemas(false), ', ') AS schemas, EXISTS (
  SELECT FROM pg_class WHERE pg_my_temp_schema() <> 0 AND relnamespace = pg_my_temp_schema()) AS "hasTables",
  EXISTS (SELECT FROM pg_locks WHERE pid = pg_backend_pid() AND locktype = 'transactionid') AS "hasWritten"`

const ASK_SETTINGS = `SELECT coalesce(json_object_agg(name, setting)::text, '{}') AS settings
  FROM pg_settings WHERE source = 'session'`

/** Those that aren't in the given ones get the value with which the session began. */
const RESTORE_SETTINGS = `WITH wanted AS (SELECT name, setting, coalesce($1::json ->> name, reset_val) AS value
    FROM pg_settings WHERE source = 'session' OR $1::json ->> name IS NOT NULL)
  SELECT set_config(name, value, false) FROM wanted WHERE setting <> value`

/** One session of the server, lent to one run or one edit at a time. */
export class ServerSession {
  /** The server may still be running a statement here, or be out of reach. */
  isLost = false
  wasRolledBack = false
  /** The last transaction has done more than read. */
  hasChanges = false
  /** How far the text that ran last has come. */
  progress = new ScriptProgress('', 'postgres')
  /** Only this session can see these changes. */
  hasUncommittedChanges = false

  /** What only this session has, as its results tell it. */
  own?: string
  place?: string
  /** The schemas in which it began to look for names; absent where the server doesn't tell them. */
  private firstSchemas?: string

  constructor(readonly client: PoolClient) {}

  get isInTransaction(): boolean {
    return this.client.getTransactionStatus() === 'T' || this.hasFailedTransaction
  }

  /** The server refuses every statement except the end of the transaction. */
  get hasFailedTransaction(): boolean {
    return this.client.getTransactionStatus() === 'E'
  }

  /** To be called after the user's statements, because later the program may run its own here. */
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

  /** Runs one of the program's own small statements. If no answer comes, the session is lost. */
  private ask<Row extends object>(text: string, values?: string[]): Promise<QueryResult<Row>> {
    // The client's types lack the option.
    const query = { text, values, query_timeout: SILENCE_MS }
    return this.send((client) => client.query<Row>(query))
  }

  /** To be called before the user's first statement, since `learnOwn` compares with this. */
  async learnStart(): Promise<void> {
    this.firstSchemas = await this.ask<Surroundings>(ASK_SURROUNDINGS).then(
      ({ rows: [row] }) => row?.schemas,
      () => undefined,
    )
  }

  /** To be called after the user's statements. */
  async learnOwn(): Promise<void> {
    if (this.firstSchemas === undefined) return
    const { rows } = await this.ask<Surroundings>(ASK_SURROUNDINGS).catch(() => ({ rows: [] }))
    const [{ schemas, hasTables, hasWritten } = { schemas: this.firstSchemas }] = rows
    this.hasChanges ||= hasWritten === true
    this.place = schemas === this.firstSchemas ? undefined : `the schema path ${schemas || '(none)'}`
    this.own = joinOwn(this.place, hasTables && 'temporary tables')
  }

  /** What the user has set by now, for `restoreSettings`. Other servers speak the same protocol and may not tell. */
  async readSettings(): Promise<string | undefined> {
    const { rows } = await this.ask<{ settings: string }>(ASK_SETTINGS).catch(() => ({ rows: [] }))
    return rows[0]?.settings
  }

  /** Returns whether any had changed. */
  async restoreSettings(settings: string): Promise<boolean> {
    const { rowCount } = await this.ask(RESTORE_SETTINGS, [settings]).catch(() => ({ rowCount: 0 }))
    return rowCount !== 0
  }

  /** Unlike a query, this leaves open how the transaction is isolated. */
  async learnPath(): Promise<void> {
    const { rows } = await this.ask<{ search_path: string }>('SHOW search_path').catch(() => ({ rows: [] }))
    if (rows[0]) this.place = `the schema path ${rows[0].search_path}`
  }

  /**
   * Does the work in a way that can't change anything. In the user's transaction it sees uncommitted changes,
   * and a failure does no harm to that transaction.
   */
  async readOnly<T>(work: () => Promise<T>, { isUsersText = false } = {}): Promise<T> {
    const isGuest = this.isInTransaction
    const settings = isUsersText ? '' : LIKE_OTHER_SESSIONS
    await this.ask(
      isGuest
        ? `SAVEPOINT ${SAVEPOINT}; ${settings} SET LOCAL transaction_read_only = on`
        : 'BEGIN READ ONLY',
    )
    try {
      return await work()
    } finally {
      const end = isGuest ? `ROLLBACK TO ${SAVEPOINT}; RELEASE ${SAVEPOINT}` : 'ROLLBACK'
      await this.ask(end).catch(() => {})
    }
  }

  /**
   * Whether the session still works. An error arrives before the new state of its transaction, which this answer brings
   * at the latest. It's empty, since a query at the start of a transaction would fix the isolation level.
   */
  async catchUp(): Promise<boolean> {
    await this.ask('').catch(() => {})
    return !this.isLost
  }

  async rollBack(): Promise<void> {
    this.wasRolledBack = true
    // If this fails, the session is lost, and its transaction with it.
    await this.ask('ROLLBACK').catch(() => {})
  }
}
