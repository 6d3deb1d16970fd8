import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isTopLevelWord, type SqlToken } from '@/shared/sql/tokenizer/tokenizeSql'
import { firstPositive } from './firstPositive'

/** Where the clauses of the main SELECT stand among the tokens; -1 for one that it lacks. */
export interface TopLevelClauses {
  outerSelectIdx: number
  fromIdx: number
  whereIdx: number
  groupByIdx: number
  havingIdx: number
  orderByIdx: number
  offsetIdx: number
  limitIdx: number
  fetchIdx: number
  /** Of a FOR at the end, such as FOR UPDATE or FOR XML. */
  forIdx: number
  hasSetOp: boolean
  hasJoin: boolean
  hasTopOrLimit: boolean
  /** Also as in `LIMIT 20, 10`. */
  hasOffset: boolean
  /** The last token before what must stay at the very end: semicolons, and SQL Server's `OPTION (…)`. */
  endIdx: number
}

/** Nothing for a text without a SELECT outside parentheses. */
export const analyzeTopLevelClauses = (
  tokens: SqlToken[],
  dialect: SqlDialect,
): TopLevelClauses | undefined => {
  const outerSelectIdx = tokens.findIndex((token) => isTopLevelWord(token, 'SELECT'))
  if (outerSelectIdx < 0) return undefined

  const isKeywordAt = (index: number, ...words: string[]) =>
    // `t.limit` is a column.
    index > outerSelectIdx && isTopLevelWord(tokens[index], ...words) && tokens[index - 1]?.text !== '.'
  const first = (...words: string[]) => tokens.findIndex((_, index) => isKeywordAt(index, ...words))
  const isOrderBy = (_: SqlToken, index: number) =>
    isKeywordAt(index, 'ORDER') && isTopLevelWord(tokens[index + 1], 'BY')
  const isBefore = (index: number, ...others: number[]) => {
    const limit = firstPositive(...others)
    return index >= 0 && (limit < 0 || index < limit)
  }

  const firstOrderBy = tokens.findIndex(isOrderBy)
  const setOp = first('UNION', 'INTERSECT', 'EXCEPT', ...(dialect === 'oracle' ? ['MINUS'] : []))
  const hasSetOp = isBefore(setOp, firstOrderBy)
  /** The clauses of a further SELECT aren't those of the first. */
  const ofFirstSelect = (index: number) => (hasSetOp && !isBefore(index, setOp) ? -1 : index)

  const fromIdx = first('FROM')
  const whereIdx = ofFirstSelect(first('WHERE'))
  const groupByIdx = ofFirstSelect(
    tokens.findIndex((_, index) => isKeywordAt(index, 'GROUP') && isTopLevelWord(tokens[index + 1], 'BY')),
  )
  const havingIdx = ofFirstSelect(first('HAVING'))
  const offsetIdx = first('OFFSET')
  const limitIdx = first('LIMIT')
  const fetchIdx = first('FETCH')
  const forIdx = tokens.findIndex(
    // A temporal table's `FOR SYSTEM_TIME` belongs to its name.
    (_, index) => isKeywordAt(index, 'FOR') && !isTopLevelWord(tokens[index + 1], 'SYSTEM_TIME'),
  )
  const optionIdx = dialect === 'tsql' ? first('OPTION') : -1
  const limits = [offsetIdx, limitIdx, fetchIdx]
  const comma = tokens.findIndex(
    ({ text, depth }, index) => text === ',' && depth === 0 && fromIdx >= 0 && index > fromIdx,
  )
  return {
    outerSelectIdx,
    fromIdx,
    whereIdx,
    groupByIdx,
    havingIdx,
    orderByIdx: tokens.findLastIndex(isOrderBy),
    offsetIdx,
    limitIdx,
    fetchIdx,
    forIdx,
    hasSetOp,
    hasJoin:
      isBefore(first('JOIN'), whereIdx, groupByIdx, firstOrderBy) ||
      isBefore(
        comma,
        whereIdx,
        groupByIdx,
        havingIdx,
        firstOrderBy,
        ...limits,
        forIdx,
        hasSetOp ? setOp : -1,
      ),
    hasTopOrLimit: isBefore(first('TOP'), fromIdx) || firstPositive(...limits) >= 0,
    hasOffset: offsetIdx >= 0 || (limitIdx >= 0 && tokens[limitIdx + 2]?.text === ','),
    endIdx: optionIdx < 0 ? tokens.findLastIndex(({ text }) => text !== ';') : optionIdx - 1,
  }
}
