import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { wordsOf } from '@/shared/wordsOf'
import { hasOneSchema, quoteIdent } from './quoting'
import { RESERVED_WORDS } from './reservedWords'

/** The delimiters that open a quoted name, in any dialect. */
export type QuoteDelimiter = '[' | '"' | '`'

export const CLOSING_QUOTES: Readonly<Record<QuoteDelimiter, string>> = { '[': ']', '"': '"', '`': '`' }

export const isQuoteDelimiter = (char: string): char is QuoteDelimiter => Object.hasOwn(CLOSING_QUOTES, char)

const SIMPLE_IDENT_RE = /^[A-Za-z_][A-Za-z0-9_]*$/

/** Upper-case words that are never read as a name the user chose. */
export const NON_ALIAS_KEYWORDS: ReadonlySet<string> = new Set(
  wordsOf(`
    SELECT FROM WHERE JOIN INNER LEFT RIGHT FULL OUTER CROSS NATURAL ON USING GROUP ORDER BY HAVING LIMIT
    OFFSET FETCH UNION INTERSECT EXCEPT ALL DISTINCT SET VALUES INTO AS AND OR NOT IN IS NULL BETWEEN LIKE
    CASE WHEN THEN ELSE END ASC DESC TOP WITH APPLY FOR OPTION RETURNING QUALIFY WINDOW LATERAL GO UPDATE
    DELETE INSERT CREATE ALTER DROP BEGIN COMMIT
  `),
)

const DIALECT_OF_DELIMITER = { '[': 'tsql', '`': 'mysql', '"': 'postgres' } as const

/** Whether the server changes the case of unquoted names, and tells apart names that differ only in case. */
export const foldsBareNames = (dialect: SqlDialect): boolean => dialect === 'postgres' || dialect === 'oracle'

/** Whether the server would change the name's letter case without quotes, and so not find it. */
const isFolded = (name: string, dialect: SqlDialect): boolean =>
  (dialect === 'postgres' && /[A-Z]/.test(name)) || (dialect === 'oracle' && /[a-z]/.test(name))

/**
 * An alias or the name of a common table expression, as the statement has it: bare where it can be.
 * The server folds its definition and its use alike, so capitals need no quotes.
 */
export const formatTypedIdentifier = (
  ident: string,
  dialect: SqlDialect,
  forceQuoteDelimiter?: QuoteDelimiter,
): string => {
  if (forceQuoteDelimiter) return quoteIdent(ident, DIALECT_OF_DELIMITER[forceQuoteDelimiter])
  const isBare = SIMPLE_IDENT_RE.test(ident) && !NON_ALIAS_KEYWORDS.has(ident.toUpperCase())
  return isBare ? ident : quoteIdent(ident, dialect)
}

/** A name from the catalog: quoted only where the bare form can never reach it. */
export const formatSqlIdentifier = (
  ident: string,
  dialect: SqlDialect,
  forceQuoteDelimiter?: QuoteDelimiter,
): string => {
  const needsQuotes = isFolded(ident, dialect) || RESERVED_WORDS[dialect].has(ident.toUpperCase())
  return needsQuotes && !forceQuoteDelimiter
    ? quoteIdent(ident, dialect)
    : formatTypedIdentifier(ident, dialect, forceQuoteDelimiter)
}

/** How generated SQL names a table or view of the catalog: `dbo.Orders`, `dbo.[Order Details]`. */
export const formatTableReference = (
  table: Pick<CatalogTable, 'schema' | 'name'>,
  dialect: SqlDialect,
): string => {
  const name = formatSqlIdentifier(table.name, dialect)
  if (!table.schema || hasOneSchema(dialect)) return name
  return `${formatSqlIdentifier(table.schema, dialect)}.${name}`
}
