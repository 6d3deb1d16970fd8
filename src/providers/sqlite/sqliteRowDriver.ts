/*
 * Runs row edits on a SQLite connection through the session that the user's typed statements also
 * use. Each method looks the connection up by its id when called. A whole edit session takes a
 * single turn there, so no other statement gets in between BEGIN and COMMIT.
 */
import { describeCatalogTarget } from '@/providers/rowEdits/describeCatalogTarget'
import type { RowEditDriver } from '@/providers/rowEdits/rowEditDriver'
import { QUERY_CANCELLED } from '@/shared/data/queryResult'
import type { SqliteConnection } from './sqliteConnection'

export const createSqliteRowDriver = (
  getActive: (connectionId: string) => SqliteConnection,
): RowEditDriver => ({
  dialect: 'sqlite',
  describeTarget: (table) => describeCatalogTarget(getActive(table.connectionId), table),
  getQueries: ({ connectionId }) => getActive(connectionId).queries,
  withSession: ({ connectionId }, use, signal) =>
    getActive(connectionId).userSession.use((engine) => {
      const execute = async (sql: string) => {
        await engine.ask('runStatement', [{ sql, positionalParams: [] }])
      }
      return use({
        begin: () => execute('BEGIN'),
        run: ({ sql, positionalParams }) => engine.ask('runStatement', [{ sql, positionalParams }]),
        commit: () => execute('COMMIT'),
        rollback: () => execute('ROLLBACK'),
        // Ends the whole engine, not one statement. The session then opens a new one and adds to
        // the error what was lost.
        stop: () => engine.kill(new Error(QUERY_CANCELLED)),
        isLost: () => false,
      })
    }, signal),
})
