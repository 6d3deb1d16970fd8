import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { fail, needWritableFolder, root } from './program.mjs'

const stamp = `${root}node_modules/.installed`

/** Installs the packages of the lock file, when they aren't there yet or the lock file has changed. */
export const ensurePackages = () => {
  const lock = createHash('sha256')
    .update(readFileSync(`${root}package-lock.json`))
    .digest('hex')
  // Some packages hold machine code for one system and one version of Node.
  const wanted = [lock, process.platform, process.arch, process.versions.modules].join(' ')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return
  needWritableFolder()
  console.log('Installing packages…')
  // A shell finds npm on every system. Without a network it would wait for minutes before its second try.
  const { status } = spawnSync(
    'npm ci --include=dev --no-audit --no-fund --loglevel=error --fetch-retry-mintimeout=1000',
    {
      cwd: root,
      stdio: ['ignore', 'inherit', 'inherit'],
      shell: true,
    },
  )
  if (status !== 0) fail('The packages could not be installed. Check the network connection and start again.')
  writeFileSync(stamp, wanted)
}
