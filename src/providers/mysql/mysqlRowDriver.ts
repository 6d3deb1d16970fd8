/*
 * Lets the common row editor change rows on a MySQL server. An edit borrows the user's session and
 * runs between `begin` and either `commit` or `rollback`, which also set and reset the limits on
 * waiting for locks. Statements go through `runStatement`, which collects rows and counts and
 * turns a warning about an altered value into an error. Such an error comes after the change was
 * made, so only a rollback takes it back.
 */
import type { PoolConnection, ResultSetHeader, RowDataPacket } from 'mysql2'
import { createRowReader } from '@/providers/common/cellValues'
import { describeCatalogTarget } from '@/providers/rowEdits/describeCatalogTarget'
import { extractFailedColumnFromError } from '@/providers/rowEdits/failedColumn'
import type { ParameterizedStatement } from '@/providers/rowEdits/parameterizedStatement'
import { refuseOpenTransaction } from '@/providers/rowEdits/refuseOpenTransaction'
import type { RowEditDriver, RowEditSession, StatementOutcome } from '@/providers/rowEdits/rowEditDriver'
import { quoteIdent } from '@/shared/sql/quoting'
import type { ActiveMysqlConnection } from './activeConnection'
import { KEEP_PARTS } from './lastingParts'
import { isAlive } from './liveClients'
import { watchLine } from './openPool'
import type { ServerSession } from './serverSession'
import { streamSql } from './streamSql'

export const createMysqlRowDriver = (
  getActive: (connectionId: string) => ActiveMysqlConnection,
): RowEditDriver => ({
  dialect: 'mysql',
  describeTarget: (table) => describeCatalogTarget(getActive(table.connectionId), table),
  getQueries: ({ connectionId }) => getActive(connectionId).queries,
  withSession: ({ connectionId }, use, signal) => {
    const connection = getActive(connectionId)
    return connection.userSession.lend((session) => use(createEditSession(connection, session)), { signal })
  },
})

type EditStatement = Pick<ParameterizedStatement, 'sql' | 'positionalParams'>

/** Out of range, cut, and no such value. */
const CHANGED_VALUE = [1264, 1265, 1366]

/** Without its strict mode the server stores "030 123" as the number 30, and only warns. */
const refuseChangedValue = async (client: PoolConnection, sql: string): Promise<void> => {
  // Has to be the next statement on this client, because another one could replace the list of
  // warnings.
  const [warnings] = await client.promise().query<RowDataPacket[]>('SHOW WARNINGS')
  const changed = warnings.find(({ Level, Code, Message }) => {
    // What the table computes from the values may be cut on purpose.
    const column = extractFailedColumnFromError(Message)
    // A warning that names no column counts as sent. One about `total`, after an UPDATE that
    // mentions only `price`, is ignored.
    const isSent = column === undefined || sql.includes(quoteIdent(column, 'mysql'))
    return isSent && Level === 'Warning' && CHANGED_VALUE.includes(Code)
  })
  if (changed) throw new Error(changed.Message)
}

const runStatement = async (
  client: PoolConnection,
  { sql, positionalParams }: EditStatement,
): Promise<StatementOutcome> => {
  const outcome: StatementOutcome = { rows: [], affectedRows: 0 }
  let warnings = 0
  await streamSql(
    client,
    { sql, values: positionalParams },
    {
      onFields: (fields) => {
        const readRow = createRowReader(fields.map(({ name }) => name))
        return (readValues) => outcome.rows.push(readRow(readValues()))
      },
      // A later call overwrites an earlier one, so for a text of several statements the last
      // result counts.
      onChange: ({ affectedRows, insertId, warningStatus }) => {
        warnings = warningStatus
        outcome.affectedRows = affectedRows
        outcome.newRowId = insertId
      },
    },
  )
  // Asks the server again only if it counted warnings. The pattern is case-sensitive and expects
  // the keyword at the very start of the text.
  if (warnings > 0 && /^(?:INSERT|UPDATE)\b/.test(sql)) await refuseChangedValue(client, sql)
  return outcome
}

/** By itself the server would let a change of the table wait for a day, and keep all others out meanwhile. */
const LIMIT_WAITS = 'SET SESSION lock_wait_timeout = 20, innodb_lock_wait_timeout = 20'
/**
 * The session is the user's and outlives the edit, so the short limits must not stay in it.
 */
const RESET_WAITS = 'SET SESSION lock_wait_timeout = DEFAULT, innodb_lock_wait_timeout = DEFAULT'

/**
 * `isInTransaction` is read once, as it stood when the session was lent.
 */
const createEditSession = (
  { cancelPool, cancelStatement }: ActiveMysqlConnection,
  { client, isInTransaction }: ServerSession,
): RowEditSession => {
  const run = (statement: EditStatement) => {
    const outcome = runStatement(client, statement)
    // Runs beside the statement, not before it: if the line dies, it is cut, and the statement
    // fails instead of waiting for ever.
    void watchLine(cancelPool, client, outcome)
    return outcome
  }
  const execute = async (sql: string): Promise<void> => {
    await run({ sql, positionalParams: [] })
  }
  return {
    begin: () => {
      // START TRANSACTION would silently commit a transaction that the user has left open, so this
      // check must come first.
      refuseOpenTransaction(isInTransaction)
      return execute(`${LIMIT_WAITS}; START TRANSACTION`)
    },
    run,
    // If COMMIT fails, the server skips the rest of the text, and the limits stay until `rollback`
    // resets them.
    commit: () => execute(`COMMIT; ${RESET_WAITS}`),
    rollback: async () => {
      // Goes round `run`, whose outcome carries no count of warnings. Two statements give two
      // headers, and the first is that of ROLLBACK.
      const [[undone]] = await client.promise().query<ResultSetHeader[]>(`ROLLBACK; ${RESET_WAITS}`)
      // The server adds a warning to ROLLBACK when tables without transactions keep their changes.
      return undone?.warningStatus ? KEEP_PARTS : undefined
    },
    stop: () => cancelStatement(client),
    // Asking has an effect: a client that doesn't answer in time has its line cut.
    isLost: async () => !(await isAlive(client)),
  }
}
