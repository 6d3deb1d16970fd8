/*
 * Looks for constructs that the designer can't show, so that they get a precise reason instead of
 * a general syntax error. Patterns are tried on the whole text first, then the tokens are checked
 * by parenthesis depth and outer clause. The first hit decides, so the order of the checks sets
 * the message.
 */
import { wordsOf } from '@/shared/wordsOf'
import type { PauseReason } from './pause'
import type { Token } from './tokens'

const SCRIPTS: [RegExp, PauseReason][] = [
  [/^[ \t]*GO(?:[ \t]+\d+)?[ \t\r]*$/im, 'batches'],
  [/^[ \t]*(?:(?:DECLARE|SET|BEGIN\s+TRY|CREATE\s+TABLE)\b|IF\s)/im, 'procedural'],
  [/\b(?:CROSS|OUTER)\s+APPLY\b/i, 'apply'],
  [/\b(?:UN)?PIVOT\s*\(/i, 'pivot'],
]

const OTHER_STATEMENTS = wordsOf(`
  INSERT UPDATE DELETE MERGE REPLACE CREATE ALTER DROP TRUNCATE GRANT REVOKE EXEC EXECUTE CALL SHOW DESCRIBE
  EXPLAIN USE PRAGMA BEGIN COMMIT ROLLBACK
`)

const CLAUSES = wordsOf('FROM WHERE GROUP HAVING ORDER')

/** Each token's key with its depth in parentheses and the outer clause it stands in. */
const locate = (tokens: Token[]) => {
  let depth = 0
  let clause = 'SELECT'
  return tokens.map((token, index) => {
    const before = tokens[index - 1]?.key
    // `t.window` is a column.
    const key = before === '.' ? '' : token.key
    // An opening parenthesis already counts as inside, a closing one as outside. So `(SELECT a)
    // UNION (SELECT b)` leaves `) UNION )` at depth 0.
    depth += Number(key === '(') - Number(key === ')')
    // The GROUP of `WITHIN GROUP` and the FROM of `IS DISTINCT FROM` start no clause.
    const isPartOfPhrase = before === 'WITHIN' || before === 'DISTINCT'
    if (depth === 0 && CLAUSES.includes(key) && !isPartOfPhrase) clause = key
    return { key, before, depth, clause }
  })
}

/** Finds a reason to pause before the clauses are read. `sql` has no comments and no semicolon at its end. */
export const findPauseReason = (sql: string, tokens: Token[]): PauseReason | undefined => {
  const script = SCRIPTS.find(([pattern]) => pattern.test(sql))
  if (script) return script[1]
  const located = locate(tokens)
  const outer = located.filter(({ depth }) => depth === 0).map(({ key }) => key)
  const [first = ''] = outer
  if (outer.includes(';')) return 'statements'
  if (OTHER_STATEMENTS.includes(first)) return 'notSelect'
  if (first === 'WITH') return 'with'
  const isSetOperation = outer.some(
    (key, index) =>
      ['UNION', 'INTERSECT', 'EXCEPT'].includes(key) || (key === 'MINUS' && outer[index + 1] === 'SELECT'),
  )
  if (isSetOperation) return 'setOperation'
  if (outer.some((key, index) => key === 'WINDOW' && outer[index + 2] === 'AS')) return 'windowClause'

  let hasInnerSelect = false
  for (const { key, before, depth, clause } of located) {
    // Derived tables in FROM may hold window functions and a SELECT of their own.
    if (clause === 'FROM' || clause === 'GROUP') continue
    if (key === 'OVER' && (before === ')' || before === 'NULLS')) return 'windowFunction'
    // Back at depth 0 the flag is cleared. `EXTRACT(YEAR FROM d)` has no SELECT before its FROM,
    // so it isn't a subquery.
    hasInnerSelect = depth > 0 && (hasInnerSelect || key === 'SELECT')
    if (hasInnerSelect && key === 'FROM') return 'subquery'
  }
  return undefined
}
