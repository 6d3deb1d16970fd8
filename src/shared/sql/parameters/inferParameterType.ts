/*
 * Guesses a parameter's input type from the tokens around every place it occurs. Signs of text are
 * sought over all occurrences before signs of a number, so one LIKE outweighs a LIMIT elsewhere.
 * The name counts only when neither is found.
 */
import { suggestParameterTypeByName } from '@/shared/sql/editorText/suggestParameterTypeByName'
import type { ParameterToken } from './lexSqlOutsideLiterals'

const wordOf = (token: ParameterToken | undefined): string | undefined =>
  token?.kind === 'word' ? token.text.toUpperCase() : undefined

const isOneOf = (word: string | undefined, ...words: string[]): boolean =>
  word !== undefined && words.includes(word)

const joins = (sign: ParameterToken | undefined, beyond: ParameterToken | undefined): boolean =>
  sign?.text === '||' || (sign?.text === '+' && beyond?.kind === 'string')

/** Reads the two tokens on either side of each occurrence; where they say nothing, the name decides. */
export const inferParameterType = (
  tokens: ParameterToken[],
  tokenIndices: number[],
  name: string,
): 'text' | 'number' => {
  const isText = tokenIndices.some((index) => {
    // Offsets past either end of the tokens give undefined, which matches no check.
    const [second, previous, , next, afterNext] = [-2, -1, 0, 1, 2].map((offset) => tokens[index + offset])
    return (
      isOneOf(wordOf(previous), 'LIKE', 'ILIKE') ||
      joins(previous, second) ||
      joins(next, afterNext) ||
      (previous?.text === '(' && isOneOf(wordOf(second), 'CONCAT', 'CONCAT_WS'))
    )
  })
  if (isText) return 'text'
  const isNumber = tokenIndices.some(
    (index) =>
      isOneOf(wordOf(tokens[index - 1]), 'LIMIT', 'OFFSET', 'TOP') ||
      (tokens[index - 1]?.text === '(' && wordOf(tokens[index - 2]) === 'TOP'),
  )
  return isNumber ? 'number' : suggestParameterTypeByName(name)
}
