import { DatabaseError, type PoolClient } from 'pg'
import type { PostgresActiveConnection } from './activeConnection'

/** Errors with which the server ends the session: a shutdown, a lost line, too long idle in a transaction. */
const ENDS_SESSION = /^(57P|08|25P03)/

/** Only such an error says that the statement has ended and the next one can come. */
const isStatementError = (error: unknown): boolean =>
  error instanceof DatabaseError && !ENDS_SESSION.test(error.code ?? '')

/** One session of the server, lent to one run or one edit. */
export class ServerSession {
  private pid?: number
  /** The server may still be at work in it, or out of reach. */
  private isLost = false

  constructor(readonly client: PoolClient) {}

  get isInTransaction(): boolean {
    return this.client.getTransactionStatus() === 'T'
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

  async readPid(): Promise<number | undefined> {
    const { rows } = await this.send((client) =>
      client.query<{ pid: number }>('SELECT pg_backend_pid() AS pid'),
    )
    this.pid = rows[0]?.pid
    return this.pid
  }

  /** After a failed run. Answers whether it left a transaction, in which the server would refuse everything. */
  async endFailedTransaction(): Promise<boolean> {
    try {
      // An error arrives before the state of its transaction, which comes with the next answer at the latest.
      await this.send((client) => client.query(''))
      if (this.client.getTransactionStatus() !== 'E') return false
      await this.send((client) => client.query('ROLLBACK'))
      return true
    } catch {
      return false
    }
  }

  async giveBack({ pool, openTransactions, cancelStatement }: PostgresActiveConnection): Promise<void> {
    if (this.isLost) {
      this.client.release(true)
      if (this.pid && !pool.ending) await cancelStatement(this.pid)
    } else if (this.isInTransaction && !pool.ending) {
      openTransactions.push(this.client)
    } else {
      this.client.release(this.client.getTransactionStatus() !== 'I')
    }
  }
}

/** Rejects when no session can be had. */
export const withSession = async <T>(
  connection: PostgresActiveConnection,
  use: (session: ServerSession) => Promise<T>,
): Promise<T> => {
  const session = new ServerSession(connection.openTransactions.pop() ?? (await connection.pool.connect()))
  try {
    return await use(session)
  } finally {
    await session.giveBack(connection)
  }
}
