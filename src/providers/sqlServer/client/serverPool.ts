import type { Connection, config } from 'mssql'
import { ClientPool } from './clientPool'
import { installExactNumbers } from './exactNumbers'
import { requireEncryption } from './requireEncryption'
import { ServerSession } from './serverSession'

installExactNumbers()

/** Drops the database, the settings and the temporary tables of the last use. */
const reset = (connection: Connection): Promise<boolean> =>
  new Promise((resolve) => connection.reset((error) => resolve(!error)))

export class ServerPool {
  private readonly usedBefore = new WeakSet<Connection>()

  private constructor(
    private readonly pool: ClientPool,
    private readonly settings: config,
  ) {}

  /** Rejects when the server can't be reached or refuses the sign-in. */
  static async open(settings: config, onError: (error: unknown) => void): Promise<ServerPool> {
    const beforeConnect = settings.options?.encrypt ? requireEncryption : undefined
    const pool = new ClientPool({ ...settings, beforeConnect })
    pool.on('error', onError)
    await pool.connect()
    return new ServerPool(pool, settings)
  }

  get isOpen(): boolean {
    return this.pool.connected
  }

  async acquire(): Promise<ServerSession> {
    const connection = await this.pool.acquire(this)
    const session = new ServerSession(connection, this.settings, () => this.pool.release(connection))
    if (this.usedBefore.has(connection) && !(await reset(connection))) {
      session.end()
      return this.acquire()
    }
    this.usedBefore.add(connection)
    return session
  }

  /** Waits for the sessions that are still out. */
  async close(): Promise<void> {
    await this.pool.close()
  }
}
