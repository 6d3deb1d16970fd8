import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatSqlMoment } from '@/shared/sql/literals'
import { tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import { readTypedMoment } from '@/shared/typedValues'

const OPERATOR = /^(?:[=<>]|!=|IS\b|(?:NOT\s+)?(?:IN|LIKE|ILIKE|BETWEEN)\b)/i

const QUOTED_OR_DAY = /(['"`]).*?\1|\b\d{4}-\d\d?(?:-\d\d?(?:[ T]\d\d:\d\d(?::\d\d)?)?)?\b/gs

/** Of a day without quotes, SQL would take away the month and the day, and compare with the number that is left. */
const quoteDays = (criteria: string, dialect: SqlDialect): string =>
  criteria.replace(QUOTED_OR_DAY, (found, quote?: string) => {
    // A month begins with its first day.
    const day = quote ? undefined : (readTypedMoment(found) ?? readTypedMoment(`${found}-01`))
    return day ? formatSqlMoment(day, dialect) : found
  })

/** What means equality where it stands alone. */
const VALUE = /^(?:N?'(?:[^']|'')*'|"[^"]*"|[-+]?\.?\d[\d.:T\s-]*(?:e[-+]?\d+)?|[@:$]\w+|\?)$/i

/** A criteria without an operator is a value to be equal to, and so is each one behind an OR. */
export const formatCriteriaPredicate = (target: string, criteria: string, dialect: SqlDialect): string => {
  let written = ''
  let from = 0
  let isInBetween = false
  const write = (start: number, end: number) => {
    const part = criteria.slice(from, start).trim()
    const isValue = from === 0 || VALUE.test(part)
    const subject = OPERATOR.test(part) ? `${target} ` : isValue ? `${target} = ` : ''
    written += `${subject}${quoteDays(part, dialect)}${end > start ? ` ${criteria.slice(start, end)} ` : ''}`
    from = end
  }
  for (const { depth, upper, start, end } of tokenizeSql(criteria, dialect)) {
    if (depth > 0) continue
    if (upper === 'OR' || (upper === 'AND' && !isInBetween)) write(start, end)
    isInBetween = upper === 'BETWEEN' || (isInBetween && upper !== 'AND')
  }
  write(criteria.length, criteria.length)
  return written
}

const hasOuterBalancedParens = (predicate: string): boolean => {
  const [first, last, ...more] = tokenizeSql(predicate).filter(({ depth }) => depth === 0)
  return first?.text === '(' && last?.text === ')' && more.length === 0
}

/** The texts that aren't blank, trimmed. */
export const filledTexts = (texts: string[] = []): string[] =>
  texts.map((text) => text.trim()).filter(Boolean)

/** AND binds before OR, so a predicate with an OR needs parentheses beside others. */
const wrapClauseIfNeededForAnd = (predicate: string): string =>
  /\bOR\b/i.test(predicate) && !hasOuterBalancedParens(predicate) ? `(${predicate})` : predicate

export const joinWithAnd = (predicates: string[], indent: string): string =>
  (predicates.length > 1 ? predicates.map(wrapClauseIfNeededForAnd) : predicates).join(`\n${indent}AND `)
