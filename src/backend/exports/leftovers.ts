import { randomUUID } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { getStorageDir } from '@/backend/stores/storageDir'
import { makeFolder } from '@/desktop/system/durableFolder'
import { readErrorCode } from '@/shared/errorCode'

const getNotesFolder = () => join(getStorageDir(), 'unfinished')

/**
 * If the program is killed, this file would stay beside the user's own. So the next start removes it, unless
 * the returned function was called. A note that can't be written is no reason to fail an export.
 */
export const noteUnfinished = (path: string): (() => void) => {
  const note = join(getNotesFolder(), randomUUID())
  try {
    makeFolder(getNotesFolder())
    writeFileSync(note, resolve(path), { mode: 0o600 })
  } catch {}
  return () => rmSync(note, { force: true })
}

const removeNoted = (name: string): void => {
  const note = join(getNotesFolder(), name)
  const path = readFileSync(note, 'utf8')
  if (path.endsWith('.tmp')) rmSync(path, { force: true })
  rmSync(note)
}

/** The names of temporary files and folders contain the id of their process. */
const TEMPORARY = /^tessarel-(?:export|browser|data)-(\d+)-/

const isRunning = (pid: number): boolean => {
  try {
    return process.kill(pid, 0)
  } catch (error) {
    return readErrorCode(error) === 'EPERM'
  }
}

const removeTemporary = (name: string): void => {
  const pid = TEMPORARY.exec(name)?.[1]
  if (pid && !isRunning(Number(pid))) rmSync(join(tmpdir(), name), { recursive: true, force: true })
}

const forEachIn = (folder: string, remove: (name: string) => void): void => {
  const names = existsSync(folder) ? readdirSync(folder) : []
  for (const name of names) {
    try {
      remove(name)
    } catch (error) {
      console.warn(`${name} could not be removed from ${folder}.`, error)
    }
  }
}

/** Removes what a killed program left unfinished, with the rows that it holds. */
export const removeLeftovers = (): void => {
  forEachIn(getNotesFolder(), removeNoted)
  forEachIn(tmpdir(), removeTemporary)
}
