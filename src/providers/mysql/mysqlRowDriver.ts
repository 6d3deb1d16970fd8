import type { PoolConnection } from 'mysql2'
import { createRowReader } from '@/providers/common/cellValues'
import { describeCatalogTarget } from '@/providers/rowEdits/describeCatalogTarget'
import type { ParameterizedStatement } from '@/providers/rowEdits/parameterizedStatement'
import { refuseOpenTransaction } from '@/providers/rowEdits/refuseOpenTransaction'
import type { RowEditDriver, RowEditSession, StatementOutcome } from '@/providers/rowEdits/rowEditDriver'
import type { ActiveMysqlConnection, ServerSession } from './activeConnection'
import { streamSql } from './streamSql'
import { withUserSession } from './withSession'

export const createMysqlRowDriver = (
  getActive: (connectionId: string) => ActiveMysqlConnection,
): RowEditDriver => ({
  dialect: 'mysql',
  describeTarget: (table) => describeCatalogTarget(getActive(table.connectionId), table),
  withSession: ({ connectionId }, use) =>
    withUserSession(getActive(connectionId), (session) => use(createEditSession(session))),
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

const createEditSession = ({ client, isInTransaction }: ServerSession): RowEditSession => {
  const execute = async (sql: string): Promise<void> => {
    await runStatement(client, { sql, positionalParams: [] })
  }
  return {
    begin: () => {
      refuseOpenTransaction(isInTransaction)
      return execute('START TRANSACTION')
    },
    run: (statement) => runStatement(client, statement),
    commit: () => execute('COMMIT'),
    rollback: () => execute('ROLLBACK'),
  }
}
