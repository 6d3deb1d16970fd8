import type { config } from 'mssql'
import type { ServerRoute } from '@/providers/sshTunnel/openTunnel'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'

const LONGEST_CONNECT_MS = 15_000
const STATEMENT_TIMEOUT_MS = 120_000
export const POOL_SIZE = 10

type Source = Pick<ConnectionProfileInput, 'database' | 'username' | 'encryptTls' | 'trustServerCertificate'>

export const buildConfig = (
  { database, username, encryptTls = true, trustServerCertificate = false }: Source,
  { host, port, serverName }: ServerRoute,
  password: string | undefined,
  timeoutMs = STATEMENT_TIMEOUT_MS,
): config => ({
  server: host,
  port,
  database: database || 'master',
  user: username || undefined,
  password: password || undefined,
  connectionTimeout: Math.min(timeoutMs, LONGEST_CONNECT_MS),
  requestTimeout: timeoutMs,
  pool: { max: POOL_SIZE, min: 0, idleTimeoutMillis: 30_000 },
  // `ServerPool` does it, and leaves nothing of the last use.
  validateConnection: false,
  options: {
    encrypt: encryptTls,
    trustServerCertificate,
    enableArithAbort: true,
    // The certificate is the server's, whatever this end of a tunnel is called.
    ...(serverName === host ? {} : { serverName }),
  },
})
