/*
 * Gives SQLite tests throwaway database files, and profiles built on the shared test profile.
 * Removal of a file's folder is tied to the running test, so files must be made inside one.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { onTestFinished } from 'vitest'
import { describeTestProfile } from '@/providers/testing/testProfile'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

export const makeFolder = (): string => {
  const folder = mkdtempSync(join(tmpdir(), 'tessarel-sqlite-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }))
  return folder
}

/** A database that is deleted after the test. */
export const makeDatabaseFile = (sql: string): string => {
  const path = join(makeFolder(), 'test.db')
  // Closed before the path is returned, so this helper holds no lock on the file.
  new Database(path).exec(sql).close()
  return path
}

/**
 * The options come last and can replace even the type and the path.
 */
export const describeProfile = (filePath: string, options: Partial<ConnectionProfile> = {}) =>
  describeTestProfile({ type: 'sqlite', filePath, ...options })
