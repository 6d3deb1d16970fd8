import { answerQuery } from '@/providers/common/answerQuery'
import { describeObjectDdl } from '@/providers/common/describeObjectDdl'
import { HeldSessions } from '@/providers/common/heldSessions'
import { SERVER_CAPABILITIES } from '@/providers/common/serverCapabilities'
import { beginsTransaction } from '@/providers/common/transactionText'
import { tryConnection } from '@/providers/common/tryConnection'
import { CONNECTION_CLOSED } from '@/providers/common/turns'
import type { DataSourceProvider, RowEditor } from '@/providers/dataSourceProvider'
import { createRowEditor } from '@/providers/rowEdits/rowEditor'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { ProviderCapabilities } from '@/shared/data/providerCapabilities'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { ActivePostgresConnection } from './activeConnection'
import { DEFAULT_PORT, openPool } from './openPool'
import { createPostgresRowDriver } from './postgresRowDriver'
import { readCatalog } from './readCatalog'
import { readObjectDdl } from './readObjectDdl'
import { runSql } from './runSql'
import { STATEMENT_TIMEOUT_S, withSession } from './serverSession'

const TEST_TIMEOUT_MS = 10_000

export class PostgresProvider implements DataSourceProvider {
  readonly type = 'postgres'
  readonly capabilities: ProviderCapabilities = {
    ...SERVER_CAPABILITIES,
    defaultPort: DEFAULT_PORT,
    dialect: 'postgres',
  }
  readonly tellsTableDdl = true
  readonly connections = new Map<string, ActivePostgresConnection>()
  readonly rowEditor: RowEditor = createRowEditor(createPostgresRowDriver((id) => this.getActive(id)))

  async testConnection(input: ConnectionProfileInput): Promise<ConnectionTestResult> {
    const open = () => openPool(input, input, TEST_TIMEOUT_MS)
    return tryConnection(open, async ({ pool }) => {
      const { rows } = await pool.query<{ version: string }>('SELECT version() AS version')
      return rows[0]?.version ?? 'PostgreSQL'
    })
  }

  async connect(profile: ConnectionProfile, secrets: ConnectionSecrets, signal?: AbortSignal): Promise<void> {
    await this.disconnect(profile.id)
    const opened = await openPool(profile, secrets, STATEMENT_TIMEOUT_S * 1000, signal)
    this.connections.set(profile.id, {
      profile,
      ...opened,
      activePids: new Map(),
      heldSessions: new HeldSessions(),
    })
  }

  async disconnect(connectionId: string): Promise<void> {
    const connection = this.connections.get(connectionId)
    if (!connection) return
    this.connections.delete(connectionId)
    const closed = connection.close()
    for (const { client } of connection.heldSessions.close()) client.release(true)
    for (const pid of connection.activePids.values()) void connection.cancelStatement(pid)
    await closed
  }

  hasOpenTransaction(connectionId: string): boolean {
    const sessions = this.connections.get(connectionId)?.heldSessions.sessions
    return sessions?.some(({ isInTransaction }) => isInTransaction) ?? false
  }

  getActive(connectionId: string): ActivePostgresConnection {
    const connection = this.connections.get(connectionId)
    if (!connection) throw new Error(`PostgreSQL connection "${connectionId}" is not connected.`)
    return connection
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
    const { activePids } = connection
    return answerQuery(request, 'postgres', (queryId) =>
      withSession(
        connection,
        (session) =>
          runSql(
            session,
            request,
            (pid) => {
              if (connection.pool.ending) throw new Error(CONNECTION_CLOSED)
              activePids.set(queryId, pid)
            },
            () => this.cancelQuery(request.connectionId, queryId),
          ),
        { queryId, beginsTransaction: beginsTransaction(request.sql, 'postgres') },
      ).finally(() => activePids.delete(queryId)),
    )
  }

  readQuery(request: QueryRequest): Promise<QueryResult> {
    return this.executeQuery(request)
  }

  async cancelQuery(connectionId: string, queryId: string): Promise<boolean> {
    const connection = this.connections.get(connectionId)
    if (connection?.heldSessions.cancel(queryId)) return true
    const pid = connection?.activePids.get(queryId)
    return connection !== undefined && pid !== undefined && connection.cancelStatement(pid)
  }
}
