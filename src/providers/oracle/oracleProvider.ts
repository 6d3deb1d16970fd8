import { describeObjectDdl } from '@/providers/common/describeObjectDdl'
import { findCatalogTable } from '@/providers/common/findCatalogTable'
import { OpenConnections } from '@/providers/common/openConnections'
import { openServer, type ServerSource } from '@/providers/common/openServer'
import { RunningQueries } from '@/providers/common/runningQueries'
import { SERVER_CAPABILITIES } from '@/providers/common/serverCapabilities'
import { tryConnection } from '@/providers/common/tryConnection'
import { tellSession, UserSession } from '@/providers/common/userSession'
import type { DataSourceProvider, RowEditor } from '@/providers/dataSourceProvider'
import type { SignIn } from '@/providers/oracle/client/serverSession'
import { createRowEditor } from '@/providers/rowEdits/rowEditor'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { ProviderCapabilities } from '@/shared/data/providerCapabilities'
import type { QueryRequest, ReadRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { isWord, tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import type { ActiveOracleConnection } from './activeConnection'
import { buildConnectString, DEFAULT_PORT, isConnectString } from './buildConnectString'
import { ServerPool } from './client/serverPool'
import { ServerSession } from './client/serverSession'
import { createOracleRowDriver } from './oracleRowDriver'
import { readCatalog } from './readCatalog'
import { runSql } from './runSql'
import { lendFrom, withReader } from './withSession'

/** Opens a session or a pool. Closing it also closes the tunnel. */
const openOracle = async <Opened extends { close(): Promise<void> }>(
  source: ServerSource,
  secrets: ConnectionSecrets,
  open: (signIn: SignIn) => Promise<Opened>,
  signal?: AbortSignal,
) => {
  const hasTunnel = source.sshTunnel?.enabled
  if (hasTunnel && isConnectString(source.host)) {
    throw new Error('An SSH tunnel needs the server’s host, port and service name in fields of their own.')
  }
  return openServer(
    source,
    secrets,
    {
      label: 'Oracle',
      defaultPort: DEFAULT_PORT,
      open: async ({ host, port }) => {
        const connectString = buildConnectString(hasTunnel ? { ...source, host, port } : source)
        return { opened: await open({ user: source.username, password: secrets.password, connectString }) }
      },
      close: ({ opened }) => opened.close(),
    },
    signal,
  )
}

const TEST_TIMEOUT_S = 10
const UNKNOWN_VERSION = 'Oracle Database (Thin Mode)'

export class OracleProvider extends OpenConnections<ActiveOracleConnection> implements DataSourceProvider {
  readonly type = 'oracle'
  protected readonly label = 'Oracle'
  readonly capabilities: ProviderCapabilities = {
    ...SERVER_CAPABILITIES,
    supportsMultiResultSets: false,
    defaultPort: DEFAULT_PORT,
    dialect: 'oracle',
  }
  readonly tellsTableDdl = true
  readonly rowEditor: RowEditor = createRowEditor(createOracleRowDriver((id) => this.getActive(id)))

  async testConnection(input: ConnectionProfileInput): Promise<ConnectionTestResult> {
    const open = () => openOracle(input, input, (signIn) => ServerSession.open(signIn, TEST_TIMEOUT_S))
    return tryConnection(open, async ({ opened: session }) => {
      const readBanner = (sql: string) => session.read<{ BANNER: string }>(sql)
      // Not every login may read the version. The other statement still shows that the server answers.
      const [row] = await readBanner('SELECT BANNER FROM V$VERSION WHERE ROWNUM = 1').catch(() =>
        readBanner(`SELECT '${UNKNOWN_VERSION}' AS BANNER FROM DUAL`),
      )
      return row?.BANNER ?? UNKNOWN_VERSION
    })
  }

  async connect(profile: ConnectionProfile, secrets: ConnectionSecrets, signal?: AbortSignal): Promise<void> {
    await this.disconnect(profile.id)
    const { opened: pool, close } = await openOracle(profile, secrets, ServerPool.open, signal)
    this.connections.set(profile.id, {
      profile,
      pool,
      close,
      userSession: new UserSession('oracle', lendFrom(pool)),
      queries: new RunningQueries(),
    })
  }

  async disconnect(connectionId: string): Promise<void> {
    const connection = this.connections.get(connectionId)
    if (!connection) return
    this.connections.delete(connectionId)
    await Promise.all([connection.userSession.close(), connection.queries.cancelAll()])
    await connection.close()
  }

  async getCatalog(connectionId: string): Promise<SchemaCatalog> {
    const connection = this.getActive(connectionId)
    connection.lastCatalog = await readCatalog(connection)
    return connection.lastCatalog
  }

  async getTableDdl(connectionId: string, schema: string, tableName: string): Promise<string> {
    const ddl = await this.getActive(connectionId).userSession.lendOther(async (session) => {
      const sql = "SELECT DBMS_METADATA.GET_DDL('TABLE', :tbl, :own) AS DDL FROM DUAL"
      const rows = await session
        .read<{ DDL: string | null }>(sql, { tbl: tableName, own: schema })
        .catch(() => [])
      return rows[0]?.DDL?.trim()
    })
    if (ddl) return ddl

    const { tables, views } = await this.getCatalog(connectionId)
    const table = findCatalogTable([...tables, ...views], '', tableName)
    return describeObjectDdl(table, schema, tableName, 'oracle')
  }

  async executeQuery(request: QueryRequest): Promise<QueryResult> {
    const connection = this.getActive(request.connectionId)
    return connection.queries.run(request, 'oracle', (run) =>
      connection.userSession.lend(
        async (session) => ({ ...(await runSql(session, request, run)), ...tellSession(session) }),
        { signal: run.signal, sql: request.sql },
      ),
    )
  }

  async readQuery(request: ReadRequest): Promise<QueryResult> {
    const connection = this.getActive(request.connectionId)
    return connection.queries.run(request, 'oracle', async (run) => {
      // A change of the schema would first end the transaction that refuses changes.
      if (!isQuery(request.sql)) throw new Error('The program runs only queries by itself.')
      return withReader(connection, (session) => runSql(session, request, run, true), request, run.signal)
    })
  }
}

const isQuery = (sql: string): boolean => {
  const first = tokenizeSql(sql, 'oracle').find(({ text }) => text !== '(')
  return isWord(first, 'SELECT', 'WITH')
}
