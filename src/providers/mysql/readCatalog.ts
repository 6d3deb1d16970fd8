import type { QueryOptions, RowDataPacket } from 'mysql2'
import { assembleCatalog } from '@/providers/common/assembleCatalog'
import { assembleTables, type ForeignKeyRow, type IndexRow } from '@/providers/common/assembleTables'
import { describeRoutine } from '@/providers/common/describeRoutine'
import type { CatalogRoutine, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { formatQualifiedTable, quoteIdent } from '@/shared/sql/quoting'
import type { ActiveMysqlConnection } from './activeConnection'
import type { ColumnRow, RoutineRow, TableRow } from './catalogRows'
import { buildCatalogStatements } from './catalogSql'
import { describeDefault } from './describeDefault'
import { getClient } from './liveClients'
import { watchLine } from './openPool'

type Pools = Pick<ActiveMysqlConnection, 'catalogPool' | 'cancelPool'>

export const askCatalog = async <Rows extends RowDataPacket[] | RowDataPacket[][]>(
  { catalogPool, cancelPool }: Pools,
  question: QueryOptions,
): Promise<Rows> => {
  const client = await getClient(catalogPool)
  try {
    const [rows] = await watchLine(cancelPool, client, client.promise().query<Rows>(question))
    return rows
  } finally {
    client.release()
  }
}

/** The client gives large numbers as text. */
const toNumber = (value: number | string | null): number | null => (value === null ? null : Number(value))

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
const readStatements = async (pools: Pools, rows: RoutineRow[]): Promise<(string | undefined)[]> => {
  if (rows.length === 0) return []
  const requests = rows.map(({ ROUTINE_TYPE, ROUTINE_SCHEMA, ROUTINE_NAME }) => {
    return `SHOW CREATE ${ROUTINE_TYPE} ${formatQualifiedTable(ROUTINE_SCHEMA, ROUTINE_NAME, 'mysql')}`
  })
  try {
    const question = { sql: requests.join(';'), rowsAsArray: true }
    const results = await askCatalog<RowDataPacket[][]>(pools, question)
    return (rows.length === 1 ? [results] : results).map(([answer]) => answer?.[2])
  } catch {
    if (rows.length === 1) return []
    return Promise.all(rows.map(async (row) => (await readStatements(pools, [row]))[0]))
  }
}

const readRoutines = async (pools: Pools, rows: RoutineRow[]): Promise<CatalogRoutine[]> => {
  const statements = await readStatements(pools, rows)
  return rows.map(({ ROUTINE_TYPE: type, ROUTINE_SCHEMA: schema, ROUTINE_NAME: name }, index) => {
    // The server leaves out the schema. Without it the routine would land in the user's current schema.
    const statement = statements[index]?.replace(
      `${type} ${quoteIdent(name, 'mysql')}`,
      () => `${type} ${formatQualifiedTable(schema, name, 'mysql')}`,
    )
    return describeRoutine(KINDS[type] ?? 'procedure', schema, name, statement ? `${statement};` : null)
  })
}

export const readCatalog = async (connection: ActiveMysqlConnection): Promise<SchemaCatalog> => {
  const { profile } = connection
  const { database } = profile
  const statements = buildCatalogStatements(Boolean(database))
  const read = <Row>(sql: string) =>
    askCatalog<(Row & RowDataPacket)[]>(connection, { sql, values: database ? [database] : [] })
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
  const routines = await readRoutines(connection, [...routineRows, ...triggerRows])
  return assembleCatalog(profile, 'mysql', { schemas: tables.map(({ schema }) => schema), tables, routines })
}
