import { Client, Pool, type PoolConfig } from 'pg'
import { refuseEntraSignIn } from '@/providers/common/refuseEntraSignIn'
import { ServerLines } from '@/providers/common/serverLines'
import { openTunnel } from '@/providers/sshTunnel/openTunnel'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { DEFAULT_PORTS } from '@/shared/data/dataSourceType'
import type { PostgresActiveConnection } from './activeConnection'
import { buildConfig } from './buildConfig'

export const DEFAULT_PORT = DEFAULT_PORTS.postgres

/** Some servers allow a login only a few. */
const CATALOG_SESSIONS = 2

const createSafePool = (config: PoolConfig): Pool => {
  const pool = new Pool(config)
  // A connection that breaks while nobody uses it is replaced at the next use. Without a listener it
  // would end the program.
  pool.on('error', () => {})
  pool.on('connect', (client) => client.on('error', () => {}))
  return pool
}

/** Connects with the first statement. */
export const openPool = async (
  source: Omit<ConnectionProfileInput, keyof ConnectionSecrets>,
  secrets: ConnectionSecrets,
  timeoutMs: number,
): Promise<Pick<PostgresActiveConnection, 'pool' | 'catalogPool' | 'cancelStatement' | 'close'>> => {
  refuseEntraSignIn(source, 'PostgreSQL')
  const route = await openTunnel(source, secrets, DEFAULT_PORT)
  const lines = new ServerLines()
  const config = {
    ...buildConfig(source, route, secrets.password, timeoutMs),
    stream: () => lines.create(),
  }
  const pool = createSafePool(config)
  const catalogPool = createSafePool({ ...config, min: 0, max: CATALOG_SESSIONS })
  return {
    pool,
    catalogPool,
    cancelStatement: async (pid) => {
      // The pool may be full of statements that wait for this.
      const client = new Client(config)
      client.on('error', () => {})
      try {
        await client.connect()
        await client.query('SELECT pg_cancel_backend($1)', [pid])
        return true
      } catch {
        return false
      } finally {
        void client.end()
      }
    },
    close: async () => {
      await lines.endWith(Promise.all([pool.end(), catalogPool.end()]))
      route.close()
    },
  }
}
