import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { TableSortSpec } from '@/shared/data/tableSort'
import { asSortKey } from '@/shared/sql/comparableColumn'
import { formatQualifiedTable, quoteIdent } from '@/shared/sql/quoting'

interface PageWindow {
  /** Every row when absent or 0. */
  limit?: number
  offset?: number
}

const toWholeNumber = (value = 0): number => (Number.isFinite(value) ? Math.floor(value) : 0)

interface TypedSortKey extends TableSortSpec {
  dataType?: string
}

const formatOrderBy = (sortBy: readonly TypedSortKey[], dialect: SqlDialect): string => {
  const keys = sortBy
    .filter(({ column }) => column.trim())
    .map(({ column, direction, dataType = '' }) => {
      const key = asSortKey(quoteIdent(column, dialect), dataType, dialect)
      return `${key} ${direction === 'DESC' ? 'DESC' : 'ASC'}`
    })
  return keys.length ? ` ORDER BY ${keys.join(', ')}` : ''
}

/** Fetches one row more than the page holds: that row says whether others follow. */
export const buildTablePreviewSql = (
  schema: string,
  tableName: string,
  dialect: SqlDialect,
  sortBy: readonly TypedSortKey[] = [],
  page: PageWindow = {},
): string => {
  const table = formatQualifiedTable(schema, tableName, dialect)
  const orderBy = formatOrderBy(sortBy, dialect)
  const limit = toWholeNumber(page.limit)
  const offset = toWholeNumber(page.offset)
  if (limit <= 0) return `SELECT * FROM ${table}${orderBy}`

  const fetched = limit + 1
  switch (dialect) {
    case 'tsql':
      return offset > 0
        ? `SELECT * FROM ${table}${orderBy || ' ORDER BY (SELECT NULL)'} OFFSET ${offset} ROWS FETCH NEXT ${fetched} ROWS ONLY`
        : `SELECT TOP (${fetched}) * FROM ${table}${orderBy}`
    case 'oracle':
      return `SELECT * FROM ${table}${orderBy}${offset > 0 ? ` OFFSET ${offset} ROWS` : ''} FETCH NEXT ${fetched} ROWS ONLY`
    default:
      return `SELECT * FROM ${table}${orderBy} LIMIT ${fetched}${offset > 0 ? ` OFFSET ${offset}` : ''}`
  }
}
