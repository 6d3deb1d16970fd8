/*
 * Opens a provider on a scripted server and hands the test the provider, the log, the statements
 * and a shortcut to run SQL.
 */
import { onTestFinished } from 'vitest'
import { OracleProvider } from '@/providers/oracle/oracleProvider'
import { describeServerProfile } from '@/providers/testing/openTestConnection'
import { scriptServer } from './scriptServer'

export const describeProfile = () =>
  describeServerProfile(
    { host: 'localhost', port: 1521, username: 'scott', password: '' },
    { type: 'oracle', database: 'sales' },
  )

/** A provider with one open connection, called "test". The log begins behind the sign-in. */
export const connectScripted = async (answer: Parameters<typeof scriptServer>[0]) => {
  // This must come before the connect, which would otherwise use the real network.
  const { log, statements } = scriptServer(answer)
  const provider = new OracleProvider()
  await provider.connect(describeProfile(), { password: 'tiger' })
  // Vitest runs these hooks in reverse order, so the disconnect still meets the scripted server.
  onTestFinished(() => provider.disconnect('test'))
  // The server keeps writing to this same array, so it is emptied, not replaced.
  log.length = 0
  const run = (sql: string) => provider.executeQuery({ connectionId: 'test', sql })
  return { provider, log, statements, run }
}
