import { spawn } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { fail, needWritableFolder, root } from './program.mjs'

/** Holds the time of the newest change that the build knows. */
const stamp = `${root}dist/built`
const configs = ['vite.config.ts', 'vite.backend.config.ts', 'vite.briefcase.config.ts']
const sources = ['src', 'assets', 'package-lock.json', ...configs]
const FOR_TESTS = /\.test\.tsx?$|^testing$/

/** @param {string} path @returns {number} */
const newestChange = (path) => {
  const stat = statSync(path)
  if (!stat.isDirectory()) return stat.mtimeMs
  return readdirSync(path)
    .filter((name) => !FOR_TESTS.test(name))
    .reduce((newest, name) => Math.max(newest, newestChange(`${path}/${name}`)), stat.mtimeMs)
}

/** In processes of their own: the program that starts afterwards keeps none of the builder's memory. */
const build = (/** @type {string} */ config) =>
  new Promise((resolve) => {
    const args = ['build', '--config', config, '--logLevel', 'warn']
    const builder = spawn(process.execPath, [`${root}node_modules/vite/bin/vite.js`, ...args], {
      cwd: root,
      stdio: ['ignore', 'inherit', 'inherit'],
      env: { ...process.env, NODE_ENV: 'production' },
    })
    builder.on('close', (code) => resolve(code === 0))
  })

/** A running program goes on loading parts of the build that it started from, so they stay for a week. */
const removeOldFiles = () => {
  const weekAgo = Date.now() - 7 * 24 * 3600 * 1000
  for (const name of readdirSync(`${root}dist`, { recursive: true })) {
    const path = `${root}dist/${name}`
    const stat = statSync(path)
    if (stat.isFile() && stat.mtimeMs < weekAgo) rmSync(path)
  }
}

/** Builds the page, the back end and what exported reports run, when something changed since the last build. */
export const ensureBuild = async () => {
  const newest = String(Math.max(...sources.map((source) => newestChange(root + source))))
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === newest) return
  needWritableFolder()
  const results = await Promise.all(configs.map(build))
  if (results.includes(false))
    fail('The program could not be built. Mend what is reported above, then start again.')
  removeOldFiles()
  writeFileSync(stamp, newest)
}
