import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'

export const canInstallSystemPackages = () => process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')

/** Some may fail to install: look for what is needed afterwards. */
export const installSystemPackages = (/** @type {string[]} */ ...names) => {
  const apt = (/** @type {string[]} */ ...args) =>
    spawnSync('apt-get', ['-qq', '-o', 'DPkg::Lock::Timeout=120', ...args], {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    })
  apt('update')
  apt('install', '--yes', ...names)
}
