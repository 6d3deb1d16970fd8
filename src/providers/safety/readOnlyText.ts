import type { ReadOnlyCheck } from '@/shared/data/readOnlyCheck'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { splitStatementsFallback } from '@/shared/sql/safety/splitScript'
import { validatePragmaStatement } from './readOnlyPragma'

const FALLBACK_ALLOWED_LEADER_RE = /^(?:SELECT|WITH|VALUES|SHOW|EXPLAIN)\b/i
const FALLBACK_FORBIDDEN_KEYWORDS_RE =
  /\b(?:INSERT|UPDATE|DELETE|MERGE|DROP|ALTER|CREATE|TRUNCATE|EXEC|EXECUTE|CALL|GRANT|REVOKE|INTO)\b/i

/** With ANALYZE the explained statement runs: what is explained has to be a query itself. */
const EXPLAIN =
  /^EXPLAIN\b(?:\s*\([^()]*\)|\s+(?:ANALYZE|ANALYSE|VERBOSE|QUERY\s+PLAN|PLAN\s+FOR)\b)*\s*(?=\S)/i

/** MySQL's EXPLAIN also takes a table, and with ANALYZE it runs nothing but queries. */
const withoutExplain = (statement: string, dialect: SqlDialect): string =>
  dialect === 'mysql' ? statement : statement.replace(EXPLAIN, '')

export const refuseKeyword = (keyword: string): ReadOnlyCheck => ({
  ok: false,
  reason: `Query contains non-read-only keyword ${keyword.toUpperCase()}, which is not permitted in Vuzuveru.`,
})

/** The stricter judgement on a text that no grammar reads: one statement, and no word that writes. */
export const validateFallback = (strippedSql: string, dialect: SqlDialect): ReadOnlyCheck => {
  const [statement, ...others] = splitStatementsFallback(strippedSql)
  if (!statement) return { ok: false, reason: 'SQL query is empty.' }
  if (others.length > 0) {
    return {
      ok: false,
      reason:
        'Multi-statement SQL could not be verified as read-only; Vuzuveru permits single read-only queries.',
    }
  }
  const keyword = FALLBACK_FORBIDDEN_KEYWORDS_RE.exec(statement)?.[0].toUpperCase()
  if (/^PRAGMA\b/i.test(statement)) {
    return keyword
      ? {
          ok: false,
          reason: `PRAGMA contains forbidden keyword ${keyword} and is not permitted in Vuzuveru.`,
        }
      : validatePragmaStatement(statement)
  }
  const query = withoutExplain(statement, dialect)
  if (!FALLBACK_ALLOWED_LEADER_RE.test(query)) {
    const leader = /^[a-z_]\w*/i.exec(query)?.[0].toUpperCase() ?? 'UNKNOWN'
    return {
      ok: false,
      reason: `${leader} statements are not permitted in Vuzuveru. Only read-only SELECT, WITH, VALUES, SHOW, or EXPLAIN queries are allowed.`,
    }
  }
  return keyword ? refuseKeyword(keyword) : { ok: true }
}
