/*
 * Connects a Postgres provider to a test server under the id "test", runs the set-up SQL through
 * it, and hands back helpers that send further SQL over that connection.
 */
import { afterAll } from 'vitest'
import type { TestServer } from '@/providers/testServers/testServer'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { PostgresProvider } from './postgresProvider'

export const describeProfile = (
  { host, port, username }: TestServer,
  options: Partial<ConnectionProfile> = {},
): ConnectionProfile => ({
  id: 'test',
  name: 'Test',
  type: 'postgres',
  host,
  port,
  username,
  hasStoredPassword: true,
  createdAt: '2026-01-01T00:00:00.000Z',
  updatedAt: '2026-01-01T00:00:00.000Z',
  ...options,
})

/** A provider with one open connection, called "test". */
export const connectProvider = async (server: TestServer, setUp = '') => {
  const provider = new PostgresProvider()
  await provider.connect(describeProfile(server), { password: server.password })
  // Registered before the set-up text runs, so the provider is disconnected even if that text
  // fails.
  afterAll(() => provider.disconnect('test'))

  const run = (sql: string) => provider.executeQuery({ connectionId: 'test', sql })
  const { error } = await run(setUp)
  if (error) throw new Error(error)
  /** The rows of the text's last statement. */
  const read = async (sql: string) => {
    const result = await run(sql)
    // `run` returns a failure in `error`; it is thrown here so that a test can't take it for an
    // empty result.
    if (result.error) throw new Error(result.error)
    return result.resultSets.at(-1)?.rows ?? []
  }
  return { provider, run, read }
}
