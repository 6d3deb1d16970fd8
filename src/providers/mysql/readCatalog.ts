/*
 * Builds the schema catalog of one MySQL connection from six catalog queries, run side by side on
 * its catalogPool. Rows about tables, columns, keys and indexes go to assembleTables, with
 * describeColumn and measure turning raw fields into plain values. Routines and triggers share one
 * row shape and need a second step, since their CREATE statements can be asked for only once the
 * first queries have named them. assembleCatalog then joins both parts.
 */
import type { RowDataPacket } from 'mysql2'
import type { Pool } from 'mysql2/promise'
import { assembleCatalog } from '@/providers/common/assembleCatalog'
import { assembleTables, type ForeignKeyRow, type IndexRow } from '@/providers/common/assembleTables'
import { describeRoutine } from '@/providers/common/describeRoutine'
import type { CatalogRoutine, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { formatQualifiedTable, quoteIdent } from '@/shared/sql/quoting'
import type { ActiveMysqlConnection } from './activeConnection'
import type { ColumnRow, RoutineRow, TableRow } from './catalogRows'
import { buildCatalogStatements } from './catalogSql'
import { describeDefault } from './describeDefault'

/** The client gives large numbers as text. */
const toNumber = (value: number | string | null): number | null => (value === null ? null : Number(value))

/**
 * EXTRA may hold several words. 'STORED GENERATED' marks a computed column, but
 * 'DEFAULT_GENERATED' does not, as neither VIRTUAL nor STORED stands before it.
 */
const describeColumn = (row: ColumnRow) => ({
  name: row.COLUMN_NAME,
  dataType: row.COLUMN_TYPE,
  nullable: row.IS_NULLABLE === 'YES',
  defaultValue: describeDefault(row),
  maxLength: toNumber(row.CHARACTER_MAXIMUM_LENGTH),
  precision: toNumber(row.NUMERIC_PRECISION),
  scale: toNumber(row.NUMERIC_SCALE),
  ordinalPosition: Number(row.ORDINAL_POSITION),
  isIdentity: /\bauto_increment\b/i.test(row.EXTRA),
  isComputed: /\b(VIRTUAL|STORED)\s+GENERATED\b/i.test(row.EXTRA),
})

const KINDS: Record<string, CatalogRoutine['kind']> = { FUNCTION: 'function', TRIGGER: 'trigger' }

/** Reads all in one request, for there may be hundreds. One that can't be read doesn't affect the others. */
const readStatements = async (pool: Pool, rows: RoutineRow[]): Promise<(string | undefined)[]> => {
  // An empty list must not reach the server, which refuses an empty query.
  if (rows.length === 0) return []
  const requests = rows.map(({ ROUTINE_TYPE, ROUTINE_SCHEMA, ROUTINE_NAME }) => {
    return `SHOW CREATE ${ROUTINE_TYPE} ${formatQualifiedTable(ROUTINE_SCHEMA, ROUTINE_NAME, 'mysql')}`
  })
  try {
    const [results] = await pool.query<RowDataPacket[][]>({ sql: requests.join(';'), rowsAsArray: true })
    // For one statement the client gives that result itself, not a list of results, hence the
    // wrapping. Rows come as arrays because the column with the text is named differently for
    // triggers and functions, while its place, the third, is the same.
    return (rows.length === 1 ? [results] : results).map(([answer]) => answer?.[2])
  } catch {
    // Ends the retry below: a statement that fails on its own yields undefined, which becomes a
    // null definition.
    if (rows.length === 1) return []
    return Promise.all(rows.map(async (row) => (await readStatements(pool, [row]))[0]))
  }
}

const readRoutines = async (pool: Pool, rows: RoutineRow[]): Promise<CatalogRoutine[]> => {
  const statements = await readStatements(pool, rows)
  return rows.map(({ ROUTINE_TYPE: type, ROUTINE_SCHEMA: schema, ROUTINE_NAME: name }, index) => {
    // The server leaves out the schema. Without it the routine would land in the user's current schema.
    const statement = statements[index]?.replace(
      `${type} ${quoteIdent(name, 'mysql')}`,
      () => `${type} ${formatQualifiedTable(schema, name, 'mysql')}`,
    )
    // KINDS has no entry for procedures, so they take the fallback.
    return describeRoutine(KINDS[type] ?? 'procedure', schema, name, statement ? `${statement};` : null)
  })
}

export const readCatalog = async ({
  profile,
  catalogPool,
}: ActiveMysqlConnection): Promise<SchemaCatalog> => {
  const { database } = profile
  // This flag and the parameter list in read both depend on database, so they must change
  // together.
  const statements = buildCatalogStatements(Boolean(database))
  const read = async <Row>(sql: string) =>
    (await catalogPool.query<(Row & RowDataPacket)[]>(sql, database ? [database] : []))[0]
  const [tableRows, columnRows, foreignKeyRows, indexRows, routineRows, triggerRows] = await Promise.all([
    read<TableRow>(statements.tables),
    read<ColumnRow>(statements.columns),
    read<ForeignKeyRow>(statements.foreignKeys),
    read<IndexRow>(statements.indexes),
    read<RoutineRow>(statements.routines),
    read<RoutineRow>(statements.triggers),
  ])

  const tables = await assembleTables({
    tableRows,
    columnRows,
    keyColumnRows: columnRows.filter(({ COLUMN_KEY }) => COLUMN_KEY === 'PRI'),
    foreignKeyRows,
    indexRows,
    describeColumn,
    measure: (row) => ({
      rowCountEstimate: toNumber(row.TABLE_ROWS) ?? undefined,
      storageSizeBytes: toNumber(row.TOTAL_BYTES) ?? undefined,
    }),
  })
  const routines = await readRoutines(catalogPool, [...routineRows, ...triggerRows])
  return assembleCatalog(profile, 'mysql', { schemas: tables.map(({ schema }) => schema), tables, routines })
}
