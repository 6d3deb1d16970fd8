import type { QueryOutput } from '@/providers/common/answerQuery'
import { findCatalogTable } from '@/providers/common/findCatalogTable'
import { type Run, RunningQueries } from '@/providers/common/runningQueries'
import { SERVER_CAPABILITIES } from '@/providers/common/serverCapabilities'
import { ServerProvider } from '@/providers/common/serverProvider'
import { tryConnection } from '@/providers/common/tryConnection'
import { UserSession } from '@/providers/common/userSession'
import type { RowEditor } from '@/providers/dataSourceProvider'
import { createServerValueEditor } from '@/providers/rowEdits/serverValues'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { ProviderCapabilities } from '@/shared/data/providerCapabilities'
import type { QueryRequest, ReadRequest } from '@/shared/data/queryRequest'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { ActiveSqlServerConnection } from './activeConnection'
import { DEFAULT_PORT, openPool } from './openPool'
import { readCatalog } from './readCatalog'
import { ScriptRun } from './scriptRun'
import { createSqlServerRowDriver } from './sqlServerRowDriver'
import { lendFrom, withReader } from './withSession'

const TEST_TIMEOUT_MS = 10_000

export class SqlServerProvider extends ServerProvider<ActiveSqlServerConnection> {
  readonly type = 'sqlserver'
  protected readonly label = 'SQL Server'
  readonly capabilities: ProviderCapabilities = {
    ...SERVER_CAPABILITIES,
    defaultPort: DEFAULT_PORT,
    dialect: 'tsql',
  }
  protected readonly readCatalog = readCatalog
  protected override readonly findTable = findCatalogTable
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

  protected async open(
    profile: ConnectionProfile,
    secrets: ConnectionSecrets,
    signal?: AbortSignal,
  ): Promise<ActiveSqlServerConnection> {
    const warn = (error: unknown) =>
      console.warn(`[SqlServerProvider] Pool error on "${profile.name}": ${extractErrorMessage(error)}`)
    const opened = await openPool(profile, secrets, warn, { signal })
    const userSession = new UserSession('tsql', lendFrom(opened.pool))
    return { profile, ...opened, userSession, queries: new RunningQueries() }
  }

  protected async readDdl(
    connection: ActiveSqlServerConnection,
    schema: string,
    tableName: string,
  ): Promise<string | null | undefined> {
    const [[row]] = await withReader(connection, (session) =>
      session.read<[{ def: string | null }]>('SELECT OBJECT_DEFINITION(OBJECT_ID(@obj)) AS def', {
        obj: `${schema}.${tableName}`,
      }),
    )
    return row?.def
  }

  protected run(
    { userSession }: ActiveSqlServerConnection,
    request: QueryRequest,
    run: Run,
  ): Promise<QueryOutput> {
    return new ScriptRun(request, false, run).start((use) =>
      userSession.lend(use, { signal: run.signal, sql: request.sql }),
    )
  }

  protected read(
    connection: ActiveSqlServerConnection,
    request: ReadRequest,
    run: Run,
  ): Promise<QueryOutput> {
    return new ScriptRun(request, true, run).start((use) => withReader(connection, use, request, run.signal))
  }
}
