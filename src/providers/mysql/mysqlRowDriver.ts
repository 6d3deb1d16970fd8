import { createRowReader } from '@/providers/common/cellValues'
import { describeCatalogTarget } from '@/providers/rowEdits/describeCatalogTarget'
import { refuseOpenTransaction } from '@/providers/rowEdits/refuseOpenTransaction'
import type { RowEditDriver, RowEditSession, StatementOutcome } from '@/providers/rowEdits/rowEditDriver'
import type { HeldSession, MysqlActiveConnection } from './activeConnection'
import { type StatementResult, sendSql } from './sendSql'
import { withSession } from './serverSession'

export const createMysqlRowDriver = (
  getActive: (connectionId: string) => MysqlActiveConnection,
): RowEditDriver => ({
  dialect: 'mysql',
  describeTarget: (table) => describeCatalogTarget(getActive(table.connectionId), table),
  withSession: (connectionId, use) =>
    withSession(getActive(connectionId), (session) => use(createEditSession(session))),
})

const describeOutcome = (result: StatementResult | undefined): StatementOutcome => {
  if (result?.kind !== 'rows') return { rows: [], affectedRows: 0, ...result }
  const readRow = createRowReader(result.fields.map(({ name }) => name))
  return { rows: result.rows.map(readRow), affectedRows: 0 }
}

const createEditSession = ({ client, isInTransaction }: HeldSession): RowEditSession => {
  const execute = async (sql: string): Promise<void> => {
    await client.query(sql)
  }
  return {
    begin: () => {
      refuseOpenTransaction(isInTransaction)
      return execute('START TRANSACTION')
    },
    run: async ({ sql, positionalParams }) => {
      const [result] = await sendSql(client, sql, positionalParams)
      return describeOutcome(result)
    },
    commit: () => execute('COMMIT'),
    rollback: () => execute('ROLLBACK'),
  }
}
