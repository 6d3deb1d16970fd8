/*
 * Runs the PostgreSQL provider against a real server to check how connections are tested, opened,
 * encrypted, closed and lost. The tests share one server and one open connection called test, so
 * each has to leave both usable for the next. Those that break or close a connection of their own
 * call it other.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { describeThroughTunnel } from '@/providers/testing/describeThroughTunnel'
import { eventually } from '@/providers/testing/eventually'
import { startPostgres } from '@/providers/testing/startPostgres'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { connectProvider, describeProfile } from './testing/testProvider'

const server = await startPostgres()
const { provider, read } = await connectProvider(server)
const input = { ...describeProfile(server), password: server.password }

const tryWith = (options: Partial<ConnectionProfileInput>) =>
  provider.testConnection({ ...input, ...options })

test('a test of a connection tells the server’s version, or why it can’t connect', async () => {
  expect(await tryWith({})).toMatchObject({
    ok: true,
    serverVersion: expect.stringMatching(/^PostgreSQL \d/),
  })
  expect(await tryWith({ password: 'wrong' })).toMatchObject({
    ok: false,
    error: 'password authentication failed for user "postgres"',
  })
  expect(await tryWith({ database: 'none' })).toMatchObject({ error: 'database "none" does not exist' })
  // Nothing listens on port 1, so the refusal comes from the network and not from PostgreSQL.
  expect(await tryWith({ port: 1 })).toMatchObject({ error: expect.stringContaining('ECONNREFUSED') })
  expect(await tryWith({ authMode: 'entra_mfa' })).toMatchObject({
    error: expect.stringContaining("can't sign in with Entra ID (MFA)"),
  })
  expect(await tryWith({ encryptTls: true })).toMatchObject({
    error: 'The server does not support SSL connections',
  })
  // The trials above, successful or not, must not register a connection.
  expect([...provider.connections.keys()]).toEqual(['test'])
})

test('a profile without a password sends none from the environment', async () => {
  // This is the right password, so a sign-in that succeeds would prove that the client took it
  // from the environment.
  vi.stubEnv('PGPASSWORD', server.password)
  onTestFinished(() => void vi.unstubAllEnvs())
  expect(await tryWith({ password: undefined })).toMatchObject({ ok: false })
  expect(await tryWith({ password: '' })).toMatchObject({ ok: false })
})

test('an encrypted connection trusts a certificate only when told to', async () => {
  // The server itself runs openssl and writes the key and the certificate into its data directory,
  // under the names it looks for by default. The line breaks are folded into spaces, as the shell
  // would otherwise end the command at the first one.
  await read(
    `
    COPY (SELECT 1) TO PROGRAM 'openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes
      -subj /CN=localhost -keyout server.key -out server.crt 2>&1'`.replaceAll(/\s+/g, ' '),
  )
  await read('ALTER SYSTEM SET ssl = on')
  await read('SELECT pg_reload_conf()')
  onTestFinished(async () => void (await read('ALTER SYSTEM SET ssl = off')))
  const encrypted = { encryptTls: true }
  // The reload only signals the server, so the first attempts may still find it without
  // encryption.
  await eventually(async () =>
    expect(await tryWith(encrypted)).toMatchObject({
      error: expect.stringMatching(/self.signed certificate/),
    }),
  )
  expect(await tryWith({ ...encrypted, trustServerCertificate: true })).toMatchObject({ ok: true })
})

test('a failed connect leaves nothing open; a closed connection says so', async () => {
  const profile = describeProfile(server, { id: 'other' })
  await expect(provider.connect(profile, { password: 'wrong' })).rejects.toThrow('password authentication')
  expect(() => provider.getActive('other')).toThrow('PostgreSQL connection "other" is not connected.')
  await provider.connect(profile, server)
  // Leaves a transaction open, which the server would list as idle in transaction if disconnecting
  // didn't end the session.
  await provider.executeQuery({ connectionId: 'other', sql: 'BEGIN' })
  await provider.disconnect('other')
  // Closing twice must do no harm.
  await provider.disconnect('other')
  expect(await read("SELECT pid FROM pg_stat_activity WHERE state LIKE 'idle in%'")).toEqual([])
  await expect(provider.getCatalog('other')).rejects.toThrow('is not connected')
})

test('closing a connection ends what still runs', async () => {
  await provider.connect(describeProfile(server, { id: 'other' }), server)
  const slow = provider.executeQuery({ connectionId: 'other', sql: 'SELECT pg_sleep(60)' })
  // Disconnecting before the query has started would not test the cancelling of a running one.
  await eventually(() => expect(provider.getActive('other').queries.isIdle).toBe(false))
  await provider.disconnect('other')
  expect((await slow).error).toBe('Query cancelled.')
})

test('the program outlives a server that ends its idle connections', async () => {
  const { pool } = provider.getActive('test')
  // Reads at the same time make the pool open several connections. The next statement ends all but
  // the one it runs on, which is why a count of 1 is awaited.
  await Promise.all([1, 2, 3].map(() => read('SELECT 1')))
  await read(
    'SELECT pg_terminate_backend(pid) FROM pg_stat_activity WHERE pid <> pg_backend_pid() AND usename IS NOT NULL',
  )
  await eventually(() => expect(pool.totalCount).toBe(1))
  expect(await read('SELECT 1 AS one')).toEqual([{ one: 1 }])
})

describeThroughTunnel(server, describeProfile(server))
