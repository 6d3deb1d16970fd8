import { setTimeout as wait } from 'node:timers/promises'
import oracledb, { type Pool } from 'oracledb'
import { ScarceSessions } from '@/providers/common/scarceSessions'
import { ServerSession, type SignIn } from './serverSession'

export const POOL_SIZE = 8
const CONNECT_TIMEOUT_S = 20
/** How long running sessions may take to end. */
const DRAIN_TIME_S = 2
const CLOSE_TIMEOUT_MS = 5000

/** Exceeded are the sessions of the login, or of the server. */
const TOO_MANY_SESSIONS = ['ORA-02391', 'ORA-00018']

export class ServerPool {
  private readonly sessions = new ScarceSessions(TOO_MANY_SESSIONS)

  private constructor(
    private readonly pool: Pool,
    private readonly user?: string,
  ) {}

  /** Rejects when the server can't be reached or refuses the sign-in. */
  static async open(signIn: SignIn): Promise<ServerPool> {
    const pool = new ServerPool(
      await oracledb.createPool({
        ...signIn,
        poolMin: 0,
        poolMax: POOL_SIZE,
        poolIncrement: 1,
        connectTimeout: CONNECT_TIMEOUT_S,
        // In minutes: after a silence, the system asks whether the other end is still there.
        expireTime: 1,
        // A statement waits as long as all sessions are busy.
        queueTimeout: 0,
      }),
      signIn.user,
    )
    try {
      const session = await pool.acquire()
      await session.close()
      return pool
    } catch (error) {
      await pool.close()
      throw error
    }
  }

  async acquire(): Promise<ServerSession> {
    return new ServerSession(await this.sessions.open(() => this.pool.getConnection()), this.user)
  }

  /** Says good-bye to the server, but doesn't wait for one that is out of reach. */
  async close(): Promise<void> {
    const closed = this.pool.close(DRAIN_TIME_S).catch(() => {})
    await Promise.race([closed, wait(CLOSE_TIMEOUT_MS, undefined, { ref: false })])
  }
}
