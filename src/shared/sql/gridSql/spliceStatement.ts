import { isTopLevelWord, type SqlToken } from '@/shared/sql/tokenizer/tokenizeSql'
import { firstPositive } from './firstPositive'
import type { TopLevelClauses } from './topLevelClauses'

/** A part of the text and what comes in its place. */
interface Edit {
  start: number
  end: number
  text: string
}

const applyEdit = (sql: string, edit: Edit | undefined): string =>
  edit ? sql.slice(0, edit.start) + edit.text + sql.slice(edit.end) : sql

/** The end of a token, and the gap between it and the next one. */
const endOf = (tokens: SqlToken[], index: number): number => tokens[index]?.end ?? 0
const gapBefore = (tokens: SqlToken[], index: number) => ({
  start: endOf(tokens, index - 1),
  end: tokens[index]?.start ?? 0,
})

/** Where the first clause behind a place begins; -1 without one. */
const clauseBehind = (place: number, clauses: TopLevelClauses): number => {
  const { groupByIdx, havingIdx, orderByIdx, offsetIdx, limitIdx, fetchIdx, forIdx } = clauses
  const starts = [groupByIdx, havingIdx, orderByIdx, offsetIdx, limitIdx, fetchIdx, forIdx]
  return firstPositive(...starts.filter((start) => start > place))
}

const editOrderBy = (tokens: SqlToken[], clauses: TopLevelClauses, orderBy: string): Edit => {
  const { fromIdx, groupByIdx, havingIdx, orderByIdx, endIdx } = clauses
  const next = clauseBehind(Math.max(fromIdx, groupByIdx, havingIdx, orderByIdx), clauses)
  if (orderByIdx >= 0) {
    return {
      start: tokens[orderByIdx]?.start ?? 0,
      end: endOf(tokens, next < 0 ? endIdx : next - 1),
      text: orderBy,
    }
  }
  if (next >= 0) return { ...gapBefore(tokens, next), text: `\n${orderBy}\n` }
  return { start: endOf(tokens, endIdx), end: endOf(tokens, endIdx), text: `\n${orderBy}` }
}

const hasTopLevelOr = (tokens: SqlToken[], startIdx: number, endExclusive: number): boolean =>
  tokens.slice(startIdx, endExclusive).some((token) => isTopLevelWord(token, 'OR'))

const editWhere = (
  sql: string,
  tokens: SqlToken[],
  clauses: TopLevelClauses,
  predicates: string,
  orderByEdit: Edit | undefined,
): Edit => {
  const { whereIdx, orderByIdx, endIdx } = clauses
  const next = clauseBehind(whereIdx, clauses)
  const lastIdx = next < 0 ? endIdx : next - 1
  const end = endOf(tokens, lastIdx)

  if (whereIdx >= 0) {
    const start = tokens[whereIdx + 1]?.start ?? end
    if (lastIdx === whereIdx) return { start: end, end, text: ` ${predicates}` }
    const condition = sql.slice(start, end)
    const isLoose = hasTopLevelOr(tokens, whereIdx + 1, lastIdx + 1)
    return { start, end, text: `${isLoose ? `(${condition})` : condition}\n  AND ${predicates}` }
  }
  const where = `\nWHERE ${predicates}`
  // An ORDER BY that was put into the same gap brings the line breaks.
  if (next < 0 || (orderByIdx < 0 && orderByEdit?.start === end)) return { start: end, end, text: where }
  return { ...gapBefore(tokens, next), text: `${where}\n` }
}

/** The statement with its own ORDER BY replaced and its own WHERE extended. */
export const spliceStatement = (
  sql: string,
  tokens: SqlToken[],
  clauses: TopLevelClauses,
  { orderBy, predicates }: { orderBy: string | undefined; predicates: string | undefined },
): string => {
  const orderByEdit = orderBy === undefined ? undefined : editOrderBy(tokens, clauses, orderBy)
  const whereEdit =
    predicates === undefined ? undefined : editWhere(sql, tokens, clauses, predicates, orderByEdit)
  // WHERE comes before ORDER BY, so its offsets are still right after the first edit.
  return applyEdit(applyEdit(sql, orderByEdit), whereEdit)
}
