import { createRowReader } from '@/providers/common/cellValues'
import { findColumn } from '@/providers/rowEdits/columnValues'
import { describeCatalogTarget } from '@/providers/rowEdits/describeCatalogTarget'
import type { RowEditDriver, RowEditSession, RowEditTarget } from '@/providers/rowEdits/rowEditDriver'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { TableRef } from '@/shared/data/tableRef'
import type { ActiveOracleConnection } from './activeConnection'
import { bindValue } from './client/boundValues'
import type { ServerSession } from './client/serverSession'

export const createOracleRowDriver = (
  getActive: (connectionId: string) => ActiveOracleConnection,
): RowEditDriver => {
  /** The catalog holds a single schema, so the name alone finds the table. */
  const describeTarget = (table: TableRef): RowEditTarget =>
    describeCatalogTarget(getActive(table.connectionId), { ...table, schema: '' })
  return {
    dialect: 'oracle',
    describeTarget,
    getQueries: ({ connectionId }) => getActive(connectionId).queries,
    withSession: (table, use, signal) =>
      getActive(table.connectionId).userSession.lend(
        (session) => use(createEditSession(session, describeTarget(table).columns)),
        { signal },
      ),
  }
}

const LOCK_WAIT_S = 20

/** The server itself would wait for another session's lock without an end. */
const giveUpOnLocks = async <T>(session: ServerSession, edit: Promise<T>): Promise<T> => {
  let isGivenUp = false
  const timer = setTimeout(() => {
    isGivenUp = true
    void session.interrupt()
  }, LOCK_WAIT_S * 1000)
  try {
    return await edit
  } catch (error) {
    if (!isGivenUp || session.isLost) throw error
    throw new Error(`Given up after ${LOCK_WAIT_S} seconds: another session may have locked the row.`, {
      cause: error,
    })
  } finally {
    clearTimeout(timer)
  }
}

const createEditSession = (session: ServerSession, columns: CatalogColumn[] = []): RowEditSession => ({
  // The first statement opens the transaction. The user's own are committed at once, so none can be open.
  begin: () => {},
  run: async ({ sql, namedParams, paramColumns, rowIdParam }) => {
    const binds = Object.entries(namedParams).map(([name, value]) => {
      const column = findColumn(columns, paramColumns[name] ?? '')
      return [name, bindValue(value, column?.dataType)]
    })
    const executed = session.execute(sql, { binds: Object.fromEntries(binds), rowIdBind: rowIdParam })
    // A change of the table itself, such as a new index, may have much to do.
    const waitsForLocks = /^(?:INSERT|UPDATE|DELETE)\b/.test(sql)
    const answer = await (waitsForLocks ? giveUpOnLocks(session, executed) : executed)
    const readRow = createRowReader(answer.columns.map(({ name }) => name))
    return { rows: answer.rows.map(readRow), affectedRows: answer.affectedRows ?? 1, newRowId: answer.rowId }
  },
  commit: () => session.commit(),
  rollback: () => session.rollback(),
  stop: () => session.interrupt(),
  isLost: () => session.isLost,
})
