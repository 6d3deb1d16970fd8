import { DatabaseError, type PoolClient } from 'pg'
import type { SessionWish } from '@/providers/common/heldSessions'
import type { ActivePostgresConnection } from './activeConnection'

/** Errors with which the server ends the session: a shutdown, a lost line, too long idle in a transaction. */
const ENDS_SESSION = /^(57P|08|25P03)/

/** Only such an error says that the statement has ended and the next one can come. */
const isStatementError = (error: unknown): boolean =>
  error instanceof DatabaseError && !ENDS_SESSION.test(error.code ?? '')

export const STATEMENT_TIMEOUT_S = 30

/** The client gives up on an answer that takes too long, in words that say too little. */
const explainTimeout = (error: unknown): unknown =>
  error instanceof Error && error.message === 'Query read timeout'
    ? new Error(`Query timed out after ${STATEMENT_TIMEOUT_S}s. The server was told to stop it.`)
    : error

/** One session of the server, lent to one run or one edit at a time. */
export class ServerSession {
  private pid?: number
  /** The server may still be at work in it, or out of reach. */
  isLost = false
  wasRolledBack = false

  constructor(readonly client: PoolClient) {}

  get isInTransaction(): boolean {
    return this.client.getTransactionStatus() === 'T' || this.hasFailedTransaction
  }

  /** The server refuses everything in it but its end. */
  get hasFailedTransaction(): boolean {
    return this.client.getTransactionStatus() === 'E'
  }

  async send<T>(work: (client: PoolClient) => Promise<T>): Promise<T> {
    if (this.isLost) throw new Error('The connection is lost.')
    try {
      return await work(this.client)
    } catch (error) {
      if (!isStatementError(error)) this.isLost = true
      throw explainTimeout(error)
    }
  }

  /** Also shows whether the session is still there. */
  async readPid(): Promise<number | undefined> {
    const sql = this.hasFailedTransaction ? '' : 'SELECT pg_backend_pid() AS pid'
    const { rows } = await this.send((client) => client.query<{ pid: number }>(sql))
    this.pid = rows[0]?.pid ?? this.pid
    return this.pid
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

  /** Answers whether the user's transaction keeps it. */
  async giveBack({ pool, cancelStatement }: ActivePostgresConnection): Promise<boolean> {
    if (!this.isLost && this.isInTransaction && !pool.ending) return true
    this.client.release(this.isLost || this.isInTransaction)
    if (this.isLost && this.pid && !pool.ending) await cancelStatement(this.pid)
    return false
  }
}

/** Rejects when no session can be had. */
export const withSession = async <T>(
  connection: ActivePostgresConnection,
  use: (session: ServerSession) => Promise<T>,
  wish: SessionWish = {},
): Promise<T> => {
  const turn = await connection.heldSessions.takeTurn(wish)
  let session = turn.held
  try {
    session ??= new ServerSession(await connection.pool.connect())
    return await use(session)
  } finally {
    const keep = (await session?.giveBack(connection)) ? session : undefined
    turn.end({ keep, wasRolledBack: !session || session.isLost || session.wasRolledBack })
  }
}
