import { spawn } from 'node:child_process'
import { existsSync, mkdirSync, readdirSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fail, root } from './program.mjs'

const stamp = `${root}dist/built`
const configs = ['vite.config.ts', 'vite.backend.config.ts']
const sources = ['src', 'assets', 'package-lock.json', ...configs]

/** @param {string} path @returns {number} */
const newestChange = (path) => {
  const stat = statSync(path)
  if (!stat.isDirectory()) return stat.mtimeMs
  return readdirSync(path).reduce(
    (newest, name) => Math.max(newest, newestChange(join(path, name))),
    stat.mtimeMs,
  )
}

/** In processes of their own: the program that starts afterwards keeps none of the builder's memory. */
const build = (/** @type {string} */ config) =>
  new Promise((resolve) => {
    const args = [`${root}node_modules/vite/bin/vite.js`, 'build', '--config', config, '--logLevel', 'warn']
    const builder = spawn(process.execPath, args, {
      cwd: root,
      stdio: ['ignore', 'inherit', 'inherit'],
      env: { ...process.env, NODE_ENV: 'production' },
    })
    builder.on('close', (code) => resolve(code === 0))
  })

/** Builds the page and the back end, when something changed since the last build. */
export const ensureBuild = async () => {
  const changed = Math.max(...sources.map((source) => newestChange(root + source)))
  if (existsSync(stamp) && statSync(stamp).mtimeMs > changed) return
  const started = new Date()
  const results = await Promise.all(configs.map(build))
  if (results.includes(false)) fail('The program could not be built.')
  mkdirSync(`${root}dist`, { recursive: true })
  writeFileSync(stamp, '')
  // Dated back to the start: a file saved meanwhile counts as changed.
  utimesSync(stamp, started, started)
}
