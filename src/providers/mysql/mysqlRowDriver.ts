import type { PoolConnection, ResultSetHeader } from 'mysql2'
import { createRowReader } from '@/providers/common/cellValues'
import type { Stop } from '@/providers/common/runningQueries'
import { describeCatalogTarget } from '@/providers/rowEdits/describeCatalogTarget'
import type { ParameterizedStatement } from '@/providers/rowEdits/parameterizedStatement'
import { refuseOpenTransaction } from '@/providers/rowEdits/refuseOpenTransaction'
import type { RowEditDriver, RowEditSession, StatementOutcome } from '@/providers/rowEdits/rowEditDriver'
import type { ActiveMysqlConnection, ServerSession } from './activeConnection'
import { KEEP_PARTS } from './lastingParts'
import { isAlive } from './liveClients'
import { streamSql } from './streamSql'

export const createMysqlRowDriver = (
  getActive: (connectionId: string) => ActiveMysqlConnection,
): RowEditDriver => ({
  dialect: 'mysql',
  describeTarget: (table) => describeCatalogTarget(getActive(table.connectionId), table),
  getQueries: ({ connectionId }) => getActive(connectionId).queries,
  withSession: ({ connectionId }, use, signal) => {
    const connection = getActive(connectionId)
    const lend = (session: ServerSession) =>
      use(createEditSession(session, () => connection.cancelStatement(session.client)))
    return connection.userSession.lend(lend, { signal })
  },
})

const runStatement = async (
  client: PoolConnection,
  { sql, positionalParams }: Pick<ParameterizedStatement, 'sql' | 'positionalParams'>,
): Promise<StatementOutcome> => {
  const outcome: StatementOutcome = { rows: [], affectedRows: 0 }
  await streamSql(
    client,
    { sql, values: positionalParams },
    {
      onFields: (fields) => {
        const readRow = createRowReader(fields.map(({ name }) => name))
        return (readValues) => outcome.rows.push(readRow(readValues()))
      },
      onChange: ({ affectedRows, insertId }) => {
        outcome.affectedRows = affectedRows
        outcome.newRowId = insertId
      },
    },
  )
  return outcome
}

/** By itself the server would let a change of the table wait for a day, and keep all others out meanwhile. */
const LIMIT_WAITS = 'SET SESSION lock_wait_timeout = 20, innodb_lock_wait_timeout = 20'
const RESET_WAITS = 'SET SESSION lock_wait_timeout = DEFAULT, innodb_lock_wait_timeout = DEFAULT'

const createEditSession = ({ client, isInTransaction }: ServerSession, stop: Stop): RowEditSession => {
  const execute = async (sql: string): Promise<void> => {
    await runStatement(client, { sql, positionalParams: [] })
  }
  return {
    begin: () => {
      refuseOpenTransaction(isInTransaction)
      return execute(`${LIMIT_WAITS}; START TRANSACTION`)
    },
    run: (statement) => runStatement(client, statement),
    commit: () => execute(`COMMIT; ${RESET_WAITS}`),
    rollback: async () => {
      const [[undone]] = await client.promise().query<ResultSetHeader[]>(`ROLLBACK; ${RESET_WAITS}`)
      return undone?.warningStatus ? KEEP_PARTS : undefined
    },
    stop,
    isLost: async () => !(await isAlive(client)),
  }
}
