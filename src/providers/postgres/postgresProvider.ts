import { type Run, RunningQueries, type Stop } from '@/providers/common/runningQueries'
import { type ServerKind, ServerProvider } from '@/providers/common/serverProvider'
import { tryConnection } from '@/providers/common/tryConnection'
import { CONNECTION_CLOSED } from '@/providers/common/turns'
import { UserSession } from '@/providers/common/userSession'
import { createRowEditor } from '@/providers/rowEdits/rowEditor'
import type { ActivePostgresConnection } from './activeConnection'
import { openPool } from './openPool'
import { createPostgresRowDriver } from './postgresRowDriver'
import { readCatalog } from './readCatalog'
import { readObjectDdl } from './readObjectDdl'
import { readSql, runSql } from './runSql'
import type { ServerSession } from './serverSession'
import { lendFrom, withReader } from './withSession'

const TEST_TIMEOUT_MS = 10_000
const TIMEOUT_MS = 30_000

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

const POSTGRES: ServerKind<ActivePostgresConnection> = {
  type: 'postgres',
  label: 'PostgreSQL',
  dialect: 'postgres',
  tellsTableDdl: true,
  createRowEditor: (getActive) => createRowEditor(createPostgresRowDriver(getActive)),

  testConnection: (input) =>
    tryConnection(
      () => openPool(input, input, TEST_TIMEOUT_MS),
      async ({ pool }) => {
        // The client's types lack this option of a query.
        const query = { text: 'SELECT version() AS version', query_timeout: TEST_TIMEOUT_MS }
        const { rows } = await pool.query<{ version: string }>(query)
        return rows[0]?.version ?? 'PostgreSQL'
      },
    ),

  open: async (profile, secrets, signal) => {
    const opened = await openPool(profile, secrets, TIMEOUT_MS, signal)
    const userSession = new UserSession('postgres', lendFrom(opened))
    return { profile, ...opened, userSession, queries: new RunningQueries() }
  },

  readCatalog,
  // Other servers speak the same protocol and keep other system tables.
  readDdl: ({ catalogPool }, schema, tableName) =>
    readObjectDdl(catalogPool, schema, tableName).catch(() => undefined),

  run: (connection, request, run) =>
    connection.userSession.lend(
      (session) =>
        runSql(session, request, (work) => send(connection, session, run, work, request.timeoutMs)),
      { signal: run.signal, sql: request.sql },
    ),

  read: (connection, request, run) =>
    withReader(connection, request, run.signal, (session) =>
      readSql(session, request, (work) => send(connection, session, run, work, request.timeoutMs)),
    ),
}

export class PostgresProvider extends ServerProvider<ActivePostgresConnection> {
  constructor() {
    super(POSTGRES)
  }
}
