import type { SqlSafetyFinding } from '@/shared/data/sqlSafetyAnalysis'
import { findDrops, findRowChange, findTruncates } from '@/shared/sql/safety/losses'
import { isTempTableTarget } from '@/shared/sql/safety/temporaryTables'
import {
  ALTER_FINDING,
  allRowsFinding,
  dropFinding,
  truncateFinding,
  unverifiedFinding,
} from './safetyFindings'

const ALTER = /(?<![^\s;(])ALTER\s+(?:TABLE|DATABASE|SCHEMA|VIEW|INDEX)\s+([^\s;(,]+)/gi

const KNOWN_SAFE_FALLBACK_LEADERS =
  /^(?:SELECT|WITH|SHOW|DESCRIBE|DESC|EXPLAIN|PRAGMA|USE|SET|DECLARE|PRINT|CREATE|INSERT|BEGIN|END|IF|ELSE|WHILE|RETURN|EXEC|EXECUTE|CALL|COMMIT|ROLLBACK|SAVE|VALUES|TABLE|DO|RAISERROR|THROW|WAITFOR)\b/i
const SAFE_TEMP_LEADER =
  /^(?:DROP\s+TABLE\s+(?:IF\s+EXISTS\s+)?|TRUNCATE\s+TABLE\s+)(?:tempdb\.\.(?:dbo\.)?)?[#@]\w/i

const judgeRowChange = (statement: string, verb: 'DELETE' | 'UPDATE'): SqlSafetyFinding | undefined => {
  const condition = findRowChange(statement, verb)
  return condition && condition !== 'selective'
    ? allRowsFinding(verb, condition, 'lexer_fallback')
    : undefined
}

const judgeUnrecognized = (statement: string): SqlSafetyFinding | undefined => {
  if (/^MERGE\b/i.test(statement)) {
    return unverifiedFinding(
      'MERGE',
      'MERGE statement modifies target table rows and could not be verified via AST; review before executing.',
    )
  }
  if (KNOWN_SAFE_FALLBACK_LEADERS.test(statement) || SAFE_TEMP_LEADER.test(statement)) return undefined
  return unverifiedFinding(
    'UNKNOWN',
    'Statement could not be parsed into an AST and is not a recognized read-only query; review before executing.',
  )
}

/** What a statement would destroy, as far as its text without comments tells. */
export const judgeStatementText = (statement: string): SqlSafetyFinding[] => {
  const isMerge = /^MERGE\b/i.test(statement)
  const altered = [...statement.matchAll(ALTER)].filter(([, target = '']) => !isTempTableTarget(target))
  const findings = [
    ...findDrops(statement).map((object) => dropFinding(object)),
    ...findTruncates(statement).map((table) => truncateFinding(table)),
    isMerge ? undefined : judgeRowChange(statement, 'DELETE'),
    isMerge ? undefined : judgeRowChange(statement, 'UPDATE'),
    altered.length > 0 ? ALTER_FINDING : undefined,
  ].filter((finding) => finding !== undefined)

  const snippet = statement.slice(0, 140)
  const unrecognized = findings.length > 0 ? undefined : judgeUnrecognized(statement)
  return [...findings, ...(unrecognized ? [unrecognized] : [])].map((finding) => ({ ...finding, snippet }))
}
