import type { SqlDialect } from '@/shared/data/sqlDialect'

/** Types that a server can't compare, and the type to cast them to. */
const COMPARED_AS_TEXT: Partial<Record<SqlDialect, [RegExp, string]>> = {
  postgres: [/^(json|xml|point|line|lseg|box|path|polygon|circle)$/i, 'TEXT'],
  mysql: [/^json$/i, 'CHAR'],
  tsql: [/^(xml|n?text)$/i, 'NVARCHAR(MAX)'],
}

export const isComparedAsText = (dataType: string, dialect: SqlDialect): boolean =>
  COMPARED_AS_TEXT[dialect]?.[0].test(dataType) ?? false

/** The column as it can stand beside an operator. */
export const asComparable = (column: string, dataType: string, dialect: SqlDialect): string =>
  isComparedAsText(dataType, dialect) ? `CAST(${column} AS ${COMPARED_AS_TEXT[dialect]?.[1]})` : column

/** MySQL can't compare documents with a text, but orders them by their values. */
export const isSortedAsText = (dataType: string, dialect: SqlDialect): boolean =>
  dialect !== 'mysql' && isComparedAsText(dataType, dialect)

/** The column as it can stand behind ORDER BY. */
export const asSortKey = (column: string, dataType: string, dialect: SqlDialect): string =>
  isSortedAsText(dataType, dialect) ? asComparable(column, dataType, dialect) : column
