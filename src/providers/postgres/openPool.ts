import { Pool } from 'pg'
import { refuseEntraSignIn } from '@/providers/common/refuseEntraSignIn'
import { openTunnel } from '@/providers/sshTunnel/openTunnel'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { buildConfig } from './buildConfig'

export const DEFAULT_PORT = 5432

/** Connects with the first statement. */
export const openPool = async (
  source: Omit<ConnectionProfileInput, keyof ConnectionSecrets>,
  secrets: ConnectionSecrets,
  timeoutMs: number,
): Promise<{ pool: Pool; close(): Promise<void> }> => {
  refuseEntraSignIn(source, 'PostgreSQL')
  const route = await openTunnel(source, secrets, DEFAULT_PORT)
  const pool = new Pool(buildConfig(source, route, secrets.password, timeoutMs))
  // A connection that breaks while nobody uses it is replaced at the next use. Without a listener it
  // would end the program.
  pool.on('error', () => {})
  pool.on('connect', (client) => client.on('error', () => {}))
  return {
    pool,
    close: async () => {
      await pool.end().catch(() => {})
      route.close()
    },
  }
}
