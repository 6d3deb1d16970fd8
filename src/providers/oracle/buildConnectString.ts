import { isIPv6 } from 'node:net'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { DEFAULT_PORTS } from '@/shared/data/dataSourceType'

export const DEFAULT_PORT = DEFAULT_PORTS.oracle
const DEFAULT_SERVICE = 'ORCLPDB1'

type Address = Pick<ConnectionProfileInput, 'host' | 'port' | 'database'>

/** The host can hold the whole address: one with its own service, or a connect descriptor. */
export const isConnectString = (host = ''): boolean => /[/(]/.test(host)

export const buildConnectString = ({ host = '', port, database }: Address): string => {
  if (isConnectString(host)) return host
  const name = host.trim() || 'localhost'
  return `${isIPv6(name) ? `[${name}]` : name}:${port || DEFAULT_PORT}/${database || DEFAULT_SERVICE}`
}
