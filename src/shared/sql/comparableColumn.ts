import type { SqlDialect } from '@/shared/data/sqlDialect'
import { once } from '@/shared/once'

const castTo = (type: string) => (column: string) => `CAST(${column} AS ${type})`

/** Types that a server can't compare, and how their text is written. */
const COMPARED_AS_TEXT: Partial<Record<SqlDialect, [RegExp, (column: string) => string]>> = {
  postgres: [/^(json|xml|point|line|lseg|box|path|polygon|circle)$/i, castTo('TEXT')],
  mysql: [/^json$/i, castTo('CHAR')],
  tsql: [/^(xml|n?text)$/i, castTo('NVARCHAR(MAX)')],
  // A cast fails where the text is too long. Each letter may take four of 4,000 bytes.
  oracle: [/^n?clob$/i, (column) => `DBMS_LOB.SUBSTR(${column}, 1000, 1)`],
}

export const isComparedAsText = (dataType: string, dialect: SqlDialect): boolean =>
  COMPARED_AS_TEXT[dialect]?.[0].test(dataType) ?? false

/** The column as it can stand beside an operator. */
export const asComparable = (column: string, dataType: string, dialect: SqlDialect): string =>
  (isComparedAsText(dataType, dialect) && COMPARED_AS_TEXT[dialect]?.[1](column)) || column

/** The user's, if the engine of files can sort it: it knows the same languages as the platform. */
const findLanguage = once(() => {
  const [locale = 'en'] = Intl.Collator.supportedLocalesOf(new Intl.Collator().resolvedOptions().locale)
  return new Intl.Locale(locale).language
})

/** The column as it can stand behind ORDER BY. A file has no language of its own to sort its texts by. */
export const asSortKey = (column: string, dataType: string, dialect: SqlDialect): string => {
  // In quotes, since "is" and "or" are languages, too.
  if (dialect === 'duckdb' && dataType === 'VARCHAR') return `${column} COLLATE "${findLanguage()}"`
  // MySQL can't compare documents with a text, but orders them by their values.
  return dialect === 'mysql' ? column : asComparable(column, dataType, dialect)
}
