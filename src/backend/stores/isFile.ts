import { statSync } from 'node:fs'

/** False also for a path that can't be looked at. */
export const isFile = (path: string): boolean => {
  try {
    return statSync(path).isFile()
  } catch {
    return false
  }
}
