import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { SqlSafetyAnalysis, SqlSafetyFinding } from '@/shared/data/sqlSafetyAnalysis'
import { isBatchScript, splitStatementsFallback } from '@/shared/sql/safety/splitScript'
import { type SqlPiece, splitSql } from '@/shared/sql/tokenizer/sqlPieces'
import { findHeldRowChanges, findHeldScripts, findReplacedObject } from './heldStatements'
import { judgeStatementText } from './judgeStatementText'
import { judgeSyntaxTree } from './judgeSyntaxTree'
import { writeName, writePlainSql } from './plainSql'
import { readScript } from './readScript'
import { dropFinding, finalizeResult, unverifiedFinding } from './safetyFindings'

/** Short texts stay, so that a condition such as 'x' = 'x' is recognised as always true. */
const writeShortText = (content: string): string =>
  /^[^';\r\n]{0,16}$/.test(content) && !/\b(?:DROP|TRUNCATE|DELETE|UPDATE|ALTER|MERGE)\b/i.test(content)
    ? `'${content}'`
    : "''"

const nothingToRun = (parserUsed: SqlSafetyAnalysis['parserUsed'], summary: string): SqlSafetyAnalysis => ({
  ...finalizeResult([], 0, parserUsed),
  summary,
})

/** Judges the statements themselves, not those inside them: by the grammar, or else by their text. */
const judgeOuter = (pieces: SqlPiece[], strippedSql: string, dialect: SqlDialect) => {
  const script = isBatchScript(strippedSql) ? undefined : readScript(pieces, strippedSql, dialect)
  if (script) {
    const findings = script.statements.flatMap(judgeSyntaxTree)
    return { findings, count: script.count, parserUsed: 'ast' } as const
  }
  const texts = splitStatementsFallback(strippedSql)
  return {
    findings: texts.flatMap(judgeStatementText),
    count: texts.length,
    parserUsed: 'lexer_fallback',
  } as const
}

/** The grammars are slow: the statements held in a longer text are judged by their words. */
const LONGEST_TEXT_PARSED_TWICE = 20_000

/** What the statements would destroy through others inside them. Unknown ones among those don't matter. */
const judgeHeld = (pieces: SqlPiece[], strippedSql: string, dialect: SqlDialect): SqlSafetyFinding[] => {
  const judgeRowChange = (sql: string) =>
    strippedSql.length > LONGEST_TEXT_PARSED_TWICE
      ? judgeStatementText(sql)
      : judgeOuter(splitSql(sql, dialect), sql, dialect).findings
  const statements = splitStatementsFallback(strippedSql)
  return [
    ...statements.flatMap((statement) => findReplacedObject(statement) ?? []).map(dropFinding),
    ...statements.flatMap((statement) => findHeldRowChanges(statement, dialect)).flatMap(judgeRowChange),
    ...findHeldScripts(pieces).flatMap((script) => analyze(script, dialect).findings),
  ].filter(({ statementType }) => statementType !== 'UNKNOWN' && statementType !== 'BATCH')
}

const analyze = (sql: string, dialect: SqlDialect): SqlSafetyAnalysis => {
  if (sql.trim() === '') return nothingToRun('ast', 'Empty SQL statement.')
  const pieces = splitSql(sql, dialect)
  const strippedSql = writePlainSql(pieces, dialect, writeShortText, writeName).trim()
  if (strippedSql === '') return nothingToRun('ast', 'Comment-only SQL statement.')
  const { findings, count, parserUsed } = judgeOuter(pieces, strippedSql, dialect)
  if (count === 0) return nothingToRun(parserUsed, 'Empty SQL statement.')

  // An inner statement on a line of its own has been found already.
  const isNew = (held: SqlSafetyFinding) =>
    !findings.some(({ code, statementType, message }) =>
      held.code === 'DROP_STATEMENT'
        ? message === held.message
        : code === held.code && statementType === held.statementType,
    )
  return finalizeResult(
    [...findings, ...judgeHeld(pieces, strippedSql, dialect).filter(isNew)],
    count,
    parserUsed,
  )
}

/** How dangerous a text is, and whether the user must confirm it. Refuses nothing and never fails. */
export const analyzeSqlSafety = (sql: string, dialect: SqlDialect = 'postgres'): SqlSafetyAnalysis => {
  try {
    return analyze(sql, dialect)
  } catch {
    const message = 'SQL safety analyzer encountered an unexpected error; review before executing.'
    return finalizeResult([unverifiedFinding('UNKNOWN', message)], 1, 'lexer_fallback')
  }
}
