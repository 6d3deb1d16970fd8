import type { SqlDialect } from '@/shared/data/sqlDialect'
import { lexSqlOutsideLiterals } from '@/shared/sql/parameters/lexSqlOutsideLiterals'

const KEYWORDS = /^(select|from|where|having|limit|(inner|left|right) join|(group|order) by)$/i

/** Puts each clause on a line of its own, its keyword in capitals. Texts, quoted names and comments stay. */
export const breakBeforeKeywords = (sql: string, dialect: SqlDialect): string => {
  const tokens = lexSqlOutsideLiterals(sql, dialect)
  let formatted = ''
  let copied = 0
  tokens.forEach(({ kind, start, end }, index) => {
    const isMember = tokens[index - 1]?.text === '.'
    if (kind !== 'word' || start < copied || isMember) return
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
