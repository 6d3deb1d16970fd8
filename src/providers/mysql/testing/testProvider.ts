/*
 * Gives tests a profile for a test server and a provider that is already connected to one. The
 * shared helper opens the connection, and what it returns is handed on beside the provider.
 */
import { MysqlProvider } from '@/providers/mysql/mysqlProvider'
import { describeServerProfile, openTestConnection } from '@/providers/testing/openTestConnection'
import type { TestServer } from '@/providers/testing/testServer'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

/**
 * The options are spread last, so they win even over the type.
 */
export const describeProfile = (server: TestServer, options: Partial<ConnectionProfile> = {}) =>
  describeServerProfile(server, { type: 'mysql', ...options })

/** A provider with one open connection, called "test". */
export const connectProvider = async (server: TestServer, setUp = '') => {
  const provider = new MysqlProvider()
  return { provider, ...(await openTestConnection(provider, server, setUp)) }
}
