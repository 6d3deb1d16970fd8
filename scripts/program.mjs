import { fileURLToPath } from 'node:url'

/** The project's folder, with a slash at its end. */
export const root = fileURLToPath(new URL('../', import.meta.url))

/**
 * Ends the start with one line that says what to do next.
 * @param {string} line
 * @returns {never}
 */
export function fail(line) {
  console.error(line)
  process.exit(1)
}

const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19)) {
  fail(
    `Tessarel needs Node 20.19 or newer; this is ${process.versions.node}. Install it from https://nodejs.org.`,
  )
}
