/*
 * Prepares the SQL dialects that both the editor and the read-only text use, so that the two parse
 * alike. Each starts from a CodeMirror dialect whose keyword list is thinned out. The word test is
 * built from the unthinned lists instead, and so still knows the words removed here.
 */
import { MSSQL, MySQL, PLSQL, PostgreSQL, SQLDialect, SQLite } from '@codemirror/lang-sql'
import type { Extension } from '@codemirror/state'
import type { Parser } from '@lezer/common'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { wordsOf } from '@/shared/wordsOf'

/** Words of the standard that hardly stand for anything but a column. */
const PLAIN_NAMES = new Set(
  wordsOf(`
    action auth bail class count data day depth domain first general hour input language last level lines load
    locator log map message method minute module month name names next object output parameter parameters path
    position print public read ref result role routine second section share shared size source space start
    state statement static status system tables text type types user usage value version width work year zone
  `),
)

/**
 * Removed keywords and the emptied `builtin` list make such words parse as ordinary names: a
 * column called `status` isn't coloured as a keyword.
 */
const withPlainNames = ({ spec }: SQLDialect): SQLDialect =>
  SQLDialect.define({
    ...spec,
    keywords: spec.keywords
      ?.split(' ')
      .filter((word) => !PLAIN_NAMES.has(word))
      .join(' '),
    builtin: '',
  })

/**
 * SQLite is defined anew so that `[name]` counts as a quoted identifier, too. DuckDB borrows the
 * PostgreSQL grammar.
 */
const dialects: Record<SqlDialect, SQLDialect> = {
  tsql: withPlainNames(MSSQL),
  postgres: withPlainNames(PostgreSQL),
  mysql: withPlainNames(MySQL),
  oracle: withPlainNames(PLSQL),
  sqlite: withPlainNames(SQLDialect.define({ ...SQLite.spec, identifierQuotes: '`"[' })),
  duckdb: withPlainNames(PostgreSQL),
}

/** In any dialect, for the text may be meant for another server. */
const sqlWords = new Set(
  [MSSQL, MySQL, PLSQL, PostgreSQL, SQLite].flatMap(({ spec: { keywords, types, builtin } }) =>
    wordsOf(`${keywords} ${types} ${builtin} true false null unknown`),
  ),
)

/**
 * Ignores case, as SQL keywords do.
 */
export const isSqlWord = (word: string): boolean => sqlWords.has(word.toLowerCase())

export const languageOf = (dialect: SqlDialect): Extension => dialects[dialect].extension

export const parserOf = (dialect: SqlDialect): Parser => dialects[dialect].language.parser
