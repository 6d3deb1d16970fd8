/*
 * Gives SQLite tests throwaway database files and a connection profile that points at one. A file
 * gets a temporary folder of its own, whose removal is tied to the running test, so the folder and
 * file helpers must be called while a test runs.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { onTestFinished } from 'vitest'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

export const makeFolder = (): string => {
  const folder = mkdtempSync(join(tmpdir(), 'tessarel-sqlite-'))
  // `force` accepts a folder that is already gone; the retries help while a file in it is still
  // held open.
  onTestFinished(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }))
  return folder
}

/** A database that is deleted after the test. */
export const makeDatabaseFile = (sql: string): string => {
  const path = join(makeFolder(), 'test.db')
  new Database(path).exec(sql).close()
  return path
}

export const describeProfile = (
  filePath: string,
  options: Partial<ConnectionProfile> = {},
): ConnectionProfile => ({
  id: 'test',
  name: 'Test',
  type: 'sqlite',
  filePath,
  hasStoredPassword: false,
  createdAt: '2026-01-01T00:00:00.000Z',
  updatedAt: '2026-01-01T00:00:00.000Z',
  ...options,
})
