import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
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

const describeFolder = (folder: string): string[] => [
  '--no-defaults',
  '--innodb-log-file-size=8M',
  `--datadir=${folder}/data`,
  // A server that starts removes the temporary tables of all others from their common folder.
  `--tmpdir=${folder}`,
  // The server refuses to run as root unless it is told to.
  ...(process.getuid?.() === 0 ? ['--user=root'] : []),
]

/** Making the data takes longer than most tests, so it is made once for each version of the server. */
const findPreparedFolder = (program: string): string => {
  const cache = resolve('node_modules/.cache')
  const prepared = join(cache, `mariadb-${statSync(program).mtimeMs}`)
  if (existsSync(prepared)) return prepared
  mkdirSync(cache, { recursive: true })
  const folder = mkdtempSync(join(cache, 'mariadb-new-'))
  execFileSync('mariadb-install-db', [...describeFolder(folder), '--skip-test-db'], { stdio: 'pipe' })
  const certificate = ['-keyout', `${folder}/key.pem`, '-out', `${folder}/certificate.pem`]
  execFileSync(
    'openssl',
    ['req', '-x509', '-newkey', 'rsa:2048', '-nodes', '-subj', '/CN=localhost', ...certificate],
    { stdio: 'pipe' },
  )
  try {
    renameSync(folder, prepared)
  } catch {
    // Another test file was quicker.
    rmSync(folder, { recursive: true })
  }
  return prepared
}

/** The usual one of MySQL 8, which refuses more than MariaDB's. */
const SQL_MODE = [
  'ONLY_FULL_GROUP_BY',
  'STRICT_TRANS_TABLES',
  'NO_ZERO_IN_DATE',
  'NO_ZERO_DATE',
  'ERROR_FOR_DIVISION_BY_ZERO',
  'NO_ENGINE_SUBSTITUTION',
].join()

const startMariadb = async (program: string): Promise<TestServer> => {
  const folder = mkdtempSync(join(tmpdir(), 'tessarel-mariadb-'))
  afterAll(() => rmSync(folder, { recursive: true, force: true }))
  const inFolder = (name: string) => join(folder, name)
  cpSync(findPreparedFolder(program), folder, { recursive: true })

  const port = await findFreePort()
  const username = 'tester'
  const password = 'secret'
  writeFileSync(
    inFolder('users.sql'),
    `GRANT ALL ON *.* TO ${username}@'%' IDENTIFIED BY '${password}' WITH GRANT OPTION;\n`,
  )
  const server = spawn(program, [
    ...describeFolder(folder),
    `--port=${port}`,
    '--bind-address=127.0.0.1',
    '--skip-name-resolve',
    `--socket=${inFolder('socket')}`,
    `--init-file=${inFolder('users.sql')}`,
    `--ssl-cert=${inFolder('certificate.pem')}`,
    `--ssl-key=${inFolder('key.pem')}`,
    '--character-set-server=utf8mb4',
    `--sql-mode=${SQL_MODE}`,
    '--innodb-flush-log-at-trx-commit=0',
  ])
  afterAll(async () => {
    server.kill('SIGKILL')
    await once(server, 'close')
  })
  await waitForOutput(server, 'ready for connections')
  return { host: '127.0.0.1', port, username, password }
}
