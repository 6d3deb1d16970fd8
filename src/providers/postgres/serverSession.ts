import { DatabaseError, type PoolClient } from 'pg'
import type { PostgresActiveConnection } from './activeConnection'
import { cancelStatement } from './cancelStatement'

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
      // Only the server's own errors say that the statement has ended.
      if (!(error instanceof DatabaseError)) this.isLost = true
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

  /** Answers whether a failed transaction was in the way: the server refuses everything until it ends. */
  async endFailedTransaction(): Promise<boolean> {
    if (this.isLost || this.client.getTransactionStatus() !== 'E') return false
    await this.send((client) => client.query('ROLLBACK')).catch(() => {})
    return true
  }

  async giveBack({ pool, openTransactions }: PostgresActiveConnection): Promise<void> {
    if (this.isLost) {
      this.client.release(true)
      if (this.pid) await cancelStatement(pool, this.pid)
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
