import { existsSync } from 'node:fs'

/** The path of a server of the system. Its tests are skipped where it is missing, but never in CI. */
export const findServerProgram = (name: string): string | undefined => {
  const path = `/usr/sbin/${name}`
  if (existsSync(path)) return path
  if (process.env.CI) throw new Error(`${path} is missing: "npm test" installs it.`)
}
