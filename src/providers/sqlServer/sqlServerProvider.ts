/*
 * Describes SQL Server to the shared ServerProvider as one object of functions and constants, so
 * the class at the end adds nothing but that object. Opening a connection gives a pool, one
 * UserSession that borrows from it, and a fresh RunningQueries. From then on, run works on the
 * user session, while read and the DDL lookup go through withReader. Both run and read build a
 * ScriptRun and hand it a function that lends the session.
 */
import { findCatalogTable } from '@/providers/common/findCatalogTable'
import { RunningQueries } from '@/providers/common/runningQueries'
import { type ServerKind, ServerProvider } from '@/providers/common/serverProvider'
import { tryConnection } from '@/providers/common/tryConnection'
import { UserSession } from '@/providers/common/userSession'
import { createRowEditor } from '@/providers/rowEdits/rowEditor'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { ActiveSqlServerConnection } from './activeConnection'
import { openPool } from './openPool'
import { readCatalog } from './readCatalog'
import { ScriptRun } from './scriptRun'
import { createSqlServerRowDriver } from './sqlServerRowDriver'
import { lendFrom, withReader } from './withSession'

const TEST_TIMEOUT_MS = 10_000

const SQL_SERVER: ServerKind<ActiveSqlServerConnection> = {
  type: 'sqlserver',
  label: 'SQL Server',
  dialect: 'tsql',
  createRowEditor: (getActive) => createRowEditor(createSqlServerRowDriver(getActive)),

  testConnection: (input) =>
    tryConnection(
      () => openPool(input, input, () => {}, { timeoutMs: TEST_TIMEOUT_MS }),
      async ({ pool }) => {
        // The session goes back to the pool in the finally block, so a failed version query
        // doesn't keep it.
        const session = await pool.acquire()
        try {
          const [[row]] = await session.read<[{ version: string }]>('SELECT @@VERSION AS version')
          const [firstLine = ''] = (row?.version ?? 'SQL Server').split('\n')
          return firstLine
        } finally {
          session.release()
        }
      },
    ),

  open: async (profile, secrets, signal) => {
    const warn = (error: unknown) =>
      console.warn(`[SqlServerProvider] Pool error on "${profile.name}": ${extractErrorMessage(error)}`)
    const opened = await openPool(profile, secrets, warn, { signal })
    const userSession = new UserSession('tsql', lendFrom(opened.pool))
    return { profile, ...opened, userSession, queries: new RunningQueries() }
  },

  readCatalog,
  // OBJECT_DEFINITION gives null for an object without a stored text, such as a plain table, so
  // callers must expect null as well as undefined.
  readDdl: async (connection, schema, tableName) => {
    const [[row]] = await withReader(connection, (session) =>
      session.read<[{ def: string | null }]>('SELECT OBJECT_DEFINITION(OBJECT_ID(@obj)) AS def', {
        obj: `${schema}.${tableName}`,
      }),
    )
    return row?.def
  },
  findTable: findCatalogTable,

  run: ({ userSession }, request, run) =>
    new ScriptRun(request, false, run).start((use) =>
      userSession.lend(use, { signal: run.signal, sql: request.sql }),
    ),

  read: (connection, request, run) =>
    new ScriptRun(request, true, run).start((use) => withReader(connection, use, request, run.signal)),
}

export class SqlServerProvider extends ServerProvider<ActiveSqlServerConnection> {
  constructor() {
    super(SQL_SERVER)
  }
}
