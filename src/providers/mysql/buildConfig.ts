import type { PoolOptions } from 'mysql2'
import type { ServerRoute } from '@/providers/sshTunnel/openTunnel'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'

type Source = Pick<ConnectionProfileInput, 'database' | 'username' | 'encryptTls' | 'trustServerCertificate'>

export const buildConfig = (
  { database, username, encryptTls, trustServerCertificate }: Source,
  { serverName }: ServerRoute,
  password: string | undefined,
  timeoutMs: number,
): PoolOptions => ({
  // The certificate is the server's, whatever this end of a tunnel is called.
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
  // Values as the server writes them: `readRows` makes the rest of them.
  supportBigNumbers: true,
  dateStrings: true,
  jsonStrings: true,
  typeCast: (field, readValue) => (field.type === 'GEOMETRY' ? field.buffer() : readValue()),
})
