import { isWord, type SqlToken } from '@/shared/sql/tokenizer/tokenizeSql'

/** One SELECT or WITH statement, which one semicolon may end. */
export const isSingleSelectStatement = (tokens: SqlToken[]): boolean =>
  isWord(tokens[0], 'SELECT', 'WITH') &&
  !tokens.some(
    ({ depth, upper }, index) =>
      depth === 0 && (upper === 'GO' || (upper === ';' && index < tokens.length - 1)),
  )
