import type { config } from 'mssql'
import { ENDING_MS } from '@/providers/common/answersInTime'
import { openServer, type ServerSource } from '@/providers/common/openServer'
import type { ServerRoute } from '@/providers/sshTunnel/openTunnel'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { DEFAULT_PORTS } from '@/shared/data/dataSourceType'
import { ServerPool } from './client/serverPool'

const LONGEST_CONNECT_MS = 15_000
/** For the program's own questions, such as that for the catalog. What the user asks for may take its time. */
const QUESTION_TIMEOUT_MS = 120_000
export const POOL_SIZE = 10

type Source = Pick<ConnectionProfileInput, 'database' | 'username' | 'encryptTls' | 'trustServerCertificate'>

/** By itself the client would have everybody write days like Americans. Its types don't know these values. */
const AS_LOGIN_HAS_IT: object = { language: null, dateFormat: null, datefirst: null }

const buildConfig = (
  { database, username, encryptTls = true, trustServerCertificate = false }: Source,
  { host, port, serverName }: ServerRoute,
  password: string | undefined,
  timeoutMs = QUESTION_TIMEOUT_MS,
): config => ({
  server: host,
  port,
  database: database || 'master',
  user: username || undefined,
  password: password || undefined,
  connectionTimeout: Math.min(timeoutMs, LONGEST_CONNECT_MS),
  requestTimeout: timeoutMs,
  pool: { max: POOL_SIZE, min: 0, idleTimeoutMillis: 30_000 },
  // `ServerPool` checks the connections itself, and resets them between two uses.
  validateConnection: false,
  options: {
    ...AS_LOGIN_HAS_IT,
    encrypt: encryptTls,
    trustServerCertificate,
    enableArithAbort: true,
    cancelTimeout: ENDING_MS,
    // The certificate names the server, not this end of a tunnel.
    ...(serverName === host ? {} : { serverName }),
  },
})

export const openPool = (
  source: ServerSource,
  secrets: ConnectionSecrets,
  onError: (error: unknown) => void,
  { timeoutMs, signal }: { timeoutMs?: number; signal?: AbortSignal } = {},
) =>
  openServer(
    source,
    secrets,
    {
      label: 'SQL Server',
      defaultPort: DEFAULT_PORTS.sqlserver,
      open: async (route) => ({
        pool: await ServerPool.open(buildConfig(source, route, secrets.password, timeoutMs), onError),
      }),
      close: ({ pool }) => pool.close(),
    },
    signal,
  )
