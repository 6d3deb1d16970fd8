import { accessSync, constants } from 'node:fs'
import { fileURLToPath } from 'node:url'

/** The project's folder, with a slash at its end. */
export const root = fileURLToPath(new URL('../', import.meta.url))

/** Starts the built program in this process. Windows needs an address here instead of a path. */
export const runProgram = () => import(new URL('../dist/backend/main.js', import.meta.url).href)

/**
 * Ends the start with one line that says what to do next.
 * @param {string} line
 * @returns {never}
 */
export function fail(line) {
  console.error(line)
  process.exit(1)
}

/** Called before anything is installed or built. */
export const needWritableFolder = () => {
  try {
    accessSync(root, constants.W_OK)
  } catch {
    fail(
      `Something must be installed or built in ${root}. Run "npm start" once as a user who may write there.`,
    )
  }
}

const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19)) {
  fail(
    `Tessarel needs Node 20.19 or newer; this is ${process.versions.node}. Install it from https://nodejs.org.`,
  )
}
if (/[#?]/.test(root)) fail(`Tessarel can't be built in ${root}. Move it to a path without # and ?.`)
