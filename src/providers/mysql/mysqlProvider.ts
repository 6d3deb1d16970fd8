import type { RowDataPacket } from 'mysql2'
import type { QueryOutput } from '@/providers/common/answerQuery'
import { type Run, RunningQueries, type Stop } from '@/providers/common/runningQueries'
import { SERVER_CAPABILITIES } from '@/providers/common/serverCapabilities'
import { ServerProvider } from '@/providers/common/serverProvider'
import { SessionSlots } from '@/providers/common/sessionSlots'
import { tryConnection } from '@/providers/common/tryConnection'
import { tellSession, UserSession } from '@/providers/common/userSession'
import type { RowEditor } from '@/providers/dataSourceProvider'
import { createServerValueEditor } from '@/providers/rowEdits/serverValues'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { ProviderCapabilities } from '@/shared/data/providerCapabilities'
import type { QueryRequest, ReadRequest } from '@/shared/data/queryRequest'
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

export class MysqlProvider extends ServerProvider<ActiveMysqlConnection> {
  readonly type = 'mysql'
  protected readonly label = 'MySQL'
  readonly capabilities: ProviderCapabilities = {
    ...SERVER_CAPABILITIES,
    defaultPort: DEFAULT_PORT,
    dialect: 'mysql',
  }
  readonly tellsTableDdl = true
  protected readonly readCatalog = readCatalog
  readonly rowEditor: RowEditor = createServerValueEditor(createMysqlRowDriver((id) => this.getActive(id)))

  async testConnection(input: ConnectionProfileInput): Promise<ConnectionTestResult> {
    const open = () => openPool(input, input, TEST_TIMEOUT_MS)
    return tryConnection(open, async ({ pool }) => {
      const [rows] = await pool.query<RowDataPacket[]>('SELECT VERSION() AS version')
      return String(rows[0]?.version ?? 'MySQL')
    })
  }

  protected async open(
    profile: ConnectionProfile,
    secrets: ConnectionSecrets,
    signal?: AbortSignal,
  ): Promise<ActiveMysqlConnection> {
    const opened = await openPool(profile, secrets, CONNECT_TIMEOUT_MS, signal)
    const slots = new SessionSlots(READ_SESSIONS)
    return {
      profile,
      ...opened,
      userSession: new UserSession('mysql', lendFrom(opened.pool)),
      slots,
      queries: new RunningQueries(),
      close: () => {
        slots.close()
        return opened.close()
      },
    }
  }

  protected async readDdl(
    { catalogPool }: ActiveMysqlConnection,
    schema: string,
    tableName: string,
  ): Promise<string | undefined> {
    const name = formatQualifiedTable(schema, tableName, 'mysql')
    const [row] = await catalogPool
      .query<RowDataPacket[]>(`SHOW CREATE TABLE ${name}`)
      .then(([rows]) => rows)
      .catch(() => [])
    const statement = row?.['Create Table'] ?? row?.['Create View']
    return typeof statement === 'string' ? `${statement};` : undefined
  }

  async writeInUsualMode(connectionId: string, sql: string): Promise<string> {
    // Only these read differently.
    if (!/["\\]/.test(sql)) return sql
    const { userSession, catalogPool } = this.getActive(connectionId)
    const { sqlMode } = userSession.latest ?? (await readServerMode(catalogPool))
    return writeInUsualMode(sql, sqlMode)
  }

  protected async run(
    connection: ActiveMysqlConnection,
    request: QueryRequest,
    run: Run,
  ): Promise<QueryOutput> {
    let lent: ServerSession | undefined
    const output = await connection.userSession.lend(
      (session) => {
        lent = session
        return runSql(connection, session, request, (work) => send(connection, session, run, work))
      },
      { signal: run.signal, sql: request.sql },
    )
    // What is asked of the server is known only when the session has come back.
    return { ...output, ...(lent && tellSession(lent)) }
  }

  protected read(connection: ActiveMysqlConnection, request: ReadRequest, run: Run): Promise<QueryOutput> {
    return withReader(connection, request, run.signal, (session) =>
      readSql(session, request, (work) => send(connection, session, run, work)),
    )
  }
}

const send = <T>(
  { cancelStatement }: ActiveMysqlConnection,
  { client }: Pick<ServerSession, 'client'>,
  run: Run,
  work: (stop: Stop) => Promise<T>,
): Promise<T> => run.send(() => cancelStatement(client), work)
