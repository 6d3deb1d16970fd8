import type { QueryResultRow } from 'pg'
import { assembleCatalog } from '@/providers/common/assembleCatalog'
import {
  assembleTables,
  type ForeignKeyRow,
  type IndexRow,
  type OfColumn,
} from '@/providers/common/assembleTables'
import { describeRoutine } from '@/providers/common/describeRoutine'
import type { CatalogRoutine, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { groupBy } from '@/shared/groupBy'
import type { ActivePostgresConnection } from './activeConnection'
import type { ColumnRow, RoutineRow, TableRow, TriggerRow } from './catalogRows'
import {
  COLUMNS_SQL,
  FOREIGN_KEYS_SQL,
  INDEXES_SQL,
  PRIMARY_KEYS_SQL,
  ROUTINES_SQL,
  TABLES_SQL,
  TRIGGERS_SQL,
} from './catalogSql'

const describeColumn = (row: ColumnRow) => ({
  name: row.COLUMN_NAME,
  dataType: row.data_type,
  nullable: row.is_nullable,
  defaultValue: row.column_default,
  maxLength: row.character_maximum_length,
  precision: row.numeric_precision,
  // The server tells none for money.
  scale: row.data_type === 'money' ? 2 : row.numeric_scale,
  ordinalPosition: row.ordinal_position,
  isIdentity: row.identity !== '' || /^nextval\(/i.test(row.column_default ?? ''),
  isAlwaysIdentity: row.identity === 'a',
  isComputed: row.is_generated,
})

const toCount = (value: bigint | null): number | undefined => (value === null ? undefined : Number(value))

const toStatement = (definition: string | null): string | null => definition && `${definition.trimEnd()};`

/** Overloads share their name, and so may the triggers of several tables. */
const markOverloads = (routines: CatalogRoutine[]): CatalogRoutine[] => {
  const nameOf = ({ kind, fullName }: CatalogRoutine) => `${kind} ${fullName}`
  const uses = new Map<string, number>()
  for (const name of routines.map(nameOf)) uses.set(name, (uses.get(name) ?? 0) + 1)
  return routines.map((routine) =>
    uses.get(nameOf(routine)) === 1 ? routine : { ...routine, isOverloaded: true },
  )
}

export const readCatalog = async ({
  profile,
  catalogPool,
}: ActivePostgresConnection): Promise<SchemaCatalog> => {
  const read = async <Row extends QueryResultRow>(sql: string) => (await catalogPool.query<Row>(sql)).rows
  const [tableRows, columnRows, keyColumnRows, foreignKeyRows, indexRows, routineRows, triggerRows] =
    await Promise.all([
      read<TableRow>(TABLES_SQL),
      read<ColumnRow>(COLUMNS_SQL),
      read<OfColumn>(PRIMARY_KEYS_SQL),
      read<ForeignKeyRow>(FOREIGN_KEYS_SQL),
      read<IndexRow>(INDEXES_SQL),
      read<RoutineRow>(ROUTINES_SQL),
      read<TriggerRow>(TRIGGERS_SQL),
    ])

  const partsOf = groupBy(tableRows, ({ whole_oid }) => whole_oid)
  /** A partitioned table holds nothing by itself. */
  const addUp = (row: TableRow, measure: 'row_estimate' | 'total_bytes'): number | undefined => {
    const parts = partsOf.get(row.oid)?.map((part) => addUp(part, measure))
    if (!parts) return toCount(row[measure])
    const sum = parts.reduce<number>((known, part) => known + (part ?? 0), 0)
    return sum === 0 && parts.includes(undefined) ? undefined : sum
  }

  const tables = await assembleTables({
    tableRows,
    columnRows,
    keyColumnRows,
    foreignKeyRows,
    indexRows,
    describeColumn,
    measure: (row) => ({
      rowCountEstimate: addUp(row, 'row_estimate'),
      storageSizeBytes: addUp(row, 'total_bytes'),
      ...(row.whole_oid && { isPart: true }),
    }),
  })
  const routines = routineRows.map((row) => ({
    ...describeRoutine(
      row.routine_type === 'PROCEDURE' ? 'procedure' : 'function',
      row.routine_schema,
      row.routine_name,
      toStatement(row.definition),
    ),
    signature: `(${row.argument_types})`,
  }))
  const triggers = triggerRows.map((row) => ({
    ...describeRoutine('trigger', row.trigger_schema, row.trigger_name, toStatement(row.definition)),
    signature: ` on ${row.event_object_table}`,
  }))
  return assembleCatalog(profile, 'postgres', {
    schemas: [...tables, ...routines].map(({ schema }) => schema),
    tables,
    routines: markOverloads([...routines, ...triggers]),
  })
}
