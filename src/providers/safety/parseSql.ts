import { createRequire } from 'node:module'
import type { Parser } from 'node-sql-parser'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isRecord } from '@/shared/isRecord'
import { type SqlPiece, splitSql } from '@/shared/sql/tokenizer/sqlPieces'
import { writeForParser } from './plainSql'

/** A statement or a part of one. The grammars differ in what else it holds. */
export type SyntaxNode = Record<string, unknown> & { type: string }

export const isSyntaxNode = (value: unknown): value is SyntaxNode =>
  isRecord(value) && typeof value.type === 'string'

const DIALECT_TO_PARSER_DB = {
  tsql: 'transactsql',
  mysql: 'mysql',
  sqlite: 'sqlite',
  postgres: 'postgresql',
  duckdb: 'postgresql',
  oracle: 'postgresql',
} as const satisfies Record<SqlDialect, string>

const require = createRequire(import.meta.url)
const parsers = new Map<string, Parser>()

/** A grammar takes some 30 ms to load, and all of them much memory. So each is loaded at its first use. */
const parserOf = (dialect: SqlDialect): Parser => {
  const grammar = DIALECT_TO_PARSER_DB[dialect]
  const known = parsers.get(grammar)
  if (known) return known
  const build: { Parser: typeof Parser } = require(`node-sql-parser/build/${grammar}`)
  const parser = new build.Parser()
  parsers.set(grammar, parser)
  return parser
}

/** The grammars take some 10 ms for 1,000 characters, during which no other request is answered. */
const LONGEST_PARSED_TEXT = 50_000

/** The statements of a text; nothing when the grammar can't read it. */
export const parseSql = (pieces: SqlPiece[], dialect: SqlDialect): SyntaxNode[] | undefined => {
  const sql = writeForParser(pieces, dialect)
  if (sql.length > LONGEST_PARSED_TEXT) return undefined
  try {
    const parsed: unknown = parserOf(dialect).astify(sql)
    const statements = Array.isArray(parsed) ? parsed : [parsed]
    return statements.length > 0 && statements.every(isSyntaxNode) ? statements : undefined
  } catch {
    return undefined
  }
}

/** All tables of a query, also those in its subqueries, as "schema.name" or "name"; none when no grammar reads it. */
export const listTables = (sql: string, dialect: SqlDialect): string[] => {
  try {
    const tables = parserOf(dialect).tableList(writeForParser(splitSql(sql, dialect), dialect))
    return tables.map((table) =>
      table
        .split('::')
        .slice(1)
        .join('.')
        .replace(/^null\./, '')
        .toLowerCase(),
    )
  } catch {
    return []
  }
}
