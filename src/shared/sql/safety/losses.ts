import { isTempTableTarget } from './temporaryTables'

/** A clause, or SQL Server's next statement. */
const BEHIND_CONDITION =
  /\b(?:ORDER BY|GROUP BY|RETURNING|OPTION ?\(|FOR JSON|FOR XML|END|COMMIT|ROLLBACK|IF|WITH|INSERT|CREATE|SET)\b.*$/i

const ALWAYS_TRUE = /^(?:1 ?= ?1|TRUE|1|0 ?= ?0|1 ?<> ?2|1 ?!= ?2|'([^']*)' ?= ?'\1')$/i
const OR_ALWAYS_TRUE = /\bOR \(? ?(?:1 ?= ?1|TRUE|'([^']*)' ?= ?'\1')/i

const withoutParenthesesAround = (condition: string): string => {
  let end = condition.length
  while (condition[end - 1] === ')' || condition[end - 1] === ' ') end--
  return condition.slice(0, end).replace(/^[ (]+/, '')
}

const tidyCondition = (text: string): string =>
  withoutParenthesesAround(text.replace(/\s+/g, ' ').replace(BEHIND_CONDITION, ''))

/** In SQL Server, a line that doesn't continue the condition before it may begin the next statement. */
const NEXT_LINE = /\n[^\S\n]*(?!(?:AND|X?OR|IN|IS|LIKE|BETWEEN)\b)[a-z].*$/is

/** Whether the text behind a WHERE lets every row through, as far as a text tells. */
const isTautologicalWhereText = (text: string): boolean =>
  ALWAYS_TRUE.test(tidyCondition(text.trim().replace(NEXT_LINE, ''))) ||
  OR_ALWAYS_TRUE.test(tidyCondition(text))

const DROP =
  /(?<![^\s;(])DROP\s+(TABLE|DATABASE|SCHEMA|VIEW|INDEX|PROCEDURE|PROC|FUNCTION|TRIGGER|USER|ROLE|SEQUENCE|MATERIALIZED\s+VIEW)\s+(?:IF\s+EXISTS\s+)?([^\s;(,]+)/gi
const TRUNCATE = /(?<![^\s;(])TRUNCATE\s+(?:TABLE\s+)?([^\s;(,]+)/gi

/** SQL Server needs no semicolon between statements: each line may begin another one. */
const STATEMENT_START = String.raw`(?:^[^\S\r\n]*|\b(?:BEGIN|BEGIN\s+TRY|BEGIN\s+CATCH|ELSE|THEN)\s+)`
const TOP = String.raw`\s+(?:TOP\s*(?:\([^)]*\)|\d+)\s+(?:PERCENT\s+)?)?`
const ROW_CHANGES = {
  DELETE: new RegExp(String.raw`${STATEMENT_START}DELETE${TOP}(?:FROM\s+)?(?!WHEN\b)([^\s;(,]+)`, 'gim'),
  // Between the table and SET stand aliases, joins and hints.
  UPDATE: new RegExp(
    String.raw`${STATEMENT_START}UPDATE${TOP}(?!SET\b|STATISTICS\s+(?!SET\b))(\(|[^\s;(,]+)[^;]*?[\s)]SET\b`,
    'gim',
  ),
}
const NEXT_STATEMENT =
  /^[^\S\r\n]*(?:INSERT|MERGE|EXEC|EXECUTE|PRINT|DECLARE|SET|CREATE|WITH\s+\w+)\b|\b(?:SELECT|DELETE|UPDATE)\b/gim

/** What a statement without comments drops, such as "TABLE Orders". This file ignores temporary tables. */
export const findDrops = (statement: string): string[] =>
  [...statement.matchAll(DROP)].flatMap(([, object = '', target = '']) => {
    const kind = object.toUpperCase()
    return kind === 'TABLE' && isTempTableTarget(target) ? [] : `${kind} ${target}`
  })

export const findTruncates = (statement: string): string[] =>
  [...statement.matchAll(TRUNCATE)].flatMap(([, target = '']) => (isTempTableTarget(target) ? [] : target))

/** Hides what stands in quotes, but not the mark of a temporary table. Offsets stay the same. */
const hideQuoted = (text: string): string =>
  text.replace(
    /(["'`[])([#@]?)([^"'`\]]*)(["'`\]])/g,
    (_, open: string, mark: string, content: string, close: string) =>
      open + mark + '_'.repeat(content.length) + close,
  )

/** Blanks out subqueries, whose clauses must not be taken for the statement's own. Offsets stay the same. */
const blankParentheses = (text: string): string => {
  let depth = 0
  return text.replace(/[()]|[^()]+/g, (part) => {
    if (part === '(') depth++
    const isInside = depth > 0
    if (part === ')') depth = Math.max(0, depth - 1)
    return isInside ? ' '.repeat(part.length) : part
  })
}

/** The kind of condition on the statement's most far-reaching DELETE or UPDATE; undefined without any. */
export const findRowChange = (
  statement: string,
  verb: 'DELETE' | 'UPDATE',
): 'missing' | 'tautological' | 'selective' | undefined => {
  const code = hideQuoted(statement)
  const changes = [...code.matchAll(ROW_CHANGES[verb])].filter(
    ([, target = '']) => !isTempTableTarget(target),
  )
  if (changes.length === 0) return undefined
  const outline = blankParentheses(code)
  for (const change of changes) {
    const start = change.index + change[0].length
    NEXT_STATEMENT.lastIndex = start
    const end = NEXT_STATEMENT.exec(outline)?.index ?? outline.length
    const where = /\bWHERE\b/i.exec(outline.slice(start, end))
    if (!where) return 'missing'
    if (isTautologicalWhereText(statement.slice(start + where.index + where[0].length, end)))
      return 'tautological'
  }
  return 'selective'
}
