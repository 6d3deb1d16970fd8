import { existsSync, readdirSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './program.mjs'

const stamp = `${root}dist/built`
const sources = ['src', 'assets', 'vite.config.ts', 'vite.backend.config.ts', 'package-lock.json']

/** @param {string} path @returns {number} */
const newestChange = (path) => {
  const stat = statSync(path)
  if (!stat.isDirectory()) return stat.mtimeMs
  return readdirSync(path).reduce(
    (newest, name) => Math.max(newest, newestChange(join(path, name))),
    stat.mtimeMs,
  )
}

/** Builds the page and the back end, when something changed since the last build. */
export const ensureBuild = async () => {
  const changed = Math.max(...sources.map((source) => newestChange(root + source)))
  if (existsSync(stamp) && statSync(stamp).mtimeMs > changed) return
  const started = new Date()
  const { build } = await import('vite')
  await Promise.all(
    ['vite.config.ts', 'vite.backend.config.ts'].map((configFile) =>
      build({ root: undefined, configFile: root + configFile, logLevel: 'warn' }),
    ),
  )
  // Dated back to the start: a file saved meanwhile counts as changed.
  writeFileSync(stamp, '')
  utimesSync(stamp, started, started)
}
