/*
 * Implements a data source once for several kinds of database server and leaves what differs
 * between them to the `ServerKind` given to the constructor. `connect` keeps the opened connection
 * under its profile's id, and the other methods look it up there for each call. Typed queries and
 * the program's own reads both pass through the connection's `RunningQueries`, which makes them
 * cancellable, and then on to the kind's `run` or `read`.
 */
import type { DataSourceProvider, OpenConnection, RowEditor } from '@/providers/dataSourceProvider'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import { type DataSourceType, DEFAULT_PORTS } from '@/shared/data/dataSourceType'
import type { ProviderCapabilities } from '@/shared/data/providerCapabilities'
import type { QueryRequest, ReadRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { QueryOutput } from './answerQuery'
import { buildCreateTableDdl } from './createTableDdl'
import type { findCatalogTable } from './findCatalogTable'
import { OpenConnections } from './openConnections'
import type { Run, RunningQueries } from './runningQueries'
import type { Lasting, UserSession } from './userSession'

export interface ServerConnection<Session extends Lasting> extends OpenConnection {
  userSession: UserSession<Session>
  queries: RunningQueries
  /**
   * Set by `getCatalog` after each successful read, so it is undefined before the first one and
   * may lag behind the server.
   */
  lastCatalog?: SchemaCatalog
  /** Waits for what still runs, as long as the server answers. */
  close(): Promise<void>
}

/** What one kind of server does in its own way. */
export interface ServerKind<Connection> {
  /**
   * Limited to the keys of `DEFAULT_PORTS`, so that the constructor finds a default port for it.
   */
  type: keyof typeof DEFAULT_PORTS
  /** As the user knows it. */
  label: string
  dialect: SqlDialect
  /** By itself, a text can have several results. */
  supportsMultiResultSets?: boolean
  tellsTableDdl?: boolean
  /**
   * Called once, in the provider's constructor, when no connection is open yet. The editor
   * therefore gets a lookup by id, to be called when it needs a connection; one that it kept would
   * be outdated after a reconnect.
   */
  createRowEditor(getActive: (connectionId: string) => Connection): RowEditor
  testConnection(input: ConnectionProfileInput): Promise<ConnectionTestResult>
  open(profile: ConnectionProfile, secrets: ConnectionSecrets, signal?: AbortSignal): Promise<Connection>
  readCatalog(connection: Connection): Promise<SchemaCatalog>
  /** The server's own text, if it gives one. */
  readDdl(connection: Connection, schema: string, tableName: string): Promise<string | null | undefined>
  /** Finds a table of the catalog. By itself, letter case counts. */
  findTable?: typeof findCatalogTable
  /** Runs what the user typed. */
  run(connection: Connection, request: QueryRequest, run: Run): Promise<QueryOutput>
  /** Reads for the program. */
  read(connection: Connection, request: ReadRequest, run: Run): Promise<QueryOutput>
}

const findExactly: typeof findCatalogTable = (tables, schema, tableName) =>
  tables.find((table) => table.schema === schema && table.name === tableName)

/** What providers of all database servers do alike. */
export class ServerProvider<Connection extends ServerConnection<Lasting>>
  extends OpenConnections<Connection>
  implements DataSourceProvider
{
  readonly type: DataSourceType
  readonly capabilities: ProviderCapabilities
  readonly tellsTableDdl?: boolean
  readonly rowEditor: RowEditor
  readonly testConnection: DataSourceProvider['testConnection']
  protected readonly label: string

  constructor(private readonly kind: ServerKind<Connection>) {
    super()
    const { type, dialect, supportsMultiResultSets = true } = kind
    this.type = type
    this.capabilities = {
      supportsSchemas: true,
      supportsViews: true,
      supportsStoredProcedures: true,
      supportsFunctions: true,
      supportsTriggers: true,
      supportsMultiResultSets,
      supportsTransactions: true,
      supportsCancel: true,
      supportsExplain: true,
      isReadOnly: false,
      isFileBased: false,
      defaultPort: DEFAULT_PORTS[type],
      dialect,
    }
    this.tellsTableDdl = kind.tellsTableDdl
    this.rowEditor = kind.createRowEditor((connectionId) => this.getActive(connectionId))
    // The function is taken off the kind and later called on the provider, so a kind's
    // `testConnection` can't rely on `this` being the kind. The same holds for `readDdl` and
    // `findTable`, which `getTableDdl` calls on their own.
    this.testConnection = kind.testConnection
    this.label = kind.label
  }

  /**
   * Ends an earlier connection with the same id first, and waits for that. If opening the new one
   * fails, the error goes to the caller and the id is left without a connection.
   */
  async connect(profile: ConnectionProfile, secrets: ConnectionSecrets, signal?: AbortSignal): Promise<void> {
    await this.disconnect(profile.id)
    this.connections.set(profile.id, await this.kind.open(profile, secrets, signal))
  }

  async disconnect(connectionId: string): Promise<void> {
    const connection = this.connections.get(connectionId)
    if (!connection) return
    // Removed before the first wait, so that a second `disconnect` returns at once instead of
    // closing the same connection again.
    this.connections.delete(connectionId)
    // Closing starts here but is awaited last, because it waits for what still runs. The user's
    // session and the running queries are told to end in the meantime; if `close` were awaited
    // first, a long query would hold up the disconnect until it was done.
    const closed = connection.close()
    void connection.userSession.close()
    void connection.queries.cancelAll()
    await closed
  }

  async getCatalog(connectionId: string): Promise<SchemaCatalog> {
    const connection = this.getActive(connectionId)
    // The connection stays in a local variable during the read, so a catalog that arrives after a
    // reconnect is stored on the connection it was read from.
    connection.lastCatalog = await this.kind.readCatalog(connection)
    return connection.lastCatalog
  }

  /**
   * Prefers the server's own text. If that is null, undefined or empty, it reads a fresh catalog
   * and builds the statement from the columns and foreign keys found there. An unknown table
   * doesn't throw: `public` and `gone` give the SQL comment `-- Object public.gone not found`.
   */
  async getTableDdl(connectionId: string, schema: string, tableName: string): Promise<string> {
    const { readDdl, findTable = findExactly, dialect } = this.kind
    const ddl = await readDdl(this.getActive(connectionId), schema, tableName)
    if (ddl) return ddl
    const { tables, views } = await this.getCatalog(connectionId)
    const table = findTable([...tables, ...views], schema, tableName)
    return table
      ? buildCreateTableDdl(schema, tableName, table.columns, table.foreignKeys, dialect)
      : `-- Object ${schema}.${tableName} not found`
  }

  /**
   * A statement that fails gives a result with its error, not a rejection, since
   * `RunningQueries.run` catches what the work throws. `readQuery` takes the same path but ends in
   * the kind's `read`.
   */
  async executeQuery(request: QueryRequest): Promise<QueryResult> {
    const { kind } = this
    const connection = this.getActive(request.connectionId)
    return connection.queries.run(request, kind.dialect, (run) => kind.run(connection, request, run))
  }

  async readQuery(request: ReadRequest): Promise<QueryResult> {
    const { kind } = this
    const connection = this.getActive(request.connectionId)
    return connection.queries.run(request, kind.dialect, (run) => kind.read(connection, request, run))
  }
}
