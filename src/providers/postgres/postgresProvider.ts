import type { QueryOutput } from '@/providers/common/answerQuery'
import { type Run, RunningQueries, type Stop } from '@/providers/common/runningQueries'
import { SERVER_CAPABILITIES } from '@/providers/common/serverCapabilities'
import { ServerProvider } from '@/providers/common/serverProvider'
import { tryConnection } from '@/providers/common/tryConnection'
import { CONNECTION_CLOSED } from '@/providers/common/turns'
import { UserSession } from '@/providers/common/userSession'
import type { RowEditor } from '@/providers/dataSourceProvider'
import { createRowEditor } from '@/providers/rowEdits/rowEditor'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { ProviderCapabilities } from '@/shared/data/providerCapabilities'
import type { QueryRequest, ReadRequest } from '@/shared/data/queryRequest'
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

export class PostgresProvider extends ServerProvider<ActivePostgresConnection> {
  readonly type = 'postgres'
  protected readonly label = 'PostgreSQL'
  readonly capabilities: ProviderCapabilities = {
    ...SERVER_CAPABILITIES,
    defaultPort: DEFAULT_PORT,
    dialect: 'postgres',
  }
  readonly tellsTableDdl = true
  protected readonly readCatalog = readCatalog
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

  protected async open(
    profile: ConnectionProfile,
    secrets: ConnectionSecrets,
    signal?: AbortSignal,
  ): Promise<ActivePostgresConnection> {
    const opened = await openPool(profile, secrets, TIMEOUT_MS, signal)
    const userSession = new UserSession('postgres', lendFrom(opened))
    return { profile, ...opened, userSession, queries: new RunningQueries() }
  }

  protected readDdl(
    { catalogPool }: ActivePostgresConnection,
    schema: string,
    tableName: string,
  ): Promise<string | undefined> {
    // Other servers speak the same protocol and keep other system tables.
    return readObjectDdl(catalogPool, schema, tableName).catch(() => undefined)
  }

  protected run(connection: ActivePostgresConnection, request: QueryRequest, run: Run): Promise<QueryOutput> {
    return connection.userSession.lend(
      (session) =>
        runSql(session, request, (work) => send(connection, session, run, work, request.timeoutMs)),
      { signal: run.signal, sql: request.sql },
    )
  }

  protected read(connection: ActivePostgresConnection, request: ReadRequest, run: Run): Promise<QueryOutput> {
    return withReader(connection, request, run.signal, (session) =>
      readSql(session, request, (work) => send(connection, session, run, work, request.timeoutMs)),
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
