/*
 * Connects a real `SqlServerProvider` to a scripted TDS server, so that tests cover the whole way
 * from the bytes to the results. A test scripts the answer on `server`, then sends a statement
 * with `run`, which fills in the connection's id.
 */
import { afterAll } from 'vitest'
import { SqlServerProvider } from '@/providers/sqlServer/sqlServerProvider'
import { describeServerProfile } from '@/providers/testing/openTestConnection'
import type { TestServer } from '@/providers/testing/testServer'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { QueryRequest } from '@/shared/data/queryRequest'
import { startTdsServer } from './startTdsServer'

/**
 * The options are spread last, so a caller can override even the type and the encryption.
 */
export const describeProfile = (server: TestServer, options: Partial<ConnectionProfile> = {}) =>
  describeServerProfile(server, { type: 'sqlserver', encryptTls: false, ...options })

/** A provider with one open connection, called "test", to a server whose answers are scripted. */
export const connectProvider = async () => {
  const server = await startTdsServer()
  const provider = new SqlServerProvider()
  await provider.connect(describeProfile(server), server)
  // Registers a hook, so `connectProvider` belongs at the top level of a test file, not inside a
  // test.
  afterAll(() => provider.disconnect('test'))
  const run = (sql: string, rest: Partial<QueryRequest> = {}) =>
    provider.executeQuery({ connectionId: 'test', sql, ...rest })
  return { server, provider, run }
}
