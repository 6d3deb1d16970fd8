import type { PoolOptions } from 'mysql2'
import { createConnection, createPool, type Pool } from 'mysql2/promise'
import { refuseEntraSignIn } from '@/providers/common/refuseEntraSignIn'
import { ServerLines } from '@/providers/common/serverLines'
import { openTunnel } from '@/providers/sshTunnel/openTunnel'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { DEFAULT_PORTS } from '@/shared/data/dataSourceType'
import type { MysqlActiveConnection } from './activeConnection'
import { buildConfig } from './buildConfig'
import { READ_TEXTS_AS_WRITTEN } from './sqlMode'

export const DEFAULT_PORT = DEFAULT_PORTS.mysql

/** Some servers allow a login only a few. */
const CATALOG_SESSIONS = 2

const createSafePool = (config: PoolOptions): Pool => {
  const pool = createPool(config)
  pool.pool.on('connection', (client) => {
    // Runs ahead of all else in the new session. What breaks it breaks the next statement too, which tells.
    client.query(READ_TEXTS_AS_WRITTEN, () => {})
    // Without a listener an error between two statements would end the program.
    client.on('error', () => {})
  })
  return pool
}

/** Connects with the first statement. */
export const openPool = async (
  source: Omit<ConnectionProfileInput, keyof ConnectionSecrets>,
  secrets: ConnectionSecrets,
  timeoutMs: number,
): Promise<Pick<MysqlActiveConnection, 'pool' | 'catalogPool' | 'cancelStatement' | 'close'>> => {
  refuseEntraSignIn(source, 'MySQL')
  const route = await openTunnel(source, secrets, DEFAULT_PORT)
  const lines = new ServerLines()
  const config = {
    ...buildConfig(source, route, secrets.password, timeoutMs),
    stream: () => lines.create().connect(route.port, route.host),
  }
  const pool = createSafePool(config)
  const catalogPool = createSafePool({ ...config, connectionLimit: CATALOG_SESSIONS, maxIdle: 0 })
  return {
    pool,
    catalogPool,
    cancelStatement: async (threadId) => {
      try {
        // The pool may be full of statements that wait for this.
        const client = await createConnection(config)
        try {
          await client.query('KILL QUERY ?', [threadId])
          return true
        } finally {
          client.destroy()
        }
      } catch {
        return false
      }
    },
    close: async () => {
      await lines.endWith(Promise.all([pool.end(), catalogPool.end()]))
      route.close()
    },
  }
}
