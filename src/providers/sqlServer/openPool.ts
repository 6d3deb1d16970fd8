import { refuseEntraSignIn } from '@/providers/common/refuseEntraSignIn'
import { openTunnel } from '@/providers/sshTunnel/openTunnel'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { DEFAULT_PORTS } from '@/shared/data/dataSourceType'
import { buildConfig } from './buildConfig'
import { ServerPool } from './client/serverPool'

export const DEFAULT_PORT = DEFAULT_PORTS.sqlserver

export const openPool = async (
  source: Omit<ConnectionProfileInput, keyof ConnectionSecrets>,
  secrets: ConnectionSecrets,
  onError: (error: unknown) => void,
  timeoutMs?: number,
): Promise<{ pool: ServerPool; close(): Promise<void> }> => {
  refuseEntraSignIn(source, 'SQL Server')
  const route = await openTunnel(source, secrets, DEFAULT_PORT)
  try {
    const pool = await ServerPool.open(buildConfig(source, route, secrets.password, timeoutMs), onError)
    return {
      pool,
      close: async () => {
        await pool.close().catch(() => {})
        route.close()
      },
    }
  } catch (error) {
    route.close()
    throw error
  }
}
