import type { ReadOnlyCheck } from '@/shared/data/readOnlyCheck'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isBatchScript, splitStatementsFallback } from '@/shared/sql/safety/splitScript'
import { type SqlPiece, splitSql } from '@/shared/sql/tokenizer/sqlPieces'
import { isAmbiguousSql } from './ambiguousSql'
import { parseSql } from './parseSql'
import { writeName, writePlainSql } from './plainSql'
import { validatePragmaStatement } from './readOnlyPragma'
import { refuseKeyword, validateFallback } from './readOnlyText'
import { checkSyntaxTree } from './readOnlyTree'
import { findSideEffect } from './sideEffects'

const UNVERIFIABLE: ReadOnlyCheck = {
  ok: false,
  reason: 'Unable to verify SQL query as read-only; execution blocked for safety.',
}

const checkStatements = (pieces: SqlPiece[], strippedSql: string, dialect: SqlDialect): ReadOnlyCheck => {
  const statements = isBatchScript(strippedSql) ? undefined : parseSql(pieces, dialect)
  if (!statements) return validateFallback(strippedSql, dialect)

  const texts = splitStatementsFallback(strippedSql)
  const checks = statements.flatMap((statement, index) => [
    checkSyntaxTree(statement),
    ...(statement.type.toLowerCase() === 'pragma'
      ? [validatePragmaStatement(texts[index] ?? strippedSql)]
      : []),
  ])
  return checks.find((check) => !check.ok) ?? { ok: true }
}

const check = (sql: string, dialect: SqlDialect): ReadOnlyCheck => {
  if (sql.trim() === '') return { ok: false, reason: 'SQL query is empty.' }
  const pieces = splitSql(sql, dialect)
  const strippedSql = writePlainSql(pieces, dialect, () => "''", writeName).trim()
  if (strippedSql === '') return { ok: false, reason: 'SQL query contains only comments.' }
  if (isAmbiguousSql(pieces, dialect)) return UNVERIFIABLE

  const verdict = checkStatements(pieces, strippedSql, dialect)
  const sideEffect = verdict.ok ? findSideEffect(pieces, strippedSql, dialect) : undefined
  return sideEffect ? refuseKeyword(sideEffect) : verdict
}

/** Whether a text only reads. It may come from somebody else's project: in doubt it is refused. */
export const isReadOnlySelectSql = (sql: string, dialect: SqlDialect = 'postgres'): ReadOnlyCheck => {
  try {
    return check(sql, dialect)
  } catch {
    return UNVERIFIABLE
  }
}
