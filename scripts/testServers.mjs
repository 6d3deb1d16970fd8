import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { canInstallSystemPackages, installSystemPackages } from './systemPackages.mjs'

/** The servers that tests talk to, by the package that brings them. PostgreSQL comes with the npm packages. */
const servers = {
  'mariadb-server': '/usr/sbin/mariadbd',
  'openssh-server': '/usr/sbin/sshd',
  'gnome-keyring': '/usr/bin/gnome-keyring-daemon',
}

const findMissing = () =>
  Object.entries(servers).flatMap(([name, program]) => (existsSync(program) ? [] : [name]))

/** Under systemd a package starts its server at once, and for all the network: nobody asked for that. */
const canInstall = () => canInstallSystemPackages() && !existsSync('/run/systemd/system')

/** PostgreSQL refuses to run as root. Made here, because test files that start together would each try. */
const ensurePostgresUser = () => {
  if (process.getuid?.() !== 0 || spawnSync('id', ['postgres']).status === 0) return
  spawnSync('useradd', ['--system', '--user-group', 'postgres'], { stdio: 'inherit' })
}

/** Installs the missing servers where that is possible without asking. */
export const ensureTestServers = () => {
  ensurePostgresUser()
  const missing = findMissing()
  if (missing.length && canInstall()) {
    console.log(`Installing ${missing.join(' and ')} for the tests…`)
    installSystemPackages(...missing)
  }
  const absent = findMissing()
  if (absent.length)
    console.log(`Tests that need ${absent.join(' or ')} are skipped: install it to run them.`)
}
