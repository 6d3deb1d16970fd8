import { isIP } from 'node:net'
import type { PoolConfig } from 'pg'
import type { ServerRoute } from '@/providers/sshTunnel/openTunnel'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { getTypeParser } from './valueParsers'

const LONGEST_CONNECT_MS = 10_000

type Source = Pick<ConnectionProfileInput, 'database' | 'username' | 'encryptTls' | 'trustServerCertificate'>

export const buildConfig = (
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
  query_timeout: timeoutMs,
  ssl: encryptTls
    ? {
        rejectUnauthorized: !trustServerCertificate,
        // The certificate is the server's, whatever this end of a tunnel is called. An address is no server name.
        host: serverName,
        servername: isIP(serverName) ? undefined : serverName,
      }
    : false,
  types: { getTypeParser },
})
