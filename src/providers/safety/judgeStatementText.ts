import type { SqlSafetyFinding } from '@/shared/data/sqlSafetyAnalysis'
import {
  ALTER_FINDING,
  allRowsFinding,
  dropFinding,
  truncateFinding,
  unverifiedFinding,
} from './safetyFindings'
import { isTautologicalWhereText } from './tautologicalText'
import { isTempTableTarget } from './temporaryTables'

const DROP =
  /(?<![^\s;(])DROP\s+(TABLE|DATABASE|SCHEMA|VIEW|INDEX|PROCEDURE|PROC|FUNCTION|TRIGGER|USER|ROLE|SEQUENCE|MATERIALIZED\s+VIEW)\s+(?:IF\s+EXISTS\s+)?([^\s;(,]+)/gi
const TRUNCATE = /(?<![^\s;(])TRUNCATE\s+(?:TABLE\s+)?([^\s;(,]+)/gi
const ALTER = /^ALTER\s+(?:TABLE|DATABASE|SCHEMA|VIEW|INDEX)\s+([^\s;(,]+)/i

/** SQL Server needs no semicolon between statements: each line may begin another one. */
const STATEMENT_START = String.raw`(?:^[^\S\r\n]*|\b(?:BEGIN|BEGIN\s+TRY|BEGIN\s+CATCH|ELSE|THEN)\s+)`
const TOP = String.raw`\s+(?:TOP\s*\([^)]*\)\s+)?`
const ROW_CHANGES = {
  DELETE: new RegExp(String.raw`${STATEMENT_START}DELETE${TOP}(?:FROM\s+)?(?!WHEN\b)([^\s;(,]+)`, 'gim'),
  UPDATE: new RegExp(
    String.raw`${STATEMENT_START}UPDATE${TOP}(?:ONLY\s+)?([^\s;(,]+)\s+(?:(?:AS\s+)?\w+\s+)?SET\b`,
    'gim',
  ),
}
const NEXT_STATEMENT =
  /^[^\S\r\n]*(?:SELECT|DELETE|UPDATE|INSERT|MERGE|EXEC|EXECUTE|PRINT|DECLARE|SET|CREATE|WITH\s+\w+)\b/gim

const SAFE_LEADER =
  /^(?:SELECT|WITH|SHOW|DESCRIBE|DESC|EXPLAIN|PRAGMA|USE|SET|DECLARE|PRINT|CREATE|INSERT|BEGIN|END|IF|ELSE|WHILE|RETURN|EXEC|EXECUTE|CALL|COMMIT|ROLLBACK|SAVE|VALUES|TABLE|DO|RAISERROR|THROW|WAITFOR)\b/i
const SAFE_TEMP_LEADER =
  /^(?:DROP\s+TABLE\s+(?:IF\s+EXISTS\s+)?|TRUNCATE\s+TABLE\s+)(?:tempdb\.\.(?:dbo\.)?)?[#@]\w/i

/** Keeps every place, and the parentheses' content from being taken for the statement's own clauses. */
const blankParentheses = (text: string): string => {
  let depth = 0
  return text.replace(/[()]|[^()]+/g, (part) => {
    if (part === '(') depth++
    const isInside = depth > 0
    if (part === ')') depth = Math.max(0, depth - 1)
    return isInside ? ' '.repeat(part.length) : part
  })
}

const judgeRowChange = (statement: string, verb: 'DELETE' | 'UPDATE'): SqlSafetyFinding | undefined => {
  const outline = blankParentheses(statement)
  for (const match of statement.matchAll(ROW_CHANGES[verb])) {
    if (isTempTableTarget(match[1] ?? '')) continue
    const start = match.index + match[0].length
    NEXT_STATEMENT.lastIndex = start
    const end = NEXT_STATEMENT.exec(outline)?.index ?? outline.length
    const where = /\bWHERE\b/i.exec(outline.slice(start, end))
    if (!where) return allRowsFinding(verb, 'missing', 'lexer_fallback')
    const condition = statement.slice(start + where.index + where[0].length, end)
    if (isTautologicalWhereText(condition)) return allRowsFinding(verb, 'tautological', 'lexer_fallback')
  }
  return undefined
}

const judgeUnrecognized = (statement: string): SqlSafetyFinding | undefined => {
  if (/^MERGE\b/i.test(statement)) {
    return unverifiedFinding(
      'MERGE',
      'MERGE statement modifies target table rows and could not be verified via AST; review before executing.',
    )
  }
  if (SAFE_LEADER.test(statement) || SAFE_TEMP_LEADER.test(statement)) return undefined
  return unverifiedFinding(
    'UNKNOWN',
    'Statement could not be parsed into an AST and is not a recognized read-only query; review before executing.',
  )
}

/** What a statement would destroy, as far as its text without comments tells. */
export const judgeStatementText = (statement: string): SqlSafetyFinding[] => {
  const drops = [...statement.matchAll(DROP)].flatMap(([, object = '', target = '']) => {
    const kind = object.toUpperCase()
    return kind === 'TABLE' && isTempTableTarget(target) ? [] : dropFinding(`${kind} ${target}`)
  })
  const truncates = [...statement.matchAll(TRUNCATE)].flatMap(([, target = '']) =>
    isTempTableTarget(target) ? [] : truncateFinding(target),
  )
  const isMerge = /^MERGE\b/i.test(statement)
  const altered = ALTER.exec(statement)?.[1]
  const findings = [
    ...drops,
    ...truncates,
    isMerge ? undefined : judgeRowChange(statement, 'DELETE'),
    isMerge ? undefined : judgeRowChange(statement, 'UPDATE'),
    altered && !isTempTableTarget(altered) ? ALTER_FINDING : undefined,
  ].filter((finding) => finding !== undefined)

  const snippet = statement.slice(0, 140)
  const unrecognized = findings.length > 0 ? undefined : judgeUnrecognized(statement)
  return [...findings, ...(unrecognized ? [unrecognized] : [])].map((finding) => ({ ...finding, snippet }))
}
