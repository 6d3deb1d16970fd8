/*
 * Checks how connections are tested, opened, lost and closed, against scripted servers that speak
 * the protocol. A plain server does most of the work, a second one has a certificate, and a third
 * refuses every sign-in. Besides the provider's results, the tests look at what reached the
 * server: sign-ins, settings and requests. These lists grow over the whole run, so the tests take
 * the last entry or compare lengths.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { describeThroughTunnel } from '@/providers/testing/describeThroughTunnel'
import { eventually } from '@/providers/testing/eventually'
import { findFreePort } from '@/providers/testing/findFreePort'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { rowsOf } from './testing/answers'
import { type Script, startTdsServer } from './testing/startTdsServer'
import { createCertificate } from './testing/startTls'
import { connectProvider, describeProfile } from './testing/testProvider'

const { server, provider } = await connectProvider()
const secureServer = await startTdsServer({ certificate: createCertificate() })
const closedServer = await startTdsServer({
  refusal: { kind: 'error', number: 18456, text: "Login failed for user 'tester'." },
})

const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
/**
 * One empty result for each of the seven catalog statements; the settings before them return none.
 */
const emptyCatalog = Array.from({ length: 7 }, () => rowsOf({ TABLE_NAME: 'nvarchar' }))
const answer: Script = ({ sql }) =>
  sql.includes('sys.objects') ? emptyCatalog : [rowsOf({ one: 'int' }, [1])]
secureServer.answerWith(answer)
// Tests replace this script on the shared server, so it is put back before each of them.
beforeEach(() => server.answerWith(answer))

/**
 * The options come last and so win over the profile and the password, even where their value is
 * undefined.
 */
const tryWith = (options: Partial<ConnectionProfileInput>, target = server) =>
  provider.testConnection({ ...describeProfile(target), password: target.password, ...options })

test('a test of a connection tells the server’s version, or why it can’t connect', async () => {
  const version = 'Microsoft SQL Server 2022 (RTM) - 16.0.1000.6 (X64)'
  // Only the first line of the version text is kept. Without a row, the name falls back to 'SQL
  // Server'.
  server.answerWith(() => [rowsOf({ version: 'nvarchar' }, [`${version}\n\tOct  8 2022`])])
  expect(await tryWith({})).toMatchObject({ ok: true, serverVersion: version })
  server.answerWith(() => [rowsOf({ version: 'nvarchar' })])
  expect(await tryWith({})).toMatchObject({ ok: true, serverVersion: 'SQL Server' })

  expect(await tryWith({}, closedServer)).toMatchObject({
    ok: false,
    error: "Login failed for user 'tester'.",
  })
  expect(await tryWith({ port: await findFreePort() })).toMatchObject({
    ok: false,
    error: expect.stringContaining('Failed to connect'),
  })
  expect(await tryWith({ authMode: 'entra_mfa' })).toMatchObject({
    ok: false,
    error: expect.stringContaining("SQL Server connections can't sign in with Entra ID (MFA)"),
  })
  // Trying a connection, with success or not, doesn't register it.
  expect([...provider.connections.keys()]).toEqual(['test'])
})

test('the sign-in names the user and the database', async () => {
  await tryWith({ database: 'shop' })
  expect(server.signIns.at(-1)).toMatchObject({ username: 'tester', password: 'secret', database: 'shop' })
  await tryWith({ username: '', password: '' })
  // `buildConfig` turns an empty user or password into undefined, and falls back to `master` when
  // no database is named.
  expect(server.signIns.at(-1)).toMatchObject({ username: '', password: '', database: 'master' })
})

test('the login keeps its language, and with it the order of day and month', async () => {
  await tryWith({})
  // Shows that the settings were recorded at all; without this, the next check would also pass on
  // an empty list.
  expect(server.settings.at(-1)).toMatch(/^set ansi_nulls/)
  expect(server.settings.join()).not.toMatch(/language|dateformat|datefirst/i)
})

test('an encrypted connection trusts a certificate only when told to', async () => {
  // An undefined value replaces the profile's own, so that the default of `buildConfig` applies,
  // which is to encrypt.
  const encryptTls = undefined
  expect(await tryWith({ encryptTls }, secureServer)).toMatchObject({
    error: expect.stringMatching(/self.signed certificate/),
  })
  // The certificate is refused during the handshake, before any sign-in is sent.
  expect(secureServer.signIns).toEqual([])
  expect(await tryWith({ encryptTls, trustServerCertificate: true }, secureServer)).toMatchObject({
    ok: true,
  })
  expect(await tryWith({ encryptTls: false }, secureServer)).toMatchObject({
    error: expect.stringContaining('requires encryption'),
  })
})

test('no password goes to a server that refuses the encryption asked for', async () => {
  // Earlier tests have signed in here, so only an unchanged count proves that `requireEncryption`
  // stopped this attempt before the password left.
  const before = server.signIns.length
  expect(await tryWith({ encryptTls: true })).toMatchObject({
    error: expect.stringContaining('The server offers no encryption.'),
  })
  expect(server.signIns).toHaveLength(before)
})

test('a failed connect leaves nothing open; a closed connection says so', async () => {
  // Another id keeps the shared connection 'test' out of this.
  const profile = describeProfile(closedServer, { id: 'other' })
  await expect(provider.connect(profile, {})).rejects.toThrow('Login failed')
  expect(() => provider.getActive('other')).toThrow('SQL Server connection "other" is not connected.')
  await provider.disconnect('other')
  await expect(provider.getCatalog('other')).rejects.toThrow('is not connected')
})

test('closing a connection ends its transactions and what still runs', async () => {
  await provider.connect(describeProfile(server, { id: 'other' }), server)
  const runOther = (sql: string) => provider.executeQuery({ connectionId: 'other', sql })
  server.answerWith(({ sql }) => (sql === 'SLOW' ? [{ kind: 'silence' }] : undefined))
  await runOther('BEGIN TRAN')
  // The second one waits for the transaction's session.
  const slow = Promise.all([runOther('SLOW'), runOther('SLOW')])
  // Disconnecting sooner could come before the first statement runs. The count stays at one
  // because the second is still waiting.
  await eventually(() => expect(server.requests.filter(({ sql }) => sql === 'SLOW')).toHaveLength(1))
  await provider.disconnect('other')
  // The first was running inside the open transaction, so it also reports the lost connection. The
  // second never reached the server and was just cancelled.
  expect(await slow).toMatchObject([
    { error: expect.stringMatching(/^Query cancelled.\nThe connection was lost, and/) },
    { error: 'Query cancelled.' },
  ])
})

test('a server that has gone is told, and found again when it is back', async () => {
  server.stopListening()
  // The failure comes back in the result's `error`; the call doesn't reject.
  const { error } = await provider.executeQuery({ connectionId: 'test', sql: 'SELECT 1' })
  expect(error).toContain('Failed to connect')
  expect(warn).toHaveBeenCalledWith(
    expect.stringContaining('[SqlServerProvider] Pool error on "Test": Failed to connect'),
  )
  await server.listenAgain()
  // Nobody calls `connect` again: the next query on the same connection reaches the server by
  // itself.
  expect(await provider.executeQuery({ connectionId: 'test', sql: 'SELECT 1' })).toMatchObject({
    resultSets: [{ rows: [{ one: 1 }] }],
  })
})

// Any test that this call registers also gets the script from `beforeEach`, which holds for the
// whole module.
describeThroughTunnel(server, describeProfile(server))
