/*
 * Describes to the common `ServerProvider` how a MySQL server is tried, opened, read and run
 * against. The user's statements run in the session that `userSession` lends, so settings and
 * transactions last from one run to the next, while reads take sessions of their own through
 * `withReader`. Both pass through `send`, which makes them stoppable. The catalog and table
 * definitions use a separate pool, so they don't touch the user's session.
 */
import type { RowDataPacket } from 'mysql2'
import { type Run, RunningQueries, type Stop } from '@/providers/common/runningQueries'
import { type ServerKind, ServerProvider } from '@/providers/common/serverProvider'
import { SessionSlots } from '@/providers/common/sessionSlots'
import { tryConnection } from '@/providers/common/tryConnection'
import { tellSession, UserSession } from '@/providers/common/userSession'
import { createRowEditor } from '@/providers/rowEdits/rowEditor'
import { formatQualifiedTable } from '@/shared/sql/quoting'
import type { ActiveMysqlConnection } from './activeConnection'
import { createMysqlRowDriver } from './mysqlRowDriver'
import { openPool, READ_SESSIONS } from './openPool'
import { readCatalog } from './readCatalog'
import { readSql, runSql } from './runSql'
import { readServerMode, type ServerSession } from './serverSession'
import { writeInUsualMode } from './sqlMode'
import { lendFrom, withReader } from './withSession'

const CONNECT_TIMEOUT_MS = 15_000
const TEST_TIMEOUT_MS = 10_000

/**
 * Ties the work to its session: a stop of the run cancels whatever statement that client is
 * running at the time, from another connection.
 */
const send = <T>(
  { cancelStatement }: ActiveMysqlConnection,
  { client }: Pick<ServerSession, 'client'>,
  run: Run,
  work: (stop: Stop) => Promise<T>,
): Promise<T> => run.send(() => cancelStatement(client), work)

const MYSQL: ServerKind<ActiveMysqlConnection> = {
  type: 'mysql',
  label: 'MySQL',
  dialect: 'mysql',
  tellsTableDdl: true,
  createRowEditor: (getActive) => createRowEditor(createMysqlRowDriver(getActive)),

  // The input serves as both profile and secrets, since it carries the password itself.
  testConnection: (input) =>
    tryConnection(
      () => openPool(input, input, TEST_TIMEOUT_MS),
      async ({ pool }) => {
        const [rows] = await pool.query<RowDataPacket[]>('SELECT VERSION() AS version')
        return String(rows[0]?.version ?? 'MySQL')
      },
    ),

  open: async (profile, secrets, signal) => {
    const opened = await openPool(profile, secrets, CONNECT_TIMEOUT_MS, signal)
    // As many slots as `readPool` has connections.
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
  },

  readCatalog,
  // Any failure, such as a missing right or a dropped table, gives no row and so undefined, not an
  // error.
  readDdl: async ({ catalogPool }, schema, tableName) => {
    const name = formatQualifiedTable(schema, tableName, 'mysql')
    const [row] = await catalogPool
      .query<RowDataPacket[]>(`SHOW CREATE TABLE ${name}`)
      .then(([rows]) => rows)
      .catch(() => [])
    // SHOW CREATE TABLE also accepts a view, but then names its column differently.
    const statement = row?.['Create Table'] ?? row?.['Create View']
    return typeof statement === 'string' ? `${statement};` : undefined
  },

  run: async (connection, request, run) => {
    // Set inside the callback and read after `lend` has finished.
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
  },

  read: (connection, request, run) =>
    withReader(connection, request, run.signal, (session) =>
      readSql(session, request, (work) => send(connection, session, run, work)),
    ),
}

export class MysqlProvider extends ServerProvider<ActiveMysqlConnection> {
  constructor() {
    super(MYSQL)
  }

  /**
   * Rewrites SQL for the mode of the user's session, since ANSI_QUOTES changes what double quotes
   * mean and NO_BACKSLASH_ESCAPES what a backslash means.
   */
  async writeInUsualMode(connectionId: string, sql: string): Promise<string> {
    // Only these read differently.
    if (!/["\\]/.test(sql)) return sql
    const { userSession, catalogPool } = this.getActive(connectionId)
    // What is known of the user's latest session comes first, as its mode may differ from the
    // server's. Only without one is the server asked.
    const { sqlMode } = userSession.latest ?? (await readServerMode(catalogPool))
    return writeInUsualMode(sql, sqlMode)
  }
}
