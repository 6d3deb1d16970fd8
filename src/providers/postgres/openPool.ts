import { isIP } from 'node:net'
import { type ClientBase, Pool, type PoolClient, type PoolConfig } from 'pg'
import { openServer, type ServerSource } from '@/providers/common/openServer'
import { ScarceSessions } from '@/providers/common/scarceSessions'
import { ServerLines } from '@/providers/common/serverLines'
import type { ServerRoute } from '@/providers/sshTunnel/openTunnel'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { DEFAULT_PORTS } from '@/shared/data/dataSourceType'
import type { ActivePostgresConnection } from './activeConnection'
import { cancelStatement } from './cancelStatement'
import { getTypeParser } from './valueParsers'

const LONGEST_CONNECT_MS = 10_000

type Source = Pick<ConnectionProfileInput, 'database' | 'username' | 'encryptTls' | 'trustServerCertificate'>

const buildConfig = (
  { database, username, encryptTls, trustServerCertificate }: Source,
  { host, port, serverName }: ServerRoute,
  password: string | undefined,
  timeoutMs: number,
): PoolConfig => ({
  host,
  port,
  database: database || 'postgres',
  user: username || undefined,
  // Given none or an empty text, the client would send any server the one in PGPASSWORD or in ~/.pgpass.
  password: () => password ?? '',
  connectionTimeoutMillis: Math.min(timeoutMs, LONGEST_CONNECT_MS),
  ssl: encryptTls
    ? {
        rejectUnauthorized: !trustServerCertificate,
        // The certificate names the server, not this end of a tunnel. An IP address is no server name.
        host: serverName,
        servername: isIP(serverName) ? undefined : serverName,
      }
    : false,
  types: { getTypeParser },
})

/** Some servers allow a login only a few sessions. */
const CATALOG_SESSIONS = 2

/** The user's session is one of them. */
export const POOL_SIZE = 10

type OnConnect = (error: Error | undefined, client: PoolClient | undefined, release: () => void) => void

/** The pool's own queries give a callback. */
type ConnectPool = (callback?: OnConnect) => Promise<PoolClient> | undefined

const TOO_MANY_SESSIONS = ['53300']

const createSafePool = (config: PoolConfig, sessions: ScarceSessions): Pool => {
  const pool = new Pool(config)
  const connect = pool.connect.bind(pool)
  const connectPatiently: ConnectPool = (callback) => {
    const opening = sessions.open(() => connect())
    if (!callback) return opening
    opening.then(
      (client) => callback(undefined, client, client.release),
      (error) => callback(error, undefined, () => {}),
    )
  }
  Object.assign(pool, { connect: connectPatiently })
  sessions.onShortage(() => {
    const closing = Array.from({ length: pool.idleCount }, async () => (await connect()).release(true))
    void Promise.allSettled(closing)
  })
  // A connection that breaks while nobody uses it is replaced at the next use. Without a listener it
  // would end the program.
  pool.on('error', () => {})
  pool.on('connect', (client) => client.on('error', () => {}))
  return pool
}

/** By default a scan starts where the last one stopped, so the pages of a big table wouldn't fit together. */
const readTablesFromTheirStart = async (client: ClientBase): Promise<void> => {
  // Other servers speak the same protocol and have no such setting.
  const query = { text: 'SET synchronize_seqscans = off', query_timeout: LONGEST_CONNECT_MS }
  await client.query(query).catch(() => {})
}

export const openPool = (
  source: ServerSource,
  secrets: ConnectionSecrets,
  timeoutMs: number,
  signal?: AbortSignal,
) => {
  const lines = new ServerLines()
  return openServer<Pick<ActivePostgresConnection, 'pool' | 'catalogPool' | 'cancelStatement'>>(
    source,
    secrets,
    {
      label: 'PostgreSQL',
      defaultPort: DEFAULT_PORTS.postgres,
      open: (route) => {
        const config = {
          ...buildConfig(source, route, secrets.password, timeoutMs),
          stream: () => lines.create(),
          onConnect: readTablesFromTheirStart,
        }
        const sessions = new ScarceSessions(TOO_MANY_SESSIONS)
        const pool = createSafePool({ ...config, max: POOL_SIZE }, sessions)
        const catalogConfig = { ...config, query_timeout: timeoutMs, max: CATALOG_SESSIONS }
        const catalogPool = createSafePool(catalogConfig, sessions)
        return {
          pool,
          catalogPool,
          cancelStatement: (client) => cancelStatement(config, client),
        }
      },
      prove: async ({ pool }) => (await pool.connect()).release(),
      close: ({ pool, catalogPool }) => lines.endWith(Promise.all([pool.end(), catalogPool.end()])),
    },
    signal,
  )
}
