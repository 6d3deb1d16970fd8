import type { PoolOptions } from 'mysql2'
import { createConnection, createPool, type Pool } from 'mysql2/promise'
import { openServer, type ServerSource } from '@/providers/common/openServer'
import { ServerLines } from '@/providers/common/serverLines'
import type { ServerRoute } from '@/providers/sshTunnel/openTunnel'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { DEFAULT_PORTS } from '@/shared/data/dataSourceType'
import type { ActiveMysqlConnection } from './activeConnection'
import { learnClock } from './sessionClock'
import { READ_TEXTS_AS_WRITTEN } from './sqlMode'

type Source = Pick<ConnectionProfileInput, 'database' | 'username' | 'encryptTls' | 'trustServerCertificate'>

const buildConfig = (
  { database, username, encryptTls, trustServerCertificate }: Source,
  { serverName }: ServerRoute,
  password: string | undefined,
  timeoutMs: number,
): PoolOptions => ({
  // The certificate names the server, not this end of a tunnel.
  host: serverName,
  database: database || undefined,
  user: username || 'root',
  password: password || undefined,
  connectTimeout: timeoutMs,
  connectionLimit: 4,
  multipleStatements: true,
  ssl: encryptTls
    ? { rejectUnauthorized: !trustServerCertificate, verifyIdentity: !trustServerCertificate }
    : undefined,
  // Without encryption the server's usual sign-in needs the key that the server sends.
  allowPublicKeyRetrieval: !encryptTls,
  // No statement may read files of this machine.
  flags: ['-LOCAL_FILES'],
  // Leaves values as the server writes them. `streamSql` converts them.
  supportBigNumbers: true,
  dateStrings: true,
  jsonStrings: true,
  typeCast: (field, readValue) => (field.type === 'GEOMETRY' ? field.buffer() : readValue()),
})

export const DEFAULT_PORT = DEFAULT_PORTS.mysql

/** Some servers allow a login only a few sessions. */
const CATALOG_SESSIONS = 2
export const READ_SESSIONS = 6

/** A schema change ends even a read-only transaction, and then runs. Only the session can refuse it. */
const ONLY_READ = 'SET SESSION TRANSACTION READ ONLY'

/** A change of a table keeps readers out, and by itself the server would let them wait for hours. */
const NOT_FOR_HOURS = 'SET SESSION lock_wait_timeout = 15'

const createSafePool = (config: PoolOptions, ...settings: string[]): Pool => {
  const pool = createPool(config)
  pool.pool.on('connection', (client) => {
    // These run first in the new session. If one fails, so does the next statement, which reports it.
    for (const sql of [READ_TEXTS_AS_WRITTEN, ...settings]) client.query(sql, () => {})
    learnClock(client)
    // Without a listener an error between two statements would end the program.
    client.on('error', () => {})
  })
  return pool
}

/** Uses a session of its own, because the pool may be full of the statements that are to be stopped. */
const cancelStatement = async (config: PoolOptions, threadId: number): Promise<boolean> => {
  try {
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
}

export const openPool = (
  source: ServerSource,
  secrets: ConnectionSecrets,
  timeoutMs: number,
  signal?: AbortSignal,
) => {
  const lines = new ServerLines()
  return openServer<Pick<ActiveMysqlConnection, 'pool' | 'readPool' | 'catalogPool' | 'cancelStatement'>>(
    source,
    secrets,
    {
      label: 'MySQL',
      defaultPort: DEFAULT_PORT,
      open: (route) => {
        const config = {
          ...buildConfig(source, route, secrets.password, timeoutMs),
          stream: () => lines.create().connect(route.port, route.host),
        }
        return {
          pool: createSafePool(config),
          readPool: createSafePool(
            { ...config, connectionLimit: READ_SESSIONS, multipleStatements: false },
            ONLY_READ,
            NOT_FOR_HOURS,
          ),
          catalogPool: createSafePool({ ...config, connectionLimit: CATALOG_SESSIONS, maxIdle: 0 }),
          cancelStatement: (threadId) => cancelStatement(config, threadId),
        }
      },
      prove: async ({ pool }) => (await pool.getConnection()).release(),
      close: ({ pool, readPool, catalogPool }) =>
        lines.endWith(Promise.all([pool.end(), readPool.end(), catalogPool.end()])),
    },
    signal,
  )
}
