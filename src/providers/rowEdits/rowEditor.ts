/*
 * Builds the row editor of a writable source on top of its driver. Cell edits, inserts and
 * deletions first ask the driver for the table's columns and read-only setting, then check the
 * request and write the SQL, and only then borrow a session, so a refused request never occupies
 * one. In the session, generators yield their statements to a transaction. A failure there is
 * returned as a value with its text, which for an insert is also searched for the column at fault.
 * Schema changes take a path of their own, on which the user can stop them.
 */
import { randomUUID } from 'node:crypto'
import { normalizeRow } from '@/providers/common/cellValues'
import { MAY_HAVE_RUN } from '@/providers/common/explainLostRun'
import { explainStop } from '@/providers/common/explainStop'
import { extractRichSqlError } from '@/providers/common/richSqlError'
import type { Run } from '@/providers/common/runningQueries'
import type { RowEditor } from '@/providers/dataSourceProvider'
import type { RowValues } from '@/shared/data/cellValue'
import type { TableRef } from '@/shared/data/tableRef'
import { extractErrorMessage } from '@/shared/errorMessage'
import { isRecord } from '@/shared/isRecord'
import type { Failure, Outcome } from '@/shared/outcome'
import { resolveDeleteRowRequest } from './deleteEntries'
import { buildParameterizedDeleteSql, buildPreviewDeleteStatement } from './deleteStatement'
import { extractFailedColumnFromError } from './failedColumn'
import { resolveInsertRowRequest } from './insertEntries'
import { buildPreviewInsertStatement } from './insertStatement'
import { insertAndReadBack, insertThenReadByKey } from './insertSteps'
import { bindParameters, type ParameterizedStatement } from './parameterizedStatement'
import type { RowEditDriver, RowEditSession } from './rowEditDriver'
import { runTransaction, type TransactionSteps } from './transaction'
import {
  buildParameterizedUpdateSql,
  buildPreviewUpdateStatements,
  buildStoredRowSql,
} from './updateStatement'

const hasNumber = (error: unknown, number: number): boolean => isRecord(error) && error.number === number

/** SQL Server returns no new row from a table with triggers. */
const refusesOutput = (error: unknown): boolean => hasNumber(error, 334)

/** SQL Server changes its memory-optimized tables only outside of transactions. */
const refusesTransaction = (error: unknown): boolean => hasNumber(error, 12_331)

function* updateRows(
  statements: ParameterizedStatement[],
  reads: ParameterizedStatement[],
): TransactionSteps<{ rowsAffected: number; storedRows: RowValues[] }> {
  let rowsAffected = 0
  // The count is checked after each statement, so an update that hits several rows ends the steps
  // before the next is sent.
  for (const statement of statements) {
    const { affectedRows } = yield statement
    // SQLite lets several rows have NULL for their key.
    if (affectedRows > 1) {
      throw new Error(
        `Update aborted and rolled back: matched ${affectedRows} rows instead of a single primary-key row.`,
      )
    }
    // An update that matches no row is no error: counts of 1, 0 and 1 give 2 for three statements,
    // and the caller can see the difference.
    rowsAffected += affectedRows
  }
  const storedRows: RowValues[] = []
  // Reading starts after the last update, so a row that was changed twice is read in its final
  // state. A read that finds nothing adds nothing, and the list can be shorter than the reads.
  for (const read of reads) {
    const { rows } = yield read
    storedRows.push(...rows.map(normalizeRow))
  }
  return { rowsAffected, storedRows }
}

/**
 * A count of 0 passes and reaches the caller, who learns from it that the row was already gone.
 */
function* deleteOneRow(statement: ParameterizedStatement): TransactionSteps<number> {
  const { affectedRows } = yield statement
  if (affectedRows > 1) {
    throw new Error(
      `Delete aborted and rolled back: matched ${affectedRows} rows instead of a single primary-key row.`,
    )
  }
  return affectedRows
}

function* runOnce(statement: ParameterizedStatement): TransactionSteps<void> {
  yield statement
}

/** A stop that comes after the statement's end is too late: some servers have committed by then. */
const letStop = (session: RowEditSession, run: Run): RowEditSession => ({
  ...session,
  // Only the statement is tied to the stop; begin and commit stay as they were. The spread copies
  // own properties only, so a session must carry its functions itself and not inherit them from a
  // class. The async wrapper turns a session's plain answer, or its throw, into a promise.
  run: (statement) => run.send(session.stop, async () => session.run(statement)),
})

/** The one procedure for cell edits, new rows and deleted rows of every writable source. */
export const createRowEditor = (driver: RowEditDriver): RowEditor => {
  const { dialect } = driver
  // This text is more than a message: the search for the failed column depends on the error
  // numbers and names in it.
  const formatError = dialect === 'sqlite' ? extractErrorMessage : extractRichSqlError

  /** Rejects if no session can be had. A failure in the session is returned as a value. */
  const attempt = <T>(
    table: TableRef,
    work: (session: RowEditSession) => Promise<T>,
    signal?: AbortSignal,
  ): Promise<{ ok: true; value: T } | Failure> => {
    const tryWork = async (session: RowEditSession): Promise<{ ok: true; value: T } | Failure> => {
      try {
        // The await has to be inside the try, or a rejected promise would slip past the catch.
        return { ok: true, value: await work(session) }
      } catch (error) {
        const text = formatError(error)
        // The session is asked while it is still on loan. If it is lost, the text adds that the
        // statement may have run all the same.
        return { ok: false, error: (await session.isLost()) ? `${text}\n${MAY_HAVE_RUN}` : text }
      }
    }
    return driver.withSession(table, tryWork, signal)
  }

  return {
    previewTableEdits: async (request) => {
      const { readOnly, columns } = driver.describeTarget(request)
      return buildPreviewUpdateStatements(request, dialect, readOnly, columns)
    },

    applyTableEdits: async (request) => {
      const nothingDone = { rowsAffected: 0, statementsExecuted: 0 }
      const { readOnly, columns } = driver.describeTarget(request)
      // The preview doubles as the check of the request, so its error ends the edit before any
      // session is borrowed.
      const preview = buildPreviewUpdateStatements(request, dialect, readOnly, columns)
      if (!preview.ok) return { ok: false, error: preview.error, ...nothingDone, sqlPreview: '' }
      const { sqlPreview } = preview
      const statements = buildParameterizedUpdateSql(request, dialect, columns)
      // The reads run in the same transaction as the updates, but statementsExecuted doesn't count
      // them.
      const reads = request.readBack ? buildStoredRowSql(request, dialect, columns) : []
      const applied = await attempt(request, (session) =>
        runTransaction(session, updateRows(statements, reads)),
      )
      return applied.ok
        ? { ok: true, ...applied.value, statementsExecuted: statements.length, sqlPreview }
        : { ...applied, ...nothingDone, sqlPreview }
    },

    previewInsertRow: async (request) => {
      const { readOnly, columns } = driver.describeTarget(request)
      return buildPreviewInsertStatement(request, dialect, readOnly, columns)
    },

    insertTableRow: async (request) => {
      const { schema, tableName } = request
      // The default matters because the insert steps search this list; empty, it still counts as
      // unknown columns when names are resolved.
      const { readOnly, columns = [] } = driver.describeTarget(request)
      const resolved = resolveInsertRowRequest(request, readOnly, columns)
      if (!resolved.ok) return { ...resolved, rowsAffected: 0, sqlPreview: '' }
      // Resolves the same request with the same columns once more, so after the check above it
      // can't fail.
      const { sqlPreview } = buildPreviewInsertStatement(request, dialect, readOnly, columns)
      const row = { schema, tableName, dialect, entries: resolved.entries, tableColumns: columns }
      const inserted = await attempt(request, async (session) => {
        try {
          return await runTransaction(session, insertAndReadBack(row))
        } catch (error) {
          // SQL Server refuses such a statement before it stores anything, so a second insert
          // can't double the row. It runs in a new transaction, without OUTPUT, and reads the row
          // by its key. Other errors go on to the caller.
          if (!refusesOutput(error)) throw error
          return runTransaction(session, insertThenReadByKey(row))
        }
      })
      if (inserted.ok) return { ok: true, ...inserted.value, sqlPreview }
      // With known columns only a name from this table is reported; if none is found, the property
      // is left out of the result.
      const failedColumn = extractFailedColumnFromError(inserted.error, columns)
      return {
        ...inserted,
        rowsAffected: 0,
        sqlPreview,
        ...(failedColumn === undefined ? {} : { failedColumn }),
      }
    },

    previewDeleteRow: async (request) => {
      const { readOnly, columns } = driver.describeTarget(request)
      return buildPreviewDeleteStatement(request, dialect, readOnly, columns)
    },

    deleteTableRow: async (request) => {
      const { schema, tableName } = request
      const { readOnly, columns } = driver.describeTarget(request)
      const resolved = resolveDeleteRowRequest(request, readOnly, columns)
      if (!resolved.ok) return { ...resolved, rowsAffected: 0, sqlPreview: '' }
      const { sqlPreview } = buildPreviewDeleteStatement(request, dialect, readOnly, columns)
      // Takes the entries resolved above and not the raw request, so names have the catalog's
      // spelling where it is known.
      const statement = buildParameterizedDeleteSql(schema, tableName, resolved.entries, dialect, columns)
      const deleted = await attempt(request, (session) => runTransaction(session, deleteOneRow(statement)))
      return deleted.ok
        ? { ok: true, rowsAffected: deleted.value, sqlPreview }
        : { ...deleted, rowsAffected: 0, sqlPreview }
    },

    alterTable: async (table, sql, queryId = randomUUID()) => {
      // The writer ignores its argument, so the SQL goes out as given and without parameters. One
      // semicolon at the very end is cut off, as Oracle doesn't accept it in a single statement.
      const statement = bindParameters(dialect, () => sql.replace(/;$/, ''))
      const alter = async (run: Run): Promise<Outcome> => {
        const alterIn = async (session: RowEditSession): Promise<void> => {
          const stoppable = letStop(session, run)
          // Runs the statement with no begin or commit around it.
          const alterAtOnce = async () => {
            try {
              await stoppable.run(statement)
            } catch (error) {
              // A lost session keeps its raw error, to which the note that the statement may have
              // run is added later. Otherwise the text is explained with the SQL and a possible
              // stop in mind, and the original stays as the cause.
              if (await session.isLost()) throw error
              throw new Error(explainStop(formatError(error), error, sql, dialect), { cause: error })
            }
          }
          // Here the server commits by itself, and a stop that comes late would make the program's commit fail.
          if (dialect === 'oracle') return alterAtOnce()
          try {
            await runTransaction(stoppable, runOnce(statement))
          } catch (error) {
            // The refusal means that nothing was changed, so the same statement is run again
            // outside of a transaction. Any other failure is final.
            if (!refusesTransaction(error)) throw error
            await alterAtOnce()
          }
        }
        // The signal goes along so that a stop can also reach the wait for a session, before any
        // statement runs.
        const altered = await attempt(table, alterIn, run.signal)
        return altered.ok ? { ok: true } : altered
      }
      // Tracking under queryId is what lets the change be found and stopped. Unlike in the other
      // methods, a session that can't be had ends up here as a returned error and not as a
      // rejection.
      return driver
        .getQueries(table)
        .track(queryId, alter)
        .catch((error) => ({ ok: false, error: formatError(error) }))
    },
  }
}
