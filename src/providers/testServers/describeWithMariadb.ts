/*
 * Starts a real MariaDB server in a temporary folder for a block of Vitest tests, and hands its
 * address and login to the callback that defines them. The data folder, certificate and account
 * file are written before the server is spawned, and the tests are defined only after it has
 * printed that it is ready. Where the program isn't found, the block is skipped and no server
 * starts.
 */
import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, describe } from 'vitest'
import { findFreePort } from './findFreePort'
import { findServerProgram } from './findServerProgram'
import type { TestServer } from './testServer'
import { waitForOutput } from './waitForOutput'

/** Tests that need a MariaDB server; it ends with the last of them. */
export const describeWithMariadb = (name: string, define: (server: TestServer) => void | Promise<void>) => {
  const program = findServerProgram('mariadbd')
  describe.skipIf(!program)(name, async () => {
    if (program) await define(await startMariadb(program))
  })
}

const startMariadb = async (program: string): Promise<TestServer> => {
  const folder = mkdtempSync(join(tmpdir(), 'tessarel-mariadb-'))
  // Registered before the hook that stops the server: after-hooks run last to first by default, so
  // the folder goes only once the server has ended.
  afterAll(() => rmSync(folder, { recursive: true, force: true }))
  const inFolder = (name: string) => join(folder, name)
  // Shared by the installer and the server, so both use the same data folder. `--no-defaults` has
  // to stay first, as MariaDB's programs accept it only there.
  const common = [
    '--no-defaults',
    `--datadir=${inFolder('data')}`,
    // A server that starts removes the temporary tables of all others from their common folder.
    `--tmpdir=${folder}`,
    // The server refuses to run as root unless it is told to.
    ...(process.getuid?.() === 0 ? ['--user=root'] : []),
  ]
  execFileSync('mariadb-install-db', [...common, '--skip-test-db'], { stdio: 'pipe' })
  const certificate = ['-keyout', inFolder('key.pem'), '-out', inFolder('certificate.pem')]
  execFileSync(
    'openssl',
    ['req', '-x509', '-newkey', 'rsa:2048', '-nodes', '-subj', '/CN=localhost', ...certificate],
    { stdio: 'pipe' },
  )

  const port = await findFreePort()
  const username = 'tester'
  const password = 'secret'
  // The server runs this file as it starts; the GRANT creates the account along with its password.
  writeFileSync(
    inFolder('users.sql'),
    `GRANT ALL ON *.* TO ${username}@'%' IDENTIFIED BY '${password}' WITH GRANT OPTION;\n`,
  )
  const server = spawn(program, [
    ...common,
    `--port=${port}`,
    '--bind-address=127.0.0.1',
    '--skip-name-resolve',
    `--socket=${inFolder('socket')}`,
    `--init-file=${inFolder('users.sql')}`,
    `--ssl-cert=${inFolder('certificate.pem')}`,
    `--ssl-key=${inFolder('key.pem')}`,
    '--character-set-server=utf8mb4',
    '--innodb-flush-log-at-trx-commit=0',
  ])
  // The data is thrown away, so no orderly shutdown is needed, but the folder may only be removed
  // after the process has closed.
  afterAll(async () => {
    server.kill('SIGKILL')
    await once(server, 'close')
  })
  await waitForOutput(server, 'ready for connections')
  return { host: '127.0.0.1', port, username, password }
}
