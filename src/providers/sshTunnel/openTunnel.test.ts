/*
 * Tests the way to a database, both straight and through an SSH server. A small TCP server that
 * greets and then echoes plays the database. `open` makes a route to it and closes that after the
 * test, while `talk` sends one word along a route and collects the answer. Each tunnel test starts
 * with the server's ed25519 key as the known one and replaces the list if it needs another.
 */
import { execFileSync } from 'node:child_process'
import { once } from 'node:events'
import { rmSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { homedir } from 'node:os'
import { afterAll, beforeEach, expect, onTestFinished, test } from 'vitest'
import { describeWithSshServer } from '@/providers/testing/describeWithSshServer'
import { eventually } from '@/providers/testing/eventually'
import { findFreePort } from '@/providers/testing/findFreePort'
import { stubKnownHosts } from '@/providers/testing/stubKnownHosts'
import type { SshTunnelInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { listenLocally } from './listenLocally'
import { openTunnel } from './openTunnel'

test('without a tunnel the way is straight', async () => {
  // Port 0 counts as not given, so the default 5432 is used.
  const route = await openTunnel({ host: ' db.example.com ', port: 0 }, {}, 5432)
  expect(route).toMatchObject({ host: 'db.example.com', port: 5432, serverName: 'db.example.com' })
  const off = { enabled: false, host: 'gate', port: 22, username: 'ann' }
  expect(await openTunnel({ port: 6000, sshTunnel: off }, {}, 5432)).toMatchObject({
    host: 'localhost',
    port: 6000,
  })
  // Neither number is zero, so the default doesn't replace them and the range check has to catch
  // them.
  for (const port of [65_536, -1]) {
    await expect(openTunnel({ port }, {}, 5432)).rejects.toThrow(`${port} is no port`)
  }
})

describeWithSshServer('through an SSH server', async (ssh) => {
  const { ed25519, ecdsa } = ssh.hostKeys

  const database = createServer((socket) => {
    socket.on('error', () => {})
    // Some servers speak first.
    socket.write('hello ')
    // The pipe also ends the socket once the client has ended its side, which lets `talk` see the
    // close.
    socket.pipe(socket)
  })
  const databasePort = await listenLocally(database)
  afterAll(() => void database.close())

  beforeEach(() => void stubKnownHosts(ed25519))

  const open = async (
    options: Partial<SshTunnelInput> = {},
    secrets: ConnectionSecrets = { sshPassword: ssh.password },
    port = databasePort,
  ) => {
    const sshTunnel = { ...ssh.tunnel, ...options }
    const route = await openTunnel({ host: 'localhost', port, sshTunnel }, secrets, 1)
    // A test may have closed the route itself, so `close` must bear a second call.
    onTestFinished(route.close)
    return route
  }

  const talk = async ({ host, port }: { host: string; port: number }): Promise<string> => {
    const socket = connect(port, host)
    // Ends only the sending side. The answer still has to come back, so the tunnel must not close
    // both directions at once.
    socket.end('world')
    let answer = ''
    socket.on('data', (data) => {
      answer += data
    })
    // `once` rejects if the socket emits an error first, which is how a refused connection reaches
    // the caller.
    await once(socket, 'close')
    return answer
  }

  test('every connection to the local port comes out at the database', async () => {
    const route = await open()
    expect(route.port).not.toBe(databasePort)
    // One of the two takes the channel that was opened along with the route; the other needs a
    // channel of its own.
    expect(await Promise.all([talk(route), talk(route)])).toEqual(['hello world', 'hello world'])
    route.close()
    await expect(talk(route)).rejects.toThrow('ECONNREFUSED')
  })

  // The second row has no passphrase, so the password is tried as one.
  test.each<[string, ConnectionSecrets]>([
    ['its passphrase', { sshPassphrase: 'open' }],
    ['the one secret that was asked for', { sshPassword: 'open' }],
  ])('a private key opens with %s', async (_, secrets) => {
    expect(await talk(await open({ privateKeyPath: ssh.privateKeyPath }, secrets))).toBe('hello world')
  })

  test('a lost line is made anew', async () => {
    const route = await open()
    expect(await talk(route)).toBe('hello world')
    ssh.dropConnections()
    // The first tries may still meet the dead line, so talking is repeated until a new one carries
    // it.
    await eventually(async () => expect(await talk(route)).toBe('hello world'))
  })

  test('hashed entries count, and so does a key of any one type', async () => {
    // Hashes the host names in the file, which lists only the ecdsa key. The connection succeeds
    // only if the client asks the server for that type before the ed25519 it would otherwise
    // prefer.
    execFileSync('ssh-keygen', ['-H', '-f', stubKnownHosts(ecdsa)], { stdio: 'ignore' })
    expect(await talk(await open())).toBe('hello world')
  })

  test('an unknown server is refused, with its fingerprint and the way to accept it', async () => {
    // Deletes the list itself: a missing file must count as an empty one, not as a failure.
    rmSync(stubKnownHosts(''))
    const opening = open()
    await expect(opening).rejects.toThrow(`ed25519 key ${ssh.fingerprint}. To accept it, run`)
    await expect(opening).rejects.toThrow(`"ssh -p ${ssh.port} ${ssh.username}@127.0.0.1"`)
  })

  test('a changed key is refused, also one of another type', async () => {
    // The entry keeps its host and type, but its key is no longer the server's.
    const other = ed25519.replace(/.{8}$/, 'AAAAAAAA')
    stubKnownHosts(other)
    await expect(open()).rejects.toThrow(/showed another key than the known one.*ssh-keygen -R/)
    // Now the only known key is of another type than before. The host still has an entry of its
    // own, so the verdict stays 'changed' and doesn't become 'unknown'.
    stubKnownHosts(other.replace('ssh-ed25519', 'ssh-rsa'))
    await expect(open()).rejects.toThrow('showed another key than the known one')
  })

  test('a failure says which part of the way is at fault', async () => {
    // Nobody listens on this port. It serves first as the SSH server's port and then as the
    // database's, and the two failures must read differently.
    const freePort = await findFreePort()
    const { privateKeyPath } = ssh
    await expect(open({}, { sshPassword: 'wrong' })).rejects.toThrow('refused the sign-in of "tessarel-')
    await expect(open({ privateKeyPath }, {})).rejects.toThrow(/private key .* can't be used: .*passphrase/)
    await expect(open({ privateKeyPath: '~/none' })).rejects.toThrow(`'${homedir()}/none'`)
    await expect(open({ host: '' })).rejects.toThrow('needs a host')
    await expect(open({ port: freePort })).rejects.toThrow(
      `No connection to the SSH server 127.0.0.1:${freePort}`,
    )
    // `undefined` picks the default secrets, so the sign-in works and only the last part of the
    // way fails.
    await expect(open({}, undefined, freePort)).rejects.toThrow(
      `The SSH server can't reach localhost:${freePort}`,
    )
  })
})
