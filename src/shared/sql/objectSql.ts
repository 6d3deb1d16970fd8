/*
 * Builds ready-to-run or ready-to-edit statements for one object of the catalog. Every builder
 * gets the object's name from formatTableReference, so quoting and the schema prefix follow one
 * set of rules, and returns text without running it.
 */
import type { CatalogRoutine, CatalogTable } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { TableSortSpec } from '@/shared/data/tableSort'
import { asSortKey } from './comparableColumn'
import { formatSqlIdentifier, formatTableReference } from './identifiers'
import { sameName } from './sameName'

type ObjectName = Pick<CatalogTable | CatalogRoutine, 'schema' | 'name'>

const TOP_ROWS = 5000

const lines = (...parts: string[]) => parts.join('\n')

export const buildSelectSql = (
  table: ObjectName & Partial<Pick<CatalogTable, 'columns'>>,
  dialect: SqlDialect,
  sortBy: TableSortSpec[] = [],
): string => {
  // An unknown column, or a table passed without columns, gives an empty type instead of an error.
  const typeOf = (column: string) => table.columns?.find(({ name }) => sameName(name, column))?.dataType ?? ''
  // The position in sortBy sets the priority: the second key only orders rows that tie on the
  // first.
  const keys = sortBy.map(
    ({ column, direction }) =>
      `${asSortKey(formatSqlIdentifier(column, dialect), typeOf(column), dialect)} ${direction}`,
  )
  // Spreading an empty list adds no line, so an unsorted SELECT ends right after FROM.
  const order = keys.length > 0 ? [`ORDER BY ${keys.join(', ')}`] : []
  return `${lines('SELECT *', `FROM ${formatTableReference(table, dialect)}`, ...order)};`
}

export const buildSelectTopSql = (table: ObjectName, dialect: SqlDialect, rows = TOP_ROWS): string => {
  const from = `FROM ${formatTableReference(table, dialect)}`
  if (dialect === 'tsql') return lines(`SELECT TOP ${rows} *`, `${from};`)
  // Both forms follow FROM, unlike TOP, which belongs in the select list and is therefore handled
  // earlier.
  const limit = dialect === 'oracle' ? `FETCH FIRST ${rows} ROWS ONLY;` : `LIMIT ${rows};`
  return lines('SELECT *', from, limit)
}

export const buildCountSql = (table: ObjectName, dialect: SqlDialect): string =>
  lines('SELECT COUNT(*) AS row_count', `FROM ${formatTableReference(table, dialect)};`)

/**
 * Only the table's name is real here; the column and its type are placeholders for the user to
 * change.
 */
export const buildAlterTableSql = (table: ObjectName, dialect: SqlDialect): string =>
  lines(
    '-- Edit template before running',
    `ALTER TABLE ${formatTableReference(table, dialect)}`,
    '  ADD new_column VARCHAR(255) NULL;',
  )

export const buildDropTableSql = (table: ObjectName, dialect: SqlDialect): string =>
  lines('-- Protected by Destructive Query Guardrail', `DROP TABLE ${formatTableReference(table, dialect)};`)

export const buildExecRoutineSql = (routine: ObjectName, dialect: SqlDialect): string => {
  const name = formatTableReference(routine, dialect)
  return dialect === 'tsql' ? `EXEC ${name};` : `CALL ${name}();`
}
