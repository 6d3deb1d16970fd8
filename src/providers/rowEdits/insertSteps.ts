/*
 * Inserts a row and finds out what the database stored. Each procedure is a generator that yields
 * a statement and resumes with its outcome, so it needs no session of its own. The dialect decides
 * whether the row comes back with the insert or is read by a second statement, by its address or
 * by its key. Where no stored row can be had, the sent values take its place.
 */
import { normalizeCellValue, normalizeRow } from '@/providers/common/cellValues'
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatQualifiedTable } from '@/shared/sql/quoting'
import type { ColumnValueEntry } from './columnValues'
import { buildParameterizedInsertSql } from './insertStatement'
import { bindParameters, type WriteValue } from './parameterizedStatement'
import type { TransactionSteps } from './transaction'
import { writeConditions } from './writeConditions'

/**
 * The entries must be resolved already, with names in the catalog's spelling where it is known. An
 * empty tableColumns means that the columns are unknown.
 */
interface NewRow {
  schema: string
  tableName: string
  dialect: SqlDialect
  entries: ColumnValueEntry[]
  tableColumns: readonly CatalogColumn[]
}

/**
 * The row may lack defaults and generated values when it had to be made from what was sent.
 */
interface StoredRow {
  rowsAffected: number
  insertedRow: RowValues
}

type InsertSteps = TransactionSteps<StoredRow>

/** The new row as the database returned it, or else as it was sent. */
const toInsertedRow = (row: Record<string, unknown> | undefined, entries: ColumnValueEntry[]): RowValues =>
  row ? normalizeRow(row) : Object.fromEntries(entries.map(({ column, value }) => [column, value]))

/** SQL Server, PostgreSQL and SQLite return the stored row with the insert. */
function* insertReturningRow({ schema, tableName, dialect, entries, tableColumns }: NewRow): InsertSteps {
  const sqlServer = dialect === 'tsql'
  const { rows, affectedRows } = yield buildParameterizedInsertSql(schema, tableName, entries, dialect, {
    outputInserted: sqlServer,
    returning: !sqlServer,
    tableColumns,
  })
  // SQL Server counts nothing where the session has its counts switched off.
  const rowsAffected = sqlServer ? affectedRows || 1 : affectedRows
  return { rowsAffected, insertedRow: toInsertedRow(rows[0], entries) }
}

/** Oracle tells the new row's address. */
function* insertThenReadByAddress(row: NewRow): InsertSteps {
  const { schema, tableName, dialect, entries, tableColumns } = row
  const { affectedRows, newRowId } = yield buildParameterizedInsertSql(schema, tableName, entries, dialect, {
    oracleReturnRowId: true,
    tableColumns,
  })
  // Without an address there is nothing to look up, so the sent values are the answer.
  if (!newRowId) return { rowsAffected: affectedRows, insertedRow: toInsertedRow(undefined, entries) }
  const table = formatQualifiedTable(schema, tableName, dialect)
  const { rows } = yield bindParameters(
    dialect,
    (bind) => `SELECT * FROM ${table} WHERE ROWID = ${bind(newRowId, 'rid')}`,
  )
  return { rowsAffected: affectedRows, insertedRow: toInsertedRow(rows[0], entries) }
}

/** The columns that find the new row again: the generated number, or else a key that was sent whole. */
const findKey = ({ entries, tableColumns }: NewRow, generated: CellValue): ColumnValueEntry[] => {
  const keyColumns = tableColumns.filter((column) => column.isPrimaryKey)
  // An identity column comes first even if it isn't the key. Without one, only a key of a single
  // column can hold the generated number.
  const numbered =
    tableColumns.find((column) => column.isIdentity) ?? (keyColumns.length === 1 ? keyColumns[0] : undefined)
  if (numbered && generated !== null) return [{ column: numbered.name, value: generated }]
  const sent = entries.filter((entry) => keyColumns.some((column) => column.name === entry.column))
  // A key (a, b) of which only a was sent gives 1 of 2 and so an empty list: part of a key could
  // match other rows. A table without known key columns also ends up with an empty list.
  return sent.length === keyColumns.length ? sent : []
}

/** MySQL tells only the number it generated, and so does SQL Server for a table with triggers. */
export function* insertThenReadByKey(row: NewRow): InsertSteps {
  const { schema, tableName, dialect, entries, tableColumns } = row
  const sqlServer = dialect === 'tsql'
  const insert = buildParameterizedInsertSql(schema, tableName, entries, dialect, { tableColumns })
  // The number must be asked for in the same batch, because SCOPE_IDENTITY sees only its own
  // scope. For the same reason it ignores numbers that triggers generate in other tables.
  const inserted = yield sqlServer
    ? { ...insert, sql: `${insert.sql}; SELECT SCOPE_IDENTITY() AS __inserted_id;` }
    : insert
  // For MySQL an insert id of 0 means that nothing was generated; it becomes null, and the key is
  // then looked for among the sent values.
  const generated = sqlServer
    ? normalizeCellValue(inserted.rows[0]?.__inserted_id)
    : inserted.newRowId || null
  const rowsAffected = sqlServer ? inserted.affectedRows || 1 : inserted.affectedRows

  const key = findKey(row, generated)
  if (!key.length) return { rowsAffected, insertedRow: toInsertedRow(undefined, entries) }
  const table = formatQualifiedTable(schema, tableName, dialect)
  const writeSelect = (bind: WriteValue) => {
    const conditions = writeConditions(key, dialect, bind)
    return sqlServer
      ? `SELECT TOP (1) * FROM ${table} WHERE ${conditions}`
      : `SELECT * FROM ${table} WHERE ${conditions} LIMIT 1`
  }
  // The columns are passed on so that a key value is converted for its column's type, as it was
  // for the insert.
  const { rows } = yield bindParameters(dialect, writeSelect, tableColumns)
  return { rowsAffected, insertedRow: toInsertedRow(rows[0], entries) }
}

/**
 * Calling a generator runs none of its code yet: the SQL is built and yielded only once the steps
 * are driven.
 */
export const insertAndReadBack = (row: NewRow): InsertSteps => {
  switch (row.dialect) {
    case 'mysql':
      return insertThenReadByKey(row)
    case 'oracle':
      return insertThenReadByAddress(row)
    default:
      return insertReturningRow(row)
  }
}
