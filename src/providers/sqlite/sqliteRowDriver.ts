import type { RowEditDriver, RowEditSession } from '@/providers/rowEdits/rowEditDriver'
import type { CellValue } from '@/shared/data/cellValue'
import type { SqliteActiveConnection } from './activeConnection'
import { explainSqliteError } from './explainSqliteError'

export const createSqliteRowDriver = (
  getActive: (connectionId: string) => SqliteActiveConnection,
): RowEditDriver => ({
  dialect: 'sqlite',
  describeTarget: ({ connectionId }) => ({ readOnly: getActive(connectionId).profile.readOnly ?? false }),
  withSession: ({ connectionId }, use) => {
    const connection = getActive(connectionId)
    return connection.turns.take(() => use(createSession(connection)))
  },
})

/** The engine takes every number for a fraction: 5 would arrive in a text column as "5.0". */
const toBound = (value: CellValue): unknown =>
  typeof value === 'number' && Number.isSafeInteger(value) ? BigInt(value) : value

const createSession = ({ db, counting }: SqliteActiveConnection): RowEditSession => {
  const explainErrors = <T>(work: () => T): T => {
    try {
      return work()
    } catch (error) {
      throw explainSqliteError(error, db.readonly)
    }
  }
  const execute = (sql: string): void => {
    explainErrors(() => db.exec(sql))
  }
  return {
    begin: () => {
      counting?.stop()
      execute('BEGIN')
    },
    run: ({ sql, positionalParams }) =>
      explainErrors(() => {
        const statement = db.prepare<unknown[], Record<string, unknown>>(sql)
        const values = positionalParams.map(toBound)
        if (!statement.reader) return { rows: [], affectedRows: statement.run(...values).changes }
        const rows = statement.safeIntegers().all(...values)
        return { rows, affectedRows: rows.length }
      }),
    commit: () => execute('COMMIT'),
    rollback: () => execute('ROLLBACK'),
  }
}
