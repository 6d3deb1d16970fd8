/*
 * Checks against a running MariaDB server how connections are tried, encrypted, refused, closed
 * and lost. The tests share one provider, whose connection `test` stays open throughout. Whatever
 * has to be opened or closed on the way uses the id `other`, which each test must free again for
 * the next. Trials go through `testConnection` and leave no connection behind.
 */
import { expect, test } from 'vitest'
import { describeThroughTunnel } from '@/providers/testing/describeThroughTunnel'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'
import { eventually } from '@/providers/testing/eventually'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { connectProvider, describeProfile } from './testing/testProvider'

describeWithMariadb('connecting to a MySQL server', async (server) => {
  const { provider, read } = await connectProvider(server)
  const input = { ...describeProfile(server), password: server.password }

  // Changes single options of an input that works, so each failure below comes from the option
  // named there.
  const tryWith = (options: Partial<ConnectionProfileInput>) =>
    provider.testConnection({ ...input, ...options })

  test('a test of a connection tells the server’s version, or why it can’t connect', async () => {
    expect(await tryWith({})).toMatchObject({ ok: true, serverVersion: expect.stringContaining('MariaDB') })
    expect(await tryWith({ password: 'wrong' })).toMatchObject({
      ok: false,
      error: expect.stringMatching(/^Access denied for user 'tester'/),
    })
    // An empty user name is sent as root, and the server's refusal shows it.
    expect(await tryWith({ username: '' })).toMatchObject({ error: expect.stringContaining("'root'") })
    expect(await tryWith({ database: 'none' })).toMatchObject({ error: "Unknown database 'none'" })
    expect(await tryWith({ port: 1 })).toMatchObject({ error: expect.stringContaining('ECONNREFUSED') })
    expect(await tryWith({ host: '', port: 1 })).toMatchObject({
      error: expect.stringContaining('ECONNREFUSED'),
    })
    expect(await tryWith({ authMode: 'entra_mfa' })).toMatchObject({
      error: expect.stringContaining("can't sign in with Entra ID (MFA)"),
    })
    // None of the trials above, whether it succeeded or failed, may be kept among the open
    // connections.
    expect([...provider.connections.keys()]).toEqual(['test'])
  })

  test('an encrypted connection trusts a certificate only when told to', async () => {
    // Encryption alone demands a certificate that can be verified, and this server has signed its
    // own.
    expect(await tryWith({ encryptTls: true })).toMatchObject({
      error: expect.stringMatching(/self.signed certificate/),
    })
    // Encryption is settled when a pool opens, so each call connects anew, and disconnects to
    // leave the id free for the next.
    const readCipher = async (encryptTls: boolean) => {
      const profile = describeProfile(server, { id: 'other', encryptTls, trustServerCertificate: true })
      await provider.connect(profile, server)
      const sql = "SHOW STATUS LIKE 'Ssl_cipher'"
      const { resultSets } = await provider.executeQuery({ connectionId: 'other', sql })
      await provider.disconnect('other')
      return resultSets[0]?.rows[0]?.Value
    }
    expect(await readCipher(true)).toMatch(/\w/)
    // The server reports an empty cipher for a session without TLS, which proves that the first
    // result wasn't just a constant.
    expect(await readCipher(false)).toBe('')
  })

  test('a failed connect leaves nothing open; a closed connection says so', async () => {
    const profile = describeProfile(server, { id: 'other' })
    await expect(provider.connect(profile, { password: 'wrong' })).rejects.toThrow('Access denied')
    // `getActive` throws at once and needs a function around it, while `getCatalog` below rejects
    // its promise.
    expect(() => provider.getActive('other')).toThrow('MySQL connection "other" is not connected.')
    // Closing an id that isn't open must resolve quietly.
    await provider.disconnect('other')
    await expect(provider.getCatalog('other')).rejects.toThrow('is not connected')
  })

  test('closing a connection ends its transaction and what still runs', async () => {
    await provider.connect(describeProfile(server, { id: 'other' }), server)
    const runOther = (sql: string) => provider.executeQuery({ connectionId: 'other', sql })
    // The tables are created before BEGIN, because a schema change would commit the transaction.
    // The row with 1 stays uncommitted.
    await runOther('CREATE DATABASE shop; CREATE TABLE shop.t (id int); BEGIN; INSERT INTO shop.t VALUES (1)')
    // Not awaited: it has to be still running when the connection closes.
    const slow = runOther('INSERT INTO shop.t SELECT SLEEP(60)')
    // Without this wait the disconnect could come before the statement has started, and the test
    // would prove less.
    await eventually(() => expect(provider.getActive('other').queries.isIdle).toBe(false))
    await provider.disconnect('other')
    // A statement that is cut off resolves with an `error` instead of rejecting.
    expect((await slow).error).toBeTruthy()
    // Had closing committed the transaction, the row with 1 would be here.
    expect(await read('SELECT * FROM shop.t')).toEqual([])
  })

  test('the program outlives a server that ends its idle connections', async () => {
    // Reads at the same time make the pool open several sessions, which then lie idle.
    await Promise.all([1, 2, 3].map(() => read('SELECT 1')))
    const others = await read('SELECT ID FROM information_schema.PROCESSLIST WHERE ID <> CONNECTION_ID()')
    // A KILL fails if its session is already gone or is the one that sends it. Neither matters
    // here.
    for (const { ID } of others)
      await provider
        .getActive('test')
        .pool.query('KILL ?', [ID])
        .catch(() => {})
    // A session that ended may still be in the pool for a moment, so the read is tried until one
    // succeeds.
    await eventually(async () => expect(await read('SELECT 1 AS one')).toEqual([{ one: 1 }]))
  })

  describeThroughTunnel(server, describeProfile(server))
})
