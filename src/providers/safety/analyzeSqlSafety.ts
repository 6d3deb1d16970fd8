import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { SqlSafetyAnalysis } from '@/shared/data/sqlSafetyAnalysis'
import { splitSql } from '@/shared/sql/tokenizer/sqlPieces'
import { judgeStatementText } from './judgeStatementText'
import { judgeSyntaxTree } from './judgeSyntaxTree'
import { parseSql } from './parseSql'
import { writeName, writePlainSql } from './plainSql'
import { concludeSafety, unverifiedFinding } from './safetyFindings'
import { isBatchScript, splitScript } from './splitScript'

/** Short texts stay, so that a condition such as 'x' = 'x' is seen for what it is. */
const writeShortText = (content: string): string =>
  /^[^';\r\n]{0,16}$/.test(content) && !/\b(?:DROP|TRUNCATE|DELETE|UPDATE|ALTER|MERGE)\b/i.test(content)
    ? `'${content}'`
    : "''"

const nothingToRun = (parserUsed: SqlSafetyAnalysis['parserUsed'], summary: string): SqlSafetyAnalysis => ({
  ...concludeSafety([], 0, parserUsed),
  summary,
})

const analyzeText = (strippedSql: string): SqlSafetyAnalysis => {
  const statements = splitScript(strippedSql)
  return statements.length === 0
    ? nothingToRun('lexer_fallback', 'Empty SQL statement.')
    : concludeSafety(statements.flatMap(judgeStatementText), statements.length, 'lexer_fallback')
}

const analyze = (sql: string, dialect: SqlDialect): SqlSafetyAnalysis => {
  if (sql.trim() === '') return nothingToRun('ast', 'Empty SQL statement.')
  const pieces = splitSql(sql, dialect)
  const strippedSql = writePlainSql(pieces, dialect, writeShortText, writeName).trim()
  if (strippedSql === '') return nothingToRun('ast', 'Comment-only SQL statement.')
  const statements = isBatchScript(strippedSql) ? undefined : parseSql(pieces, dialect)
  if (!statements) return analyzeText(strippedSql)
  const findings = statements.map(judgeSyntaxTree).filter((finding) => finding !== undefined)
  return concludeSafety(findings, statements.length, 'ast')
}

/** How dangerous a text is, and whether the user must confirm it. Refuses nothing and never fails. */
export const analyzeSqlSafety = (sql: string, dialect: SqlDialect = 'postgres'): SqlSafetyAnalysis => {
  try {
    return analyze(sql, dialect)
  } catch {
    const message = 'SQL safety analyzer encountered an unexpected error; review before executing.'
    return concludeSafety([unverifiedFinding('UNKNOWN', message)], 1, 'lexer_fallback')
  }
}
