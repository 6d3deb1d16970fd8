import { plural } from '@/shared/counts'
import type { SqlSafetyAnalysis, SqlSafetyFinding } from '@/shared/data/sqlSafetyAnalysis'

type ParserUsed = SqlSafetyAnalysis['parserUsed']

const destructive = (
  code: SqlSafetyFinding['code'],
  statementType: SqlSafetyFinding['statementType'],
  message: string,
): SqlSafetyFinding => ({ code, severity: 'destructive', statementType, message })

export const dropFinding = (target: string): SqlSafetyFinding =>
  destructive('DROP_STATEMENT', 'DROP', `Destructive DROP ${target} statement detected.`)

export const truncateFinding = (table?: string): SqlSafetyFinding => {
  const message = table
    ? `Destructive TRUNCATE statement on ${table} will remove all rows.`
    : 'Destructive TRUNCATE statement will remove all rows from the target table.'
  return destructive('TRUNCATE_STATEMENT', 'TRUNCATE', message)
}

const CONSEQUENCES = {
  ast: { DELETE: 'delete all rows', UPDATE: 'modify all rows', tautology: 'always evaluates to true' },
  lexer_fallback: { DELETE: 'remove all rows', UPDATE: 'modify all rows', tautology: 'always true' },
}

export const allRowsFinding = (
  verb: 'DELETE' | 'UPDATE',
  where: 'missing' | 'tautological',
  parserUsed: ParserUsed,
): SqlSafetyFinding => {
  const consequences = CONSEQUENCES[parserUsed]
  return where === 'missing'
    ? destructive(
        `${verb}_WITHOUT_WHERE`,
        verb,
        `${verb} statement has no WHERE clause and will ${consequences[verb]}.`,
      )
    : destructive(
        'TAUTOLOGICAL_WHERE',
        verb,
        `${verb} statement has a tautological WHERE clause (${consequences.tautology}) and will ${consequences[verb]}.`,
      )
}

export const ALTER_FINDING: SqlSafetyFinding = {
  code: 'ALTER_SCHEMA',
  severity: 'caution',
  statementType: 'ALTER',
  message: 'ALTER statement modifies database schema objects.',
}

export const unverifiedFinding = (statementType: 'MERGE' | 'UNKNOWN', message: string): SqlSafetyFinding => ({
  code: 'UNPARSEABLE_FALLBACK',
  severity: 'caution',
  statementType,
  message,
})

const SEVERITIES = ['safe', 'caution', 'destructive', 'blocked'] as const

/** The verdict on a text whose statements had these findings. */
export const finalizeResult = (
  ownFindings: SqlSafetyFinding[],
  statementCount: number,
  parserUsed: ParserUsed,
): SqlSafetyAnalysis => {
  const findings = [...ownFindings]
  if (statementCount > 1 && findings.some((finding) => finding.severity === 'destructive')) {
    const message = `Multi-statement batch (${statementCount} statements) contains destructive operations.`
    findings.push(destructive('MULTI_STATEMENT_DESTRUCTIVE', 'BATCH', message))
  }
  const rank = Math.max(0, ...findings.map((finding) => SEVERITIES.indexOf(finding.severity)))
  const statements = plural(statementCount, 'statement')
  return {
    safe: findings.length === 0,
    requiresConfirmation: findings.length > 0,
    severity: SEVERITIES[rank] ?? 'safe',
    statementCount,
    findings,
    parserUsed,
    summary:
      findings.map((finding) => finding.message).join(' ') ||
      `Safe to execute (${statementCount} ${statements} analyzed).`,
  }
}
