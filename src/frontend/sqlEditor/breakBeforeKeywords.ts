import type { SqlDialect } from '@/shared/data/sqlDialect'
import { type SqlToken, tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'

const KEYWORDS = /^(select|from|where|having|limit|(inner|left|right) join|(group|order) by)$/i

/** The words that may begin a clause: not those of `extract(year from d)`, `over (order by a)` or `a IS DISTINCT FROM b`. */
const findClauseWords = (tokens: SqlToken[]): Set<SqlToken> => {
  /** For each open parenthesis, whether it holds a query. */
  const groups: boolean[] = []
  return new Set(
    tokens.filter(({ kind, upper }, index) => {
      if (upper === '(') groups.push(false)
      else if (upper === ')') groups.pop()
      else if (upper === 'SELECT' && groups.length > 0) groups[groups.length - 1] = true
      const before = tokens[index - 1]?.upper ?? ''
      // As in `t.limit`, `:from` and `IS DISTINCT FROM`.
      const isOther = ['.', ':', '@'].includes(before) || (upper === 'FROM' && before === 'DISTINCT')
      return kind === 'word' && !isOther && groups.at(-1) !== false
    }),
  )
}

/** Puts each clause on a line of its own, its keyword in capitals. Texts, quoted names and comments stay. */
export const breakBeforeKeywords = (sql: string, dialect: SqlDialect): string => {
  const tokens = tokenizeSql(sql, dialect)
  const clauseWords = findClauseWords(tokens)
  let formatted = ''
  let copied = 0
  tokens.forEach((token, index) => {
    const { start, end } = token
    if (start < copied || !clauseWords.has(token)) return
    const pairEnd = tokens[index + 1]?.end ?? end
    const keywordEnd = [end, pairEnd].find((each) => KEYWORDS.test(sql.slice(start, each)))
    if (!keywordEnd) return
    formatted += sql.slice(copied, start)
    // Where a line begins already, another press of Format changes nothing.
    if (!/(^|\n)[ \t]*$/.test(formatted)) formatted += '\n'
    formatted += sql.slice(start, keywordEnd).toUpperCase()
    copied = keywordEnd
  })
  return (formatted + sql.slice(copied)).replace(/^[\r\n]+/, '')
}
