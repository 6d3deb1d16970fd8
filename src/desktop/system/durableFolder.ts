import { closeSync, fsyncSync, mkdirSync, openSync, renameSync } from 'node:fs'
import { dirname } from 'node:path'

/** Without this, a power cut could undo changes in the folder: a file put in place, or a new folder. */
const flushFolder = (path: string): void => {
  try {
    const folder = openSync(path, 'r')
    try {
      fsyncSync(folder)
    } finally {
      closeSync(folder)
    }
  } catch {
    // Some systems don't allow this, and flush folders by themselves.
  }
}

/** The end of every safe write: a new file, itself flushed, takes the place of the old one for good. */
export const putInPlace = (newFile: string, path: string): void => {
  renameSync(newFile, path)
  flushFolder(dirname(path))
}

/** Makes the folder and all missing ones above it, for the owner only. */
export const makeFolder = (path: string): void => {
  const highest = mkdirSync(path, { recursive: true, mode: 0o700 })
  if (highest === undefined) return
  for (let made = path; made.length >= highest.length; made = dirname(made)) flushFolder(dirname(made))
}
