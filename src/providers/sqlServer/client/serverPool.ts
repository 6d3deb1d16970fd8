import type { Connection, config } from 'mssql'
import { answersInTime } from '@/providers/common/answersInTime'
import { ClientPool } from './clientPool'
import { installExactNumbers } from './exactNumbers'
import { ServerSession } from './serverSession'

/** If the server offers no encryption, the client would send the password unencrypted. */
const requireEncryption = (connection: Connection): void => {
  const negotiate = connection.performTlsNegotiation.bind(connection)
  connection.performTlsNegotiation = async (answer, signal) => {
    await negotiate(answer, signal)
    if (connection.messageIo.tlsNegotiationComplete) return
    throw new Error(
      'The server offers no encryption. Nothing was sent: check the address, or switch encryption off.',
    )
  }
}

installExactNumbers()

/** Drops the temporary tables and resets the database and the settings of the last use. */
const reset = (connection: Connection): Promise<void> =>
  new Promise((resolve, reject) => connection.reset((error) => (error ? reject(error) : resolve())))

export class ServerPool {
  private readonly lent = new Set<ServerSession>()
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
    if (this.usedBefore.has(connection) && !(await answersInTime(reset(connection)))) {
      connection.close()
      this.pool.release(connection)
      return this.acquire()
    }
    this.usedBefore.add(connection)
    const session = new ServerSession(connection, this.settings, () => {
      this.lent.delete(session)
      this.pool.release(connection)
    })
    this.lent.add(session)
    return session
  }

  /** Stops running statements and waits for their end. */
  async close(): Promise<void> {
    for (const session of this.lent) session.cancel()
    await this.pool.close()
  }
}
