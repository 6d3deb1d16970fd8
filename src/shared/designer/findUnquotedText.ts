import type { QueryGraphIr } from './queryGraphIr'

/** One or more words, alone or after an operator. SQL takes the first for the name of a column. */
const BARE_TEXT =
  /^(?:(?:NOT\s+)?I?LIKE\s+|[=<>!]*\s*)((?!(?:IS|IN|NOT|BETWEEN|I?LIKE|NULL|TRUE|FALSE)\b)(\p{L}[\p{L}\p{M}\p{N}]*)[^()."]*)$/iu

/** The text in a row's criteria that a query has failed on, because it stands there without quotes. */
export const findUnquotedText = (
  { columns }: Pick<QueryGraphIr, 'columns'>,
  error: string,
): string | undefined => {
  for (const { criteria = '' } of columns) {
    const [, text, firstWord = ''] = BARE_TEXT.exec(criteria.trim()) ?? []
    if (text && error.toLowerCase().includes(firstWord.toLowerCase())) return text
  }
  return undefined
}
