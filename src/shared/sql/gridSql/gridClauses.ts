import type { ResultColumn } from '@/shared/data/queryResult'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { GridQueryTransform } from '@/shared/grid/gridQueryTransform'
import { asSortKey } from '@/shared/sql/comparableColumn'
import { buildColumnFilterPredicate, buildSearchPredicate } from './filterPredicates'

export interface GridSqlOptions extends GridQueryTransform {
  dialect: SqlDialect
  /** Of the result that the grid shows. */
  columns: ResultColumn[]
}

/** How the SQL names a column of the grid. */
type NameOf = (columnName: string) => string

const MAX_SEARCHED_COLUMNS = 20

/** Types that a server refuses to compare with a text. Oracle names those of objects with their schema. */
const TEXTLESS: Partial<Record<SqlDialect, RegExp>> = {
  tsql: /^(image|geography|geometry|hierarchyid|sql_variant)$/i,
  oracle: /^(blob|bfile|long|long raw|.+\..+)$/i,
}

/** The columns that the grid's search looks at: the first of those shown, none without a search. */
const searchedColumns = (options: GridSqlOptions): string[] => {
  const { globalFilter, visibleColumnNames, columns, dialect } = options
  if (globalFilter.trim() === '') return []
  const shown = visibleColumnNames.length > 0 ? visibleColumnNames : columns.map(({ name }) => name)
  return shown
    .filter((name) => !TEXTLESS[dialect]?.test(typeOf(options, name)))
    .slice(0, MAX_SEARCHED_COLUMNS)
}

const activeFilters = ({ columnFilters }: GridSqlOptions) =>
  columnFilters.filter(({ value }) => value.trim() !== '')

/** The columns that the WHERE clause has to name. */
export const filteredColumns = (options: GridSqlOptions): string[] => [
  ...activeFilters(options).map(({ id }) => id),
  ...searchedColumns(options),
]

export const typeOf = ({ columns }: GridSqlOptions, name: string): string =>
  columns.find((column) => column.name === name)?.dataType ?? ''

/** The condition without its WHERE, one filter a line. */
export const writePredicates = (options: GridSqlOptions, nameOf: NameOf): string => {
  const { dialect, globalFilter } = options
  const predicates = activeFilters(options).flatMap(
    ({ id, value }) => buildColumnFilterPredicate(nameOf(id), value, typeOf(options, id), dialect) ?? [],
  )
  const searches = searchedColumns(options).map((name) =>
    buildSearchPredicate(nameOf(name), globalFilter, typeOf(options, name), dialect),
  )
  if (searches.length > 0) predicates.push(`(${searches.join(' OR ')})`)
  return predicates.join('\n  AND ')
}

export const writeOrderBy = (options: GridSqlOptions, nameOf: NameOf): string => {
  const keys = options.sorting.map(
    ({ id, desc }) =>
      `${asSortKey(nameOf(id), typeOf(options, id), options.dialect)} ${desc ? 'DESC' : 'ASC'}`,
  )
  return `ORDER BY ${keys.join(', ')}`
}
