import { limitTime, RunningQueries } from '@/providers/common/runningQueries'
import { requireUnchanged } from '@/providers/common/userSession'
import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { SqliteError } from './engineProcess'
import type { TaskAnswer, TaskArguments, TaskName } from './process/tasks'
import { Readers } from './readers'
import { IN_MEMORY, SqliteSession } from './sqliteSession'

/** If a reader was faster than this, the read may be repeated in the user's session. */
const QUICK_MS = 1000

/** A statement of the user locks the file, or the file must first be repaired by a process that may write. */
const LOCKED = /^SQLITE_(?:BUSY|CANTOPEN|READONLY)/

/** Two roads lead to a database: the user's session, and readers beside it for what the program reads by itself. */
export class SqliteConnection implements OpenConnection {
  readonly userSession: SqliteSession
  /** None for a database in memory, which no other process reaches. */
  readonly readers?: Readers
  readonly queries = new RunningQueries()
  /** True until the first catalog is read. Nobody has used the session by then, so it has nothing to lose. */
  isNew = true
  lastCatalog?: SchemaCatalog

  constructor(
    readonly profile: ConnectionProfile,
    readonly path: string,
    /** Tells whether another file has taken its place. */
    readonly fileId: string | undefined,
    makeRoom: (writer: SqliteConnection) => Promise<void>,
  ) {
    this.userSession = new SqliteSession(path, profile.readOnly ?? false, () => makeRoom(this))
    if (path !== IN_MEMORY) this.readers = new Readers(path)
  }

  /**
   * Only the session can read uncommitted changes, and what it has of its own. But a slow read would block it, and
   * could only be stopped by ending it. So a reader first tries how long the read takes.
   */
  async read<Name extends TaskName>(
    name: Name,
    args: TaskArguments<Name>,
    signal = new AbortController().signal,
    timeoutMs?: number,
    ownSession?: string,
  ): Promise<TaskAnswer<Name>> {
    const { readers, userSession: session } = this
    if (ownSession) requireUnchanged(session, ownSession)
    const isMeant = session.isInTransaction || ownSession !== undefined
    const readInSession = () => session.read(name, args, limitTime(signal, timeoutMs))
    if (!readers) return readInSession()
    // Using the new session is quicker than starting a reader.
    if (this.isNew) return session.use((engine) => engine.ask(name, args, { signal }), signal)
    try {
      const { answer, tookMs } = await readers.ask(name, args, signal, timeoutMs)
      return isMeant && !session.running && tookMs < QUICK_MS ? await readInSession() : answer
    } catch (error) {
      const code = error instanceof SqliteError ? error.code : ''
      if (isMeant ? code : LOCKED.test(code)) return readInSession()
      throw error
    }
  }

  async close(): Promise<void> {
    await Promise.all([this.userSession.close(), this.readers?.close()])
  }
}
