/*
 * Checks how the provider reaches a server, from the connect string through signing in to cleaning
 * up. Some tests talk to a scripted server, whose log shows the order of sign-ins, statements and
 * logoffs. Others use a real socket that accepts a connection and never answers, so that timeouts
 * and the route through SSH can be seen from the server's end. What that socket has heard tells a
 * test when the client has got far enough to go on.
 */
import { createServer } from 'node:net'
import oracledb from 'oracledb'
import { expect, onTestFinished, test, vi } from 'vitest'
import { listenLocally } from '@/providers/sshTunnel/listenLocally'
import { describeWithSshServer } from '@/providers/testing/describeWithSshServer'
import { stubKnownHosts } from '@/providers/testing/stubKnownHosts'
import { buildConnectString } from './buildConnectString'
import { OracleProvider } from './oracleProvider'
import { connectScripted, describeProfile } from './testing/connectScripted'
import { scriptServer } from './testing/scriptServer'

const provider = new OracleProvider()
const input = { ...describeProfile(), password: 'tiger' }

// Empty texts and port 0 count as not given, so the defaults fill in. An IPv6 address gets
// brackets, which keep its colons apart from the port's. A host that is already a whole connect
// string wins over the port and database beside it.
test.each([
  [{}, 'localhost:1521/ORCLPDB1'],
  [{ host: '', port: 0, database: '' }, 'localhost:1521/ORCLPDB1'],
  [{ host: 'db', port: 1600, database: 'sales' }, 'db:1600/sales'],
  [{ host: '::1', database: 'sales' }, '[::1]:1521/sales'],
  [{ host: 'tcps://db:2484/sales', port: 1, database: 'x' }, 'tcps://db:2484/sales'],
  [{ host: '(DESCRIPTION=…)', port: 1, database: 'x' }, '(DESCRIPTION=…)'],
])('%o connects to %s', (source, connectString) => {
  expect(buildConnectString(source)).toBe(connectString)
})

test('a test of a connection tells the server’s version, also to a login that may not read it', async () => {
  let mayRead = true
  // The second statement is answered with the text between its own quotes, so the version expected
  // below comes from the provider's SQL and not from this script.
  const { log } = scriptServer(({ sql }) =>
    sql.includes('V$VERSION') && !mayRead
      ? new Error('ORA-00942: table or view does not exist')
      : {
          columns: [['BANNER', oracledb.DB_TYPE_VARCHAR]],
          rows: [[mayRead ? 'Oracle Database 19c' : /'(.*)'/.exec(sql)?.[1]]],
        },
  )
  expect(await provider.testConnection(input)).toMatchObject({
    ok: true,
    serverVersion: 'Oracle Database 19c',
  })
  mayRead = false
  expect(await provider.testConnection(input)).toMatchObject({
    ok: true,
    serverVersion: 'Oracle Database (Thin Mode)',
  })
  // The log must begin with the sign-in and end with a logoff, and the provider must not list the
  // tested connection as an open one.
  expect(log[0]).toBe('connect scott/tiger@localhost:1521/sales')
  expect(log.at(-1)).toBe('logoff')
  expect(provider.connections.size).toBe(0)
})

test('a connection that can’t be made says why, and leaves nothing open', async () => {
  const nobody = { ...input, port: 1 }
  expect(await provider.testConnection(nobody)).toMatchObject({
    ok: false,
    error: expect.stringContaining('ECONNREFUSED'),
  })
  // Connecting rejects, whereas testing a connection resolves with ok set to false and the error
  // as text.
  await expect(provider.connect(nobody, { password: 'tiger' })).rejects.toThrow('ECONNREFUSED')
  await expect(provider.connect(nobody, {})).rejects.toThrow('no credentials')
  expect(() => provider.getActive('test')).toThrow('Oracle connection "test" is not connected.')
  expect(await provider.testConnection({ ...input, authMode: 'entra_mfa' })).toMatchObject({
    error: expect.stringContaining("can't sign in with Entra ID (MFA)"),
  })
})

/** Listens, but says nothing. */
const startSilentServer = async () => {
  let heard = ''
  // Without an error listener, a reset by the client would be thrown as an uncaught exception and
  // end the test run.
  const server = createServer((socket) => socket.on('data', (data) => (heard += data)).on('error', () => {}))
  onTestFinished(() => void server.close())
  // A function, since a plain property would keep the text as it was on return, still empty.
  return { port: await listenLocally(server), getHeard: () => heard }
}

test('a server that says nothing is given up after ten seconds', async () => {
  const { port, getHeard } = await startSilentServer()
  // setImmediate stays real: the loop below needs it to let network events through while the clock
  // stands still.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const result = provider.testConnection({ ...input, port })
  // The clock may move only after the client's request has arrived. Moved earlier, it could pass
  // before the client has set its timer.
  while (!getHeard().includes('SERVICE_NAME=sales')) await new Promise(setImmediate)
  vi.advanceTimersByTime(10_000)
  expect(await result).toMatchObject({ ok: false, error: expect.stringContaining('timed out') })
})

test('a new connection takes the place of the old one, whose statement ends', async () => {
  // The statement's promise never settles, so it can end only by being interrupted.
  const { provider, run, log } = await connectScripted(() => new Promise(() => {}))
  const running = run('CALL slow()')
  await vi.waitFor(() => expect(log).toContain('CALL slow()'), 10_000)
  await provider.connect(describeProfile(), { password: 'lion' })
  expect((await running).error).toMatch(/^Query cancelled\./)
  // The old session is interrupted and logged off before the new sign-in. The other password shows
  // that the last entry belongs to the new connection.
  expect(log).toEqual(['CALL slow()', 'break', 'logoff', 'connect scott/lion@localhost:1521/sales'])
})

describeWithSshServer('through an SSH server', (ssh) => {
  const tunnelled = { ...input, sshTunnel: ssh.tunnel, sshPassword: ssh.password }

  test('the client reaches a server behind it', async () => {
    stubKnownHosts(ssh.hostKeys.ed25519)
    const { port, getHeard } = await startSilentServer()
    const result = provider.testConnection({ ...tunnelled, port })
    await vi.waitFor(() => expect(getHeard()).toContain('SERVICE_NAME=sales'), 10_000)
    // The client must name the tunnel's local port; the server's own port here would mean that it
    // went around the tunnel.
    expect(getHeard()).not.toContain(`PORT=${port}`)
    // Ends the attempt at once, which the silent server would otherwise hold until the timeout.
    ssh.dropConnections()
    expect(await result).toMatchObject({ ok: false })
  })

  test('a connect string must be taken apart', async () => {
    expect(await provider.testConnection({ ...tunnelled, host: 'db:1521/sales' })).toMatchObject({
      error: 'An SSH tunnel needs the server’s host, port and service name in fields of their own.',
    })
  })
})
