import type { DataSourceProvider, OpenConnection, RowEditor } from '@/providers/dataSourceProvider'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { DataSourceType } from '@/shared/data/dataSourceType'
import type { ProviderCapabilities } from '@/shared/data/providerCapabilities'
import type { QueryRequest, ReadRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { QueryOutput } from './answerQuery'
import { buildCreateTableDdl } from './createTableDdl'
import type { findCatalogTable } from './findCatalogTable'
import { OpenConnections } from './openConnections'
import type { Run, RunningQueries } from './runningQueries'
import type { Lasting, UserSession } from './userSession'

export interface ServerConnection<Session extends Lasting> extends OpenConnection {
  userSession: UserSession<Session>
  queries: RunningQueries
  lastCatalog?: SchemaCatalog
  /** Waits for what still runs, as long as the server answers. */
  close(): Promise<void>
}

/** What providers of all database servers do alike. */
export abstract class ServerProvider<Connection extends ServerConnection<Lasting>>
  extends OpenConnections<Connection>
  implements DataSourceProvider
{
  abstract readonly type: DataSourceType
  abstract readonly capabilities: ProviderCapabilities
  abstract readonly rowEditor: RowEditor

  abstract testConnection(input: ConnectionProfileInput): Promise<ConnectionTestResult>
  protected abstract open(
    profile: ConnectionProfile,
    secrets: ConnectionSecrets,
    signal?: AbortSignal,
  ): Promise<Connection>
  protected abstract readonly readCatalog: (connection: Connection) => Promise<SchemaCatalog>
  /** The server's own text, if it gives one. */
  protected abstract readDdl(
    connection: Connection,
    schema: string,
    tableName: string,
  ): Promise<string | null | undefined>
  /** Runs what the user typed. */
  protected abstract run(connection: Connection, request: QueryRequest, run: Run): Promise<QueryOutput>
  /** Reads for the program. */
  protected abstract read(connection: Connection, request: ReadRequest, run: Run): Promise<QueryOutput>

  protected readonly findTable: typeof findCatalogTable = (tables, schema, tableName) =>
    tables.find((table) => table.schema === schema && table.name === tableName)

  async connect(profile: ConnectionProfile, secrets: ConnectionSecrets, signal?: AbortSignal): Promise<void> {
    await this.disconnect(profile.id)
    this.connections.set(profile.id, await this.open(profile, secrets, signal))
  }

  async disconnect(connectionId: string): Promise<void> {
    const connection = this.connections.get(connectionId)
    if (!connection) return
    this.connections.delete(connectionId)
    const closed = connection.close()
    void connection.userSession.close()
    void connection.queries.cancelAll()
    await closed
  }

  async getCatalog(connectionId: string): Promise<SchemaCatalog> {
    const connection = this.getActive(connectionId)
    connection.lastCatalog = await this.readCatalog(connection)
    return connection.lastCatalog
  }

  async getTableDdl(connectionId: string, schema: string, tableName: string): Promise<string> {
    const ddl = await this.readDdl(this.getActive(connectionId), schema, tableName)
    if (ddl) return ddl
    const { tables, views } = await this.getCatalog(connectionId)
    const table = this.findTable([...tables, ...views], schema, tableName)
    return table
      ? buildCreateTableDdl(schema, tableName, table.columns, table.foreignKeys, this.capabilities.dialect)
      : `-- Object ${schema}.${tableName} not found`
  }

  async executeQuery(request: QueryRequest): Promise<QueryResult> {
    const connection = this.getActive(request.connectionId)
    const { dialect } = this.capabilities
    return connection.queries.run(request, dialect, (run) => this.run(connection, request, run))
  }

  async readQuery(request: ReadRequest): Promise<QueryResult> {
    const connection = this.getActive(request.connectionId)
    const { dialect } = this.capabilities
    return connection.queries.run(request, dialect, (run) => this.read(connection, request, run))
  }
}
