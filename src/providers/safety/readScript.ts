import type { SqlDialect } from '@/shared/data/sqlDialect'
import { splitStatementsFallback } from '@/shared/sql/safety/splitScript'
import { type SqlPiece, splitSql } from '@/shared/sql/tokenizer/sqlPieces'
import { parseSql, type SyntaxNode } from './parseSql'

const TRANSACTION_VERBS = 'BEGIN|START|COMMIT|END|ROLLBACK|SAVE|SAVEPOINT|RELEASE|SET'
const TRANSACTION_WORDS = [
  'TRAN|TRANSACTION|WORK|TO|SAVEPOINT|DEFERRED|IMMEDIATE|EXCLUSIVE|SESSION|ISOLATION|LEVEL',
  'READ|WRITE|ONLY|COMMITTED|UNCOMMITTED|REPEATABLE|SERIALIZABLE|SNAPSHOT',
].join('|')

/** Begins, ends or sets up a transaction, perhaps one with a name, or sets a PRAGMA. */
const SESSION_STATEMENT = new RegExp(
  String.raw`^(?:(?:${TRANSACTION_VERBS})(?:\s+(?:${TRANSACTION_WORDS}))*(?:\s+(?:\w+|"[^"]*"))?|PRAGMA\s.*)$`,
  'is',
)

interface ReadScript {
  statements: SyntaxNode[]
  /** With the statements about the session, which may be missing above. */
  count: number
}

/**
 * The statements of a script, if the grammar reads them all. No grammar knows every statement about the
 * session, so it may do without those.
 */
export const readScript = (
  pieces: SqlPiece[],
  strippedSql: string,
  dialect: SqlDialect,
): ReadScript | undefined => {
  const whole = parseSql(pieces, dialect)
  if (whole) return { statements: whole, count: whole.length }

  const texts = splitStatementsFallback(strippedSql)
  const holdsTrigger = /\bTRIGGER\b/i.test(strippedSql)
  const endsTrigger = (text: string) => holdsTrigger && /^END$/i.test(text)
  const others = texts.filter((text) => !SESSION_STATEMENT.test(text) || endsTrigger(text))
  if (others.length === texts.length) return undefined

  const statements = others.length > 0 ? parseSql(splitSql(others.join(';\n'), dialect), dialect) : []
  return statements && { statements, count: statements.length + texts.length - others.length }
}
