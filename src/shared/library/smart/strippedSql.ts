import type { SqlDialect } from '@/shared/data/sqlDialect'
import { type SqlPiece, splitSql } from '@/shared/sql/tokenizer/sqlPieces'
import { unquoteSqlIdentifier } from '@/shared/sql/unquoteSqlIdentifier'

/** Short texts that can't be taken for code are kept, so that `'a' = 'a'` is recognised. */
const isHarmless = (text: string): boolean =>
  text.length <= 16 &&
  !/[';()\n]|\b(?:DROP|TRUNCATE|DELETE|UPDATE|ALTER|MERGE|WHERE|FROM|JOIN|INTO|ON)\b/i.test(text)

/** The SQL without its comments, and with its texts emptied unless they are short and harmless. */
export const stripSqlCommentsAndStrings = (
  sql: string,
  dialect: SqlDialect,
  writeName = ({ source }: SqlPiece) => source,
): string =>
  splitSql(sql, dialect)
    .map((piece) => {
      if (piece.kind === 'comment') return ' '
      if (piece.kind === 'text') return isHarmless(piece.content) ? `'${piece.content}'` : "''"
      return piece.kind === 'name' ? writeName(piece) : piece.source
    })
    .join('')

const IDENTIFIER = String.raw`\[[^\]]+\]|"[^"]+"|\x60[^\x60]+\x60|[\p{L}_][\p{L}\p{N}_$#]*`

/** Finds the objects named behind a keyword, each as "schema.name" or "name", in the order of a stripped text. */
export const namesBehind = (keyword: string) => {
  const pattern = new RegExp(
    String.raw`\b(?:${keyword})\s+(${IDENTIFIER})(?:\s*\.\s*(${IDENTIFIER}))?`,
    'giu',
  )
  return (strippedSql: string): string[] =>
    [...strippedSql.matchAll(pattern)].map(([, ...parts]) =>
      parts.filter(Boolean).map(unquoteSqlIdentifier).join('.'),
    )
}
