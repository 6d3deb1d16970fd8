import { promisify } from 'node:util'
import type { PoolConnection, PoolOptions, RowDataPacket } from 'mysql2'
import { createPool, type Pool } from 'mysql2/promise'
import { answersInTime, cutDeadLine, INSISTING_MS, SILENCE_MS } from '@/providers/common/answersInTime'
import { openServer, type ServerSource } from '@/providers/common/openServer'
import { ScarceSessions } from '@/providers/common/scarceSessions'
import { ServerLines } from '@/providers/common/serverLines'
import type { ServerRoute } from '@/providers/sshTunnel/openTunnel'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { DEFAULT_PORTS } from '@/shared/data/dataSourceType'
import type { ActiveMysqlConnection } from './activeConnection'
import { getClient, ping } from './liveClients'
import { learnClock } from './sessionClock'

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
  connectionLimit: POOL_SIZE,
  multipleStatements: true,
  ssl: encryptTls
    ? { rejectUnauthorized: !trustServerCertificate, verifyIdentity: !trustServerCertificate }
    : undefined,
  // Without encryption the server's usual sign-in needs the key that the server sends.
  allowPublicKeyRetrieval: !encryptTls,
  // No statement may read files of this machine, and a table may be called "position".
  flags: ['-LOCAL_FILES', '-IGNORE_SPACE'],
  // Leaves values as the server writes them. `streamSql` converts them.
  supportBigNumbers: true,
  dateStrings: true,
  jsonStrings: true,
  typeCast: (field, readValue) => (field.type === 'GEOMETRY' ? field.buffer() : readValue()),
})

/** Some servers allow a login only a few sessions. */
export const POOL_SIZE = 4
const CATALOG_SESSIONS = 2
export const READ_SESSIONS = 6

/**
 * A schema change ends even a read-only transaction, and then runs. Only the session can refuse it. By itself the
 * server might show what others haven't committed.
 */
const ONLY_READ = 'SET SESSION TRANSACTION ISOLATION LEVEL READ COMMITTED, READ ONLY'

/** A change of a table keeps readers out, and by itself the server would let them wait for hours. */
const NOT_FOR_HOURS = 'SET SESSION lock_wait_timeout = 15'

/** With its answers the server then tells what a statement has changed in its session. `learnFrom` reads that. */
const TELL_CHANGES = `SET SESSION session_track_state_change = ON, session_track_system_variables = '*'`

/** MySQL 8 tells a table's size as of yesterday, unless it is asked to look. Others skip this. */
const COUNT_ANEW = '/*!80000 SET SESSION information_schema_stats_expiry = 0 */'

/** The client announces a collation that isn't the server's, and then a text in a variable equals none in a table. */
const USE_SERVERS_COLLATION = 'SET NAMES utf8mb4'

const TOO_MANY_SESSIONS = ['ER_TOO_MANY_USER_CONNECTIONS', 'ER_USER_LIMIT_REACHED', 'ER_CON_COUNT_ERROR']

const createSafePool = (config: PoolOptions, sessions: ScarceSessions, ...settings: string[]): Pool => {
  const pool = createPool(config)
  const getConnection = promisify(pool.pool.getConnection.bind(pool.pool))
  pool.pool.getConnection = (callback) => {
    sessions.open(getConnection).then(
      (client) => callback(null, client),
      (error) => callback(error, error),
    )
  }
  pool.pool.on('connection', (client) => {
    // These run first in the new session. If one fails, so does the next statement, which reports it.
    for (const sql of [USE_SERVERS_COLLATION, ...settings]) client.query(sql, () => {})
    learnClock(client)
    // Without a listener an error between two statements would end the program.
    client.on('error', () => {})
  })
  return pool
}

const endIdleOnShortage = ({ pool }: Pool, sessions: ScarceSessions): void => {
  const idle = new Set<PoolConnection>()
  pool.on('release', (client) => idle.add(client))
  pool.on('acquire', (client) => idle.delete(client))
  sessions.onShortage(() => {
    for (const client of idle) client.destroy()
    idle.clear()
  })
}

/** A new session takes several trips. */
const OPENING_MS = 5000

/** Asks about a session on another line, which is dropped if it has died, too. */
const askAside = async (
  cancelPool: Pool,
  sql: string,
  { threadId }: PoolConnection,
  patienceMs = SILENCE_MS,
): Promise<RowDataPacket[] | undefined> => {
  const opening = cancelPool.getConnection()
  const asking = opening.then((aside) => aside.query<RowDataPacket[]>(sql, [threadId]))
  const hasAnswered = await answersInTime(asking, patienceMs)
  opening.then(
    (aside) => (hasAnswered ? aside.release() : aside.destroy()),
    () => {},
  )
  return hasAnswered ? (await asking)[0] : undefined
}

const ASK_WHETHER_IDLE = `SELECT 1 FROM information_schema.PROCESSLIST WHERE ID = ? AND INFO IS NULL`

/** Undefined if the server can't tell now. */
const isIdle = async (cancelPool: Pool, client: PoolConnection): Promise<boolean | undefined> => {
  const sessions = await askAside(cancelPool, ASK_WHETHER_IDLE, client)
  return sessions && sessions.length > 0
}

/** Cuts the client's line if it dies before the answer comes. */
export const watchLine = (
  cancelPool: Pool,
  client: PoolConnection,
  answer: Promise<unknown>,
): Promise<void> => cutDeadLine(answer, client.stream, async () => (await isIdle(cancelPool, client)) ?? true)

/** Settles when the statement has ended, so that no late stop hits the next one. */
const cancelStatement = async (cancelPool: Pool, client: PoolConnection): Promise<void> => {
  const stop = async (): Promise<boolean> => {
    // The line of the waiting session may have died meanwhile.
    for (const patienceMs of [SILENCE_MS, OPENING_MS])
      if (await askAside(cancelPool, 'KILL QUERY ?', client, patienceMs)) return true
    return false
  }
  // If the server can't be told, the statement's own answer wouldn't come either.
  if (!(await stop())) return void client.stream.destroy()
  const isDone = async () => (await isIdle(cancelPool, client)) || !(await stop())
  // The ping is answered only after the statement.
  await cutDeadLine(ping(client), client.stream, isDone, INSISTING_MS)
}

export const openPool = (
  source: ServerSource,
  secrets: ConnectionSecrets,
  timeoutMs: number,
  signal?: AbortSignal,
) => {
  const lines = new ServerLines()
  return openServer<
    Pick<ActiveMysqlConnection, 'pool' | 'readPool' | 'catalogPool' | 'cancelPool' | 'cancelStatement'>
  >(
    source,
    secrets,
    {
      label: 'MySQL',
      defaultPort: DEFAULT_PORTS.mysql,
      open: (route) => {
        const config = {
          ...buildConfig(source, route, secrets.password, timeoutMs),
          stream: () => lines.create().connect(route.port, route.host),
        }
        const sessions = new ScarceSessions(TOO_MANY_SESSIONS)
        const pool = createSafePool(config, sessions, TELL_CHANGES)
        const readPool = createSafePool(
          { ...config, connectionLimit: READ_SESSIONS, multipleStatements: false },
          sessions,
          ONLY_READ,
          NOT_FOR_HOURS,
        )
        for (const each of [pool, readPool]) endIdleOnShortage(each, sessions)
        const cancelPool = createSafePool({ ...config, maxIdle: 1 }, sessions)
        return {
          pool,
          readPool,
          catalogPool: createSafePool(
            { ...config, connectionLimit: CATALOG_SESSIONS, maxIdle: 0 },
            sessions,
            COUNT_ANEW,
          ),
          cancelPool,
          cancelStatement: (client) => cancelStatement(cancelPool, client),
        }
      },
      prove: async ({ pool, cancelPool }) => {
        ;(await getClient(pool)).release()
        // Opened now, because later the server may allow no more sessions.
        cancelPool.getConnection().then(
          (client) => client.release(),
          () => {},
        )
      },
      close: ({ pool, cancelPool, readPool, catalogPool }) => {
        const ended = Promise.all([pool.end(), readPool.end(), catalogPool.end()])
        return lines.endWith(ended.finally(() => cancelPool.end()))
      },
    },
    signal,
  )
}
