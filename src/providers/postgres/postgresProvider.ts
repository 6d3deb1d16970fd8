import { describeObjectDdl } from '@/providers/common/describeObjectDdl'
import { OpenConnections } from '@/providers/common/openConnections'
import { type Run, RunningQueries, type Stop } from '@/providers/common/runningQueries'
import { SERVER_CAPABILITIES } from '@/providers/common/serverCapabilities'
import { tryConnection } from '@/providers/common/tryConnection'
import { CONNECTION_CLOSED } from '@/providers/common/turns'
import { UserSession } from '@/providers/common/userSession'
import type { DataSourceProvider, RowEditor } from '@/providers/dataSourceProvider'
import { createRowEditor } from '@/providers/rowEdits/rowEditor'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { ProviderCapabilities } from '@/shared/data/providerCapabilities'
import type { QueryRequest, ReadRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { ActivePostgresConnection } from './activeConnection'
import { DEFAULT_PORT, openPool } from './openPool'
import { createPostgresRowDriver } from './postgresRowDriver'
import { readCatalog } from './readCatalog'
import { readObjectDdl } from './readObjectDdl'
import { readSql, runSql } from './runSql'
import type { ServerSession } from './serverSession'
import { lendFrom, withReader } from './withSession'

const TEST_TIMEOUT_MS = 10_000
const TIMEOUT_MS = 30_000

export class PostgresProvider
  extends OpenConnections<ActivePostgresConnection>
  implements DataSourceProvider
{
  readonly type = 'postgres'
  protected readonly label = 'PostgreSQL'
  readonly capabilities: ProviderCapabilities = {
    ...SERVER_CAPABILITIES,
    defaultPort: DEFAULT_PORT,
    dialect: 'postgres',
  }
  readonly tellsTableDdl = true
  readonly rowEditor: RowEditor = createRowEditor(createPostgresRowDriver((id) => this.getActive(id)))

  async testConnection(input: ConnectionProfileInput): Promise<ConnectionTestResult> {
    const open = () => openPool(input, input, TEST_TIMEOUT_MS)
    return tryConnection(open, async ({ pool }) => {
      // The client's types lack this option of a query.
      const query = { text: 'SELECT version() AS version', query_timeout: TEST_TIMEOUT_MS }
      const { rows } = await pool.query<{ version: string }>(query)
      return rows[0]?.version ?? 'PostgreSQL'
    })
  }

  async connect(profile: ConnectionProfile, secrets: ConnectionSecrets, signal?: AbortSignal): Promise<void> {
    await this.disconnect(profile.id)
    const opened = await openPool(profile, secrets, TIMEOUT_MS, signal)
    this.connections.set(profile.id, {
      profile,
      ...opened,
      queries: new RunningQueries(),
      userSession: new UserSession('postgres', lendFrom(opened)),
    })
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
    return readCatalog(this.getActive(connectionId))
  }

  async getTableDdl(connectionId: string, schema: string, tableName: string): Promise<string> {
    const { catalogPool } = this.getActive(connectionId)
    // Other servers speak the same protocol and keep other system tables.
    const ddl = await readObjectDdl(catalogPool, schema, tableName).catch(() => undefined)
    if (ddl) return ddl

    const { tables, views } = await this.getCatalog(connectionId)
    const table = [...tables, ...views].find((entry) => entry.schema === schema && entry.name === tableName)
    return describeObjectDdl(table, schema, tableName, 'postgres')
  }

  async executeQuery(request: QueryRequest): Promise<QueryResult> {
    const connection = this.getActive(request.connectionId)
    return connection.queries.run(request, 'postgres', (run) =>
      connection.userSession.lend(
        (session) =>
          runSql(session, request, (work) => send(connection, session, run, work, request.timeoutMs)),
        { signal: run.signal, sql: request.sql },
      ),
    )
  }

  async readQuery(request: ReadRequest): Promise<QueryResult> {
    const connection = this.getActive(request.connectionId)
    return connection.queries.run(request, 'postgres', (run) =>
      withReader(connection, request, run.signal, (session) =>
        readSql(session, request, (work) => send(connection, session, run, work, request.timeoutMs)),
      ),
    )
  }
}

const send = <T>(
  { pool, cancelStatement }: ActivePostgresConnection,
  { client }: ServerSession,
  run: Run,
  work: (stop: Stop) => Promise<T>,
  timeoutMs = TIMEOUT_MS,
): Promise<T> => {
  if (pool.ending) throw new Error(CONNECTION_CLOSED)
  return run.send(() => cancelStatement(client), work, timeoutMs)
}
