import { openServer, type ServerSource } from '@/providers/common/openServer'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { DEFAULT_PORTS } from '@/shared/data/dataSourceType'
import { buildConfig } from './buildConfig'
import { ServerPool } from './client/serverPool'

export const DEFAULT_PORT = DEFAULT_PORTS.sqlserver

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
      defaultPort: DEFAULT_PORT,
      open: async (route) => ({
        pool: await ServerPool.open(buildConfig(source, route, secrets.password, timeoutMs), onError),
      }),
      close: ({ pool }) => pool.close(),
    },
    signal,
  )
