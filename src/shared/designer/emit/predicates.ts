import { tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'

const OPERATOR = /^(?:[=<>]|!=|IS\b|(?:NOT\s+)?(?:IN|LIKE|ILIKE|BETWEEN)\b)/i

const QUOTED_OR_DAY = /(['"`]).*?\1|\b\d{4}-\d\d-\d\d(?:[ T]\d\d:\d\d(?::\d\d)?)?\b/gs

/** Of a day without quotes, SQL would take away the month and the day, and compare with the number that is left. */
const quoteDays = (criteria: string): string =>
  criteria.replace(QUOTED_OR_DAY, (found, quote?: string) => (quote ? found : `'${found}'`))

/** A criteria without an operator is a value to be equal to. */
export const formatCriteriaPredicate = (target: string, criteria: string): string =>
  `${target} ${OPERATOR.test(criteria) ? '' : '= '}${quoteDays(criteria)}`

const hasOuterBalancedParens = (predicate: string): boolean => {
  const [first, last, ...more] = tokenizeSql(predicate).filter(({ depth }) => depth === 0)
  return first?.text === '(' && last?.text === ')' && more.length === 0
}

/** The texts that aren't blank, trimmed. */
export const filledTexts = (texts: string[] = []): string[] =>
  texts.map((text) => text.trim()).filter(Boolean)

/** AND binds before OR, so a predicate with an OR needs parentheses beside others. */
const wrapClauseIfNeededForAnd = (predicate: string, count: number): string =>
  count > 1 && /\bOR\b/i.test(predicate) && !hasOuterBalancedParens(predicate) ? `(${predicate})` : predicate

export const joinWithAnd = (predicates: string[], indent: string): string =>
  predicates
    .map((predicate) => wrapClauseIfNeededForAnd(predicate, predicates.length))
    .join(`\n${indent}AND `)
