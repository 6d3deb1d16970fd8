/*
 * Keeps one open SqliteConnection for each connection id and turns the program's requests into
 * work for it. connect puts a connection into the map only when its session is open, and the other
 * methods look it up there. The user's statements go straight to the session, while the catalog,
 * object texts and reads of the program go through connection.read, which chooses between session
 * and reader. Before a write, the session calls back to makeRoom here, because only the provider
 * can see other connections to the same file.
 */
import { existsSync, realpathSync, statSync } from 'node:fs'
import { nameDatabase } from '@/providers/common/assembleCatalog'
import { OpenConnections } from '@/providers/common/openConnections'
import { type FileState, readFileMark } from '@/providers/common/openedFile'
import { tryConnection } from '@/providers/common/tryConnection'
import { tellSession } from '@/providers/common/userSession'
import type { DataSourceProvider, RowEditor } from '@/providers/dataSourceProvider'
import { createRowEditor } from '@/providers/rowEdits/rowEditor'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { ProviderCapabilities } from '@/shared/data/providerCapabilities'
import type { QueryRequest, ReadRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { countRows } from './countRows'
import { EngineProcess } from './engineProcess'
import { MAIN_SCHEMA } from './process/readCatalog'
import { SqliteConnection } from './sqliteConnection'
import { createSqliteRowDriver } from './sqliteRowDriver'
import { IN_MEMORY } from './sqliteSession'
import { openOutput } from './writtenResult'

const isMissing = (path: string): boolean => path !== IN_MEMORY && !existsSync(path)

/**
 * Device and inode identify the file itself and not its content: writing into it keeps the mark,
 * while another file moved to the same path brings a new one.
 */
const readFileId = (path: string) => readFileMark(path, ({ dev, ino }) => `${dev} ${ino}`)

/**
 * Resolving links lets two spellings of one path match. The checks come first because realpathSync
 * throws for a missing file. ':memory:' normally names no file, so databases in memory do not
 * match each other.
 */
const isSameFile = (a: string, b: string): boolean =>
  existsSync(a) && existsSync(b) && realpathSync(a) === realpathSync(b)

export class SqliteProvider extends OpenConnections<SqliteConnection> implements DataSourceProvider {
  readonly type = 'sqlite'
  protected readonly label = 'SQLite'
  readonly capabilities: ProviderCapabilities = {
    supportsSchemas: false,
    supportsViews: true,
    supportsStoredProcedures: false,
    supportsFunctions: false,
    supportsTriggers: true,
    supportsMultiResultSets: false,
    supportsTransactions: true,
    supportsCancel: true,
    supportsExplain: true,
    isReadOnly: false,
    isFileBased: true,
    fileExtensions: ['sqlite', 'sqlite3', 'db', 'db3'],
    dialect: 'sqlite',
  }
  /**
   * The driver gets a lookup and not a connection, since reconnecting puts a new object under the
   * same id.
   */
  readonly rowEditor: RowEditor = createRowEditor(createSqliteRowDriver((id) => this.getActive(id)))

  async testConnection({
    filePath = '',
    readOnly = false,
  }: ConnectionProfileInput): Promise<ConnectionTestResult> {
    const path = filePath.trim()
    if (!path) return { ok: false, latencyMs: 0, error: 'SQLite database file path is required.' }
    // The check for the file stands inside open, so that its error comes back as a failed test
    // result instead of being thrown at the caller.
    const open = async () => {
      if (isMissing(path)) throw new Error(`SQLite file not found: ${path}`)
      return EngineProcess.open(path, readOnly)
    }
    return tryConnection(open, async (engine) => `SQLite ${await engine.ask('readVersion', [])}`)
  }

  async connect(profile: ConnectionProfile): Promise<void> {
    // The old connection goes first, even before the path is checked. If connecting then fails,
    // the id is left unconnected.
    await this.disconnect(profile.id)
    const path = profile.filePath?.trim()
    if (!path) throw new Error('SQLite connection requires a filePath.')
    if (isMissing(path)) throw new Error(`SQLite database file does not exist: ${path}`)
    // Read before the file is opened. If the file is replaced in between, the marks differ later
    // and checkFile notices; read afterwards, the mark of the new file could hide the change.
    const fileId = await readFileId(path)
    const connection = new SqliteConnection(profile, path, fileId, (writer) => this.makeRoom(writer))
    await connection.userSession.open()
    this.connections.set(profile.id, connection)
  }

  async disconnect(connectionId: string): Promise<void> {
    const connection = this.connections.get(connectionId)
    // Removed before the closing is awaited, so no new request finds a connection that is about to
    // end. An unknown id does nothing.
    this.connections.delete(connectionId)
    await connection?.close()
  }

  /** Changes inside the file are seen by the engine. It would never notice another file in its place. */
  async checkFile(connectionId: string): Promise<FileState> {
    const path = this.connections.get(connectionId)?.path ?? IN_MEMORY
    if (path === IN_MEMORY) return 'current'
    const now = await readFileId(path)
    if (!now) return 'missing'
    // Looked up again, because the connection may have been closed or replaced while the file was
    // read. If it is gone, mayClose is undefined and the answer is 'current'.
    const { fileId, userSession: session, queries } = this.connections.get(connectionId) ?? {}
    // A replaced file is reported only when nothing would be lost by reopening: the session holds
    // nothing, and no statement or query is running.
    const mayClose = !session?.holdsMore && !session?.running && queries?.isIdle
    return mayClose && now !== fileId ? 'changed' : 'current'
  }

  async getCatalog(connectionId: string): Promise<SchemaCatalog> {
    const connection = this.getActive(connectionId)
    const { profile, path } = connection
    const { tables, views, triggers } = await connection.read('readCatalog', [])
    // A database in memory has no file, so its size stays undefined instead of raising an error.
    const storageSizeBytes = statSync(path, { throwIfNoEntry: false })?.size
    const counts = await countRows(connection, tables, views)
    // Runs on a later turn of the event loop, so starting the readers does not hold up this first
    // catalog. Until isNew is false, connection.read asks the session directly.
    if (connection.isNew) setImmediate(() => connection.readers?.start())
    connection.isNew = false

    // Tables and views share one set of names in SQLite, so a single map serves both. A name
    // without a finished count gives undefined.
    const addCount = (table: CatalogTable): CatalogTable => ({
      ...table,
      rowCountEstimate: counts.get(table.name),
    })
    // Each table carries the size of the whole file: with three tables in a file of 12 KB, each
    // says 12 KB, so the sizes must not be added up.
    connection.lastCatalog = {
      connectionId,
      databaseName: nameDatabase(profile),
      dialect: 'sqlite',
      schemas: [MAIN_SCHEMA],
      tables: tables.map((table) => ({ ...addCount(table), storageSizeBytes })),
      views: views.map(addCount),
      procedures: [],
      functions: [],
      triggers,
      refreshedAt: new Date().toISOString(),
    }
    return connection.lastCatalog
  }

  async getTableDdl(connectionId: string, schema: string, tableName: string): Promise<string> {
    const sql = await this.getActive(connectionId).read('readDdl', [tableName])
    return sql ? `${sql};` : `-- Object ${schema}.${tableName} not found`
  }

  async executeQuery(request: QueryRequest): Promise<QueryResult> {
    const { queries, userSession: session } = this.getActive(request.connectionId)
    // The order counts: the session is described only after the statement has ended, so a BEGIN or
    // COMMIT in this request already shows.
    return queries.run(request, 'sqlite', async (run) => ({
      ...openOutput(await session.run(request, run)),
      ...tellSession(session),
    }))
  }

  async readQuery(request: ReadRequest): Promise<QueryResult> {
    // A repeated read names the session it first ran in, and connection.read refuses it if that
    // session has changed since. Without such a name a reader may answer.
    const connection = this.getActive(request.connectionId)
    return connection.queries.run(request, 'sqlite', async ({ signal }) =>
      openOutput(
        await connection.read('readSql', [request], signal, request.timeoutMs, request.rerunOf?.ownSession),
      ),
    )
  }

  /** A writing statement needs the file for itself: readers start again later, other statements end first. */
  private async makeRoom(writer: SqliteConnection): Promise<void> {
    const writing = writer.userSession.running ?? Promise.resolve()
    // The writer is among its own neighbours, since its readers must give way too; only its
    // session is skipped below. If 'test' and 'second' share a file and 'second' writes, the
    // readers of both stop and the running statement of 'test' is awaited.
    const neighbours = [...this.connections.values()].filter(({ path }) => isSameFile(path, writer.path))
    await Promise.all(
      neighbours.map(async ({ readers, userSession: session }) => {
        await readers?.makeRoom(writing)
        // Two sessions that wait for each other would wait for ever.
        if (session !== writer.userSession && !session.isLocked) await session.running
      }),
    )
  }
}
