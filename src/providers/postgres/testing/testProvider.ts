/*
 * Ties the shared test helpers to Postgres: one supplies the profile type, the other opens a
 * connection on a new provider and returns both together.
 */
import { PostgresProvider } from '@/providers/postgres/postgresProvider'
import { describeServerProfile, openTestConnection } from '@/providers/testing/openTestConnection'
import type { TestServer } from '@/providers/testing/testServer'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

/**
 * `options` is spread last, so it can replace even the type.
 */
export const describeProfile = (server: TestServer, options: Partial<ConnectionProfile> = {}) =>
  describeServerProfile(server, { type: 'postgres', ...options })

/** A provider with one open connection, called "test". */
export const connectProvider = async (server: TestServer, setUp = '') => {
  const provider = new PostgresProvider()
  return { provider, ...(await openTestConnection(provider, server, setUp)) }
}
