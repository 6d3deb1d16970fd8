import type { SqlToken } from '@/shared/sql/tokenizer/tokenizeSql'

/** One SELECT or WITH statement, which one semicolon may end. */
export const isSingleSelectStatement = (tokens: SqlToken[]): boolean => {
  const first = tokens[0]
  if (first?.kind !== 'word' || (first.upper !== 'SELECT' && first.upper !== 'WITH')) return false
  return !tokens.some(
    ({ depth, upper }, index) =>
      depth === 0 && (upper === 'GO' || (upper === ';' && index < tokens.length - 1)),
  )
}
