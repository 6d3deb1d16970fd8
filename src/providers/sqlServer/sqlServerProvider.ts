import { describeObjectDdl } from '@/providers/common/describeObjectDdl'
import { findCatalogTable } from '@/providers/common/findCatalogTable'
import { OpenConnections } from '@/providers/common/openConnections'
import { RunningQueries } from '@/providers/common/runningQueries'
import { SERVER_CAPABILITIES } from '@/providers/common/serverCapabilities'
import { tryConnection } from '@/providers/common/tryConnection'
import { UserSession } from '@/providers/common/userSession'
import type { DataSourceProvider, RowEditor } from '@/providers/dataSourceProvider'
import { createServerValueEditor } from '@/providers/rowEdits/serverValues'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { ProviderCapabilities } from '@/shared/data/providerCapabilities'
import type { QueryRequest, ReadRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { extractErrorMessage } from '@/shared/errorMessage'
import { splitTsqlBatches } from '@/shared/sql/tsqlBatches'
import type { ActiveSqlServerConnection } from './activeConnection'
import type { ServerSession } from './client/serverSession'
import { DEFAULT_PORT, openPool } from './openPool'
import { readCatalog } from './readCatalog'
import { ScriptRun } from './scriptRun'
import { createSqlServerRowDriver } from './sqlServerRowDriver'
import { lendFrom, withReader } from './withSession'

const TEST_TIMEOUT_MS = 10_000

export class SqlServerProvider
  extends OpenConnections<ActiveSqlServerConnection>
  implements DataSourceProvider
{
  readonly type = 'sqlserver'
  protected readonly label = 'SQL Server'
  readonly capabilities: ProviderCapabilities = {
    ...SERVER_CAPABILITIES,
    defaultPort: DEFAULT_PORT,
    dialect: 'tsql',
  }
  readonly rowEditor: RowEditor = createServerValueEditor(
    createSqlServerRowDriver((id) => this.getActive(id)),
  )

  async testConnection(input: ConnectionProfileInput): Promise<ConnectionTestResult> {
    const open = () => openPool(input, input, () => {}, { timeoutMs: TEST_TIMEOUT_MS })
    return tryConnection(open, async ({ pool }) => {
      const session = await pool.acquire()
      try {
        const [[row]] = await session.read<[{ version: string }]>('SELECT @@VERSION AS version')
        const [firstLine = ''] = (row?.version ?? 'SQL Server').split('\n')
        return firstLine
      } finally {
        session.release()
      }
    })
  }

  async connect(profile: ConnectionProfile, secrets: ConnectionSecrets, signal?: AbortSignal): Promise<void> {
    await this.disconnect(profile.id)
    const warn = (error: unknown) =>
      console.warn(`[SqlServerProvider] Pool error on "${profile.name}": ${extractErrorMessage(error)}`)
    const opened = await openPool(profile, secrets, warn, { signal })
    this.connections.set(profile.id, {
      profile,
      ...opened,
      queries: new RunningQueries(),
      userSession: new UserSession('tsql', lendFrom(opened.pool)),
    })
  }

  async disconnect(connectionId: string): Promise<void> {
    const connection = this.connections.get(connectionId)
    if (!connection) return
    this.connections.delete(connectionId)
    void connection.queries.cancelAll()
    const closed = connection.close()
    void connection.userSession.close()
    await closed
  }

  async getCatalog(connectionId: string): Promise<SchemaCatalog> {
    const connection = this.getActive(connectionId)
    connection.lastCatalog = await readCatalog(connection)
    return connection.lastCatalog
  }

  async getTableDdl(connectionId: string, schema: string, tableName: string): Promise<string> {
    const connection = this.getActive(connectionId)
    const known = findCatalogTable(connection.lastCatalog?.tables ?? [], schema, tableName)
    if (known?.columns.length) return describeObjectDdl(known, schema, tableName, 'tsql')

    const [[row]] = await withReader(connection, (session) =>
      session.read<[{ def: string | null }]>('SELECT OBJECT_DEFINITION(OBJECT_ID(@obj)) AS def', {
        obj: `${schema}.${tableName}`,
      }),
    )
    if (row?.def) return row.def

    const { tables, views } = connection.lastCatalog ?? (await this.getCatalog(connectionId))
    const found = findCatalogTable([...tables, ...views], schema, tableName)
    return describeObjectDdl(found, schema, tableName, 'tsql')
  }

  async executeQuery(request: QueryRequest): Promise<QueryResult> {
    return this.run(request, false, (connection, signal, use) =>
      connection.userSession.lend(use, { signal, sql: request.sql }),
    )
  }

  async readQuery(request: ReadRequest): Promise<QueryResult> {
    return this.run(request, true, (connection, signal, use) => withReader(connection, use, request, signal))
  }

  private async run(
    request: QueryRequest,
    isReader: boolean,
    lend: (
      connection: ActiveSqlServerConnection,
      signal: AbortSignal,
      use: (session: ServerSession) => Promise<void>,
    ) => Promise<void>,
  ): Promise<QueryResult> {
    const connection = this.getActive(request.connectionId)
    const batches = splitTsqlBatches(request.sql)
    return connection.queries.run(request, 'tsql', async (run) =>
      batches.length
        ? new ScriptRun(request, batches, isReader, run).start((use) => lend(connection, run.signal, use))
        : { resultSets: [], messages: [] },
    )
  }
}
