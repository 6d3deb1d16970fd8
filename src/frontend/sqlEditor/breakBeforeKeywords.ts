import type { SqlDialect } from '@/shared/data/sqlDialect'
import { lexSqlOutsideLiterals, type ParameterToken } from '@/shared/sql/parameters/lexSqlOutsideLiterals'

const KEYWORDS = /^(select|from|where|having|limit|(inner|left|right) join|(group|order) by)$/i

/** The places of each FROM that begins no clause: in `extract(year from d)` and `a IS DISTINCT FROM b`. */
const findInnerFroms = (tokens: ParameterToken[]): Set<number> => {
  const places = new Set<number>()
  /** For each open parenthesis, whether it holds a query. */
  const groups: boolean[] = []
  tokens.forEach(({ text, start }, index) => {
    const word = text.toUpperCase()
    if (text === '(') groups.push(false)
    else if (text === ')') groups.pop()
    else if (word === 'SELECT' && groups.length > 0) groups[groups.length - 1] = true
    else if (word === 'FROM') {
      const isCompared = tokens[index - 1]?.text.toUpperCase() === 'DISTINCT'
      if (isCompared || groups.at(-1) === false) places.add(start)
    }
  })
  return places
}

/** Puts each clause on a line of its own, its keyword in capitals. Texts, quoted names and comments stay. */
export const breakBeforeKeywords = (sql: string, dialect: SqlDialect): string => {
  const tokens = lexSqlOutsideLiterals(sql, dialect)
  const innerFroms = findInnerFroms(tokens)
  let formatted = ''
  let copied = 0
  tokens.forEach(({ kind, start, end }, index) => {
    const isMember = tokens[index - 1]?.text === '.'
    if (kind !== 'word' || start < copied || isMember || innerFroms.has(start)) return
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
