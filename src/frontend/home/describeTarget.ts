import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

/** Where a connection leads: a server and its database, or a file. */
export const describeTarget = ({ host, port, database, filePath }: ConnectionProfile): string => {
  if (!host) return filePath || database || 'Local data source'
  const server = port ? `${host}:${port}` : host
  return database ? `${server} · ${database}` : server
}
