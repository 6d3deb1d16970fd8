import { limitTime, RunningQueries } from '@/providers/common/runningQueries'
import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { SqliteError } from './engineProcess'
import type { TaskAnswer, TaskArguments, TaskName } from './process/tasks'
import { Readers } from './readers'
import { IN_MEMORY, SqliteSession } from './sqliteSession'

/** What a reader has read in this time may be read once more in the user's session. */
const QUICK_MS = 1000

/** The file is held by a statement of the user, or must first be mended by who may write. */
const LOCKED = /^SQLITE_(?:BUSY|CANTOPEN|READONLY)/

/** Two roads lead to a database: the user's session, and readers beside it for what the program reads by itself. */
export class SqliteConnection implements OpenConnection {
  readonly session: SqliteSession
  /** None for a database in memory, which no other process reaches. */
  readonly readers?: Readers
  readonly queries = new RunningQueries('sqlite')
  /** Until its first catalog is read, nobody uses it and the session has nothing to lose. */
  isNew = true
  /** As the catalog had them last. */
  tables: readonly CatalogTable[] = []

  constructor(
    readonly profile: ConnectionProfile,
    readonly path: string,
    makeRoom: (writer: SqliteConnection) => Promise<void>,
  ) {
    this.session = new SqliteSession(path, profile.readOnly ?? false, () => makeRoom(this))
    if (path !== IN_MEMORY) this.readers = new Readers(path)
  }

  /**
   * What the user hasn't committed, and temporary tables, only the session can read. Nothing may keep that busy for
   * long, since only its end would stop it: so a reader tries first how long it takes.
   */
  async read<Name extends TaskName>(
    name: Name,
    args: TaskArguments<Name>,
    signal = new AbortController().signal,
    timeoutMs?: number,
  ): Promise<TaskAnswer<Name>> {
    const { readers, session } = this
    const readInSession = () => session.read(name, args, limitTime(signal, timeoutMs))
    if (!readers) return readInSession()
    // That is quicker than starting a reader.
    if (this.isNew) return session.use((engine) => engine.ask(name, args, { signal }), signal)
    try {
      const { answer, tookMs } = await readers.ask(name, args, signal, timeoutMs)
      return session.seesMore && !session.running && tookMs < QUICK_MS ? await readInSession() : answer
    } catch (error) {
      const code = error instanceof SqliteError ? error.code : ''
      if (session.seesMore ? code : LOCKED.test(code)) return readInSession()
      throw error
    }
  }

  async close(): Promise<void> {
    await Promise.all([this.session.close(), this.readers?.close()])
  }
}
