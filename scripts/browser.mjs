import { spawnSync } from 'node:child_process'
import {
  accessSync,
  constants,
  existsSync,
  readFileSync,
  realpathSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { homedir } from 'node:os'
import { delimiter, join } from 'node:path'
import { fail, root } from './program.mjs'
import { canInstallSystemPackages, installSystemPackages } from './systemPackages.mjs'

/** Holds the path of a browser that was installed for the program alone. */
const downloaded = `${root}node_modules/.browser`

/** The programs that can show the window, the first found wins. */
const commands = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
  'microsoft-edge-stable',
]

/** @param {string} path */
const canRun = (path) => {
  try {
    accessSync(path, constants.X_OK)
    return !isSnap(path)
  } catch {
    return false
  }
}

/** A browser in a snap may not write to the data directory. Ubuntu's own command is a script that starts one. */
const isSnap = (/** @type {string} */ path) =>
  realpathSync(path).includes('/snap') ||
  (statSync(path).size < 10_000 && readFileSync(path, 'utf8').includes('/snap/'))

const candidates = () => {
  if (process.platform === 'darwin') {
    const apps = ['Google Chrome', 'Chromium', 'Microsoft Edge']
    return ['/Applications', join(homedir(), 'Applications')].flatMap((folder) =>
      apps.map((app) => `${folder}/${app}.app/Contents/MacOS/${app}`),
    )
  }
  if (process.platform === 'win32') {
    const { LOCALAPPDATA, PROGRAMFILES, 'PROGRAMFILES(X86)': PROGRAMFILES_X86 } = process.env
    const folders = [PROGRAMFILES, PROGRAMFILES_X86, LOCALAPPDATA].filter((folder) => folder !== undefined)
    const programs = [
      'Google/Chrome/Application/chrome.exe',
      'Chromium/Application/chrome.exe',
      'Microsoft/Edge/Application/msedge.exe',
    ]
    return programs.flatMap((program) => folders.map((folder) => join(folder, program)))
  }
  const folders = (process.env.PATH ?? '').split(delimiter).filter(Boolean)
  return commands.flatMap((command) => folders.map((folder) => join(folder, command)))
}

/** Ubuntu's package is a snap. */
const hasDebianPackage = () =>
  existsSync('/etc/os-release') && /^ID=debian$/m.test(readFileSync('/etc/os-release', 'utf8'))

/** @returns {Promise<string | undefined>} */
const install = async () => {
  console.log('Installing Chromium…')
  if (canInstallSystemPackages() && hasDebianPackage()) {
    installSystemPackages('chromium')
    return candidates().find(canRun)
  }
  const installer = [`${root}node_modules/playwright-core/cli.js`, 'install', '--no-shell', 'chromium']
  const { status } = spawnSync(process.execPath, installer, { stdio: ['ignore', 'inherit', 'inherit'] })
  if (status !== 0) return undefined
  const { chromium } = await import('playwright-core')
  writeFileSync(downloaded, chromium.executablePath())
  return chromium.executablePath()
}

/** The path of a Chromium, Chrome or Edge; one is installed when the machine has none. */
export const ensureBrowser = async () => {
  const named = process.env.TESSAREL_BROWSER
  if (named) return named
  const known = existsSync(downloaded) ? [readFileSync(downloaded, 'utf8')] : []
  const path = [...candidates(), ...known].find(canRun) ?? (await install())
  return (
    path ??
    fail('Tessarel needs Chromium, Chrome or Edge. Install one, or name its program in TESSAREL_BROWSER.')
  )
}
