/*
 * Runs the type checks, Biome and Vitest side by side once the program and the test servers are
 * prepared, and exits with 0 only if they all pass. Vitest writes straight to the terminal; the
 * checks' output is collected, and that of the failed ones is printed after the tests end.
 */
import { spawn } from 'node:child_process'
import { prepare } from './prepare.mjs'
import { root } from './program.mjs'
import { ensureTestServers } from './testServers.mjs'

await prepare()
ensureTestServers()

/**
 * Runs a tool of `node_modules`; what it prints is held back until the end, so that tools side by side stay readable.
 * @param {string} name
 * @param {string[]} args
 */
const check = (name, args) => {
  const tool = spawn(process.execPath, [`${root}node_modules/${name}`, ...args], { cwd: root })
  /** @type {Buffer[]} */
  const output = []
  tool.stdout.on('data', (data) => output.push(data))
  tool.stderr.on('data', (data) => output.push(data))
  return new Promise((resolve) => {
    // `close` comes after both streams have ended, so no output is missing, as it could be at
    // `exit`.
    tool.on('close', (code) => resolve({ passed: code === 0, output: Buffer.concat(output).toString() }))
  })
}

const checks = [
  check('typescript/bin/tsc', ['-p', 'tests']),
  check('typescript/bin/tsc', ['-p', 'src/shared']),
  check('typescript/bin/tsc', ['-p', 'src/frontend']),
  check('typescript/bin/tsc', ['-p', 'src/briefcase']),
  check('typescript/bin/tsc', ['-p', 'scripts/backgrounds']),
  check('typescript/bin/tsc', []),
  check('@biomejs/biome/bin/biome', ['check', '--error-on-warnings']),
]
/**
 * Arguments of this script go to Vitest: a file filter narrows the tests, but not the checks.
 */
const tests = spawn(
  process.execPath,
  [`${root}node_modules/vitest/vitest.mjs`, 'run', ...process.argv.slice(2)],
  {
    cwd: root,
    stdio: 'inherit',
  },
)
const passed = await new Promise((resolve) => tests.on('close', (code) => resolve(code === 0)))
const failures = (await Promise.all(checks)).filter((result) => !result.passed)
for (const { output } of failures) console.error(output)
process.exit(passed && failures.length === 0 ? 0 : 1)
