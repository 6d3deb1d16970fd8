import type { RowDataPacket } from 'mysql2'
import { describeObjectDdl } from '@/providers/common/describeObjectDdl'
import { OpenConnections } from '@/providers/common/openConnections'
import { type Run, RunningQueries, type Stop } from '@/providers/common/runningQueries'
import { SERVER_CAPABILITIES } from '@/providers/common/serverCapabilities'
import { SessionSlots } from '@/providers/common/sessionSlots'
import { tryConnection } from '@/providers/common/tryConnection'
import { tellSession, UserSession } from '@/providers/common/userSession'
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
import { formatQualifiedTable } from '@/shared/sql/quoting'
import type { ActiveMysqlConnection } from './activeConnection'
import { createMysqlRowDriver } from './mysqlRowDriver'
import { DEFAULT_PORT, openPool, READ_SESSIONS } from './openPool'
import { readCatalog } from './readCatalog'
import { readSql, runSql } from './runSql'
import { readServerMode, type ServerSession } from './serverSession'
import { writeInUsualMode } from './sqlMode'
import { lendFrom, withReader } from './withSession'

const CONNECT_TIMEOUT_MS = 15_000
const TEST_TIMEOUT_MS = 10_000

export class MysqlProvider extends OpenConnections<ActiveMysqlConnection> implements DataSourceProvider {
  readonly type = 'mysql'
  protected readonly label = 'MySQL'
  readonly capabilities: ProviderCapabilities = {
    ...SERVER_CAPABILITIES,
    defaultPort: DEFAULT_PORT,
    dialect: 'mysql',
  }
  readonly tellsTableDdl = true
  readonly rowEditor: RowEditor = createServerValueEditor(createMysqlRowDriver((id) => this.getActive(id)))

  async testConnection(input: ConnectionProfileInput): Promise<ConnectionTestResult> {
    const open = () => openPool(input, input, TEST_TIMEOUT_MS)
    return tryConnection(open, async ({ pool }) => {
      const [rows] = await pool.query<RowDataPacket[]>('SELECT VERSION() AS version')
      return String(rows[0]?.version ?? 'MySQL')
    })
  }

  async connect(profile: ConnectionProfile, secrets: ConnectionSecrets, signal?: AbortSignal): Promise<void> {
    await this.disconnect(profile.id)
    const opened = await openPool(profile, secrets, CONNECT_TIMEOUT_MS, signal)
    this.connections.set(profile.id, {
      profile,
      ...opened,
      userSession: new UserSession('mysql', lendFrom(opened.pool)),
      slots: new SessionSlots(READ_SESSIONS),
      queries: new RunningQueries(),
    })
  }

  async disconnect(connectionId: string): Promise<void> {
    const connection = this.connections.get(connectionId)
    if (!connection) return
    this.connections.delete(connectionId)
    const closed = connection.close()
    void connection.userSession.close()
    connection.slots.close()
    void connection.queries.cancelAll()
    await closed
  }

  async getCatalog(connectionId: string): Promise<SchemaCatalog> {
    const connection = this.getActive(connectionId)
    connection.lastCatalog = await readCatalog(connection)
    return connection.lastCatalog
  }

  async getTableDdl(connectionId: string, schema: string, tableName: string): Promise<string> {
    const { catalogPool } = this.getActive(connectionId)
    const name = formatQualifiedTable(schema, tableName, 'mysql')
    const [row] = await catalogPool
      .query<RowDataPacket[]>(`SHOW CREATE TABLE ${name}`)
      .then(([rows]) => rows)
      .catch(() => [])
    const statement = row?.['Create Table'] ?? row?.['Create View']
    if (typeof statement === 'string') return `${statement};`

    const { tables, views } = await this.getCatalog(connectionId)
    const table = [...tables, ...views].find((entry) => entry.schema === schema && entry.name === tableName)
    return describeObjectDdl(table, schema, tableName, 'mysql')
  }

  async writeInUsualMode(connectionId: string, sql: string): Promise<string> {
    // Only these read differently.
    if (!/["\\]/.test(sql)) return sql
    const { userSession, catalogPool } = this.getActive(connectionId)
    const { sqlMode } = userSession.latest ?? (await readServerMode(catalogPool))
    return writeInUsualMode(sql, sqlMode)
  }

  async executeQuery(request: QueryRequest): Promise<QueryResult> {
    const connection = this.getActive(request.connectionId)
    return connection.queries.run(request, 'mysql', async (run) => {
      let lent: ServerSession | undefined
      const output = await connection.userSession.lend(
        (session) => {
          lent = session
          return runSql(connection, session, request, (work) => send(connection, session, run, work))
        },
        { signal: run.signal, sql: request.sql },
      )
      // The server is asked for it when the session comes back.
      return { ...output, ...(lent && tellSession(lent)) }
    })
  }

  async readQuery(request: ReadRequest): Promise<QueryResult> {
    const connection = this.getActive(request.connectionId)
    return connection.queries.run(request, 'mysql', (run) =>
      withReader(connection, request, run.signal, (session) =>
        readSql(session, request, (work) => send(connection, session, run, work)),
      ),
    )
  }
}

const send = <T>(
  { cancelStatement }: ActiveMysqlConnection,
  { client }: Pick<ServerSession, 'client'>,
  run: Run,
  work: (stop: Stop) => Promise<T>,
): Promise<T> => run.send(() => cancelStatement(client), work)
