import { type Stats, statSync } from 'node:fs'
import Database from 'better-sqlite3'
import { startsWithCommit } from '@/providers/common/transactionText'
import type { SqliteDatabase } from '@/providers/sqlite/engine'

const look = (path: string): Stats | undefined => statSync(path, { throwIfNoEntry: false })

/**
 * The file of an open database. The engine notices what other engines write into it, but hardly that someone copies
 * another file over it, moves or deletes it, or puts another in its place.
 */
export class DatabaseFile {
  private readonly opened: Stats | undefined
  private changedMs: number | undefined

  constructor(
    private readonly database: SqliteDatabase,
    private readonly path: string,
  ) {
    this.opened = look(path)
    this.changedMs = this.opened?.mtimeMs
  }

  /** A copied file may bear the same version as the one before, whose pages the engine would go on using. */
  forgetOldPages(): void {
    const changedMs = look(this.path)?.mtimeMs
    if (changedMs === this.changedMs || this.database.inTransaction) return
    this.changedMs = changedMs
    this.database.pragma('shrink_memory')
    this.database.pragma('writable_schema = RESET')
  }

  /** Throws before the engine writes into a file that nobody will find, and calls that a success. */
  requireForChange({ readonly, source }: Pick<Database.Statement, 'readonly' | 'source'>): void {
    if (this.isInPlace(look(this.path)) || (readonly && !startsWithCommit(source, 'sqlite'))) return
    throw new Database.SqliteError('attempt to write a readonly database', 'SQLITE_READONLY_DBMOVED')
  }

  /** Otherwise the log of the latest changes would stay, and be taken for that of the file in this one's place. */
  close(): void {
    const file = look(this.path)
    const log = look(`${this.path}-wal`)
    // A younger log is the new file's own.
    if (file && log && !this.isInPlace(file) && log.mtimeMs <= file.ctimeMs) {
      if (this.database.inTransaction) this.database.exec('ROLLBACK')
      this.database.pragma('wal_checkpoint(TRUNCATE)')
    }
    this.database.close()
  }

  private isInPlace(file: Stats | undefined): boolean {
    return file?.ino === this.opened?.ino && file?.dev === this.opened?.dev
  }
}
