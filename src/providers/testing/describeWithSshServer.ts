import { execFileSync, spawn } from 'node:child_process'
import { chmodSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, describe } from 'vitest'
import type { SshTunnelConfig } from '@/shared/connections/connectionProfile'
import { findFreePort } from './findFreePort'
import { findServerProgram } from './findServerProgram'
import type { TestServer } from './testServer'
import { waitForOutput } from './waitForOutput'

interface TestSshServer extends TestServer {
  /** A tunnel through this server, with the password. */
  tunnel: SshTunnelConfig
  /** Locked with the passphrase "open". */
  privateKeyPath: string
  /** Its lines for a list of known hosts. */
  hostKeys: { ed25519: string; ecdsa: string }
  /** As the system's own tools show it. */
  fingerprint: string
  /** Closes the connections of all who are signed in. */
  dropConnections(): void
}

const makeKey = (path: string, type: string, passphrase: string): string => {
  execFileSync('ssh-keygen', ['-q', '-a', '1', '-t', type, '-N', passphrase, '-C', '', '-f', path])
  return readFileSync(`${path}.pub`, 'utf8').trim()
}

/** Tests that need an SSH server; it ends with the last of them. */
export const describeWithSshServer = (name: string, define: (ssh: TestSshServer) => void | Promise<void>) => {
  // Only root can start a server that checks passwords.
  const program = process.getuid?.() === 0 ? findServerProgram('sshd') : undefined
  describe.skipIf(!program)(name, async () => {
    if (program) await define(await startSshServer(program))
  })
}

const startSshServer = async (program: string): Promise<TestSshServer> => {
  const folder = mkdtempSync(join(tmpdir(), 'tessarel-ssh-'))
  afterAll(() => rmSync(folder, { recursive: true, force: true }))
  // The server reads the user's keys as that user.
  chmodSync(folder, 0o755)

  const username = `tessarel-${process.pid}`
  const password = 'secret'
  execFileSync('useradd', ['--no-create-home', '--shell', '/bin/sh', username])
  afterAll(() => void execFileSync('userdel', ['--force', username], { stdio: 'ignore' }))
  execFileSync('chpasswd', ['--crypt-method', 'SHA256', '--sha-rounds', '1000'], {
    input: `${username}:${password}`,
  })

  const port = await findFreePort()
  const hostKeyPath = join(folder, 'host_ed25519')
  const privateKeyPath = join(folder, 'user_key')
  const ed25519 = makeKey(hostKeyPath, 'ed25519', '')
  const ecdsa = makeKey(join(folder, 'host_ecdsa'), 'ecdsa', '')
  writeFileSync(join(folder, 'authorized_keys'), makeKey(privateKeyPath, 'ed25519', 'open'))
  const settings = [
    `ListenAddress 127.0.0.1:${port}`,
    `HostKey ${hostKeyPath}`,
    `HostKey ${join(folder, 'host_ecdsa')}`,
    `AuthorizedKeysFile ${join(folder, 'authorized_keys')}`,
    'StrictModes no',
    'PasswordAuthentication yes',
    'PidFile none',
  ]
  writeFileSync(join(folder, 'config'), settings.join('\n'))
  mkdirSync('/run/sshd', { recursive: true })
  const server = spawn(program, ['-D', '-e', '-f', join(folder, 'config')])
  afterAll(() => void server.kill())
  await waitForOutput(server, 'Server listening')

  return {
    host: '127.0.0.1',
    port,
    username,
    password,
    tunnel: {
      enabled: true,
      host: '127.0.0.1',
      port,
      username,
      hasStoredPassword: true,
      hasStoredPassphrase: false,
    },
    privateKeyPath,
    hostKeys: { ed25519: `[127.0.0.1]:${port} ${ed25519}`, ecdsa: `[127.0.0.1]:${port} ${ecdsa}` },
    fingerprint: execFileSync('ssh-keygen', ['-lf', hostKeyPath], { encoding: 'utf8' }).split(' ')[1] ?? '',
    dropConnections: () => void execFileSync('pkill', ['-P', String(server.pid)]),
  }
}
