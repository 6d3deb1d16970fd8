import type { QueryGraphIr } from './queryGraphIr'

/** One or more words, alone or after an operator. SQL takes them for names, or for nonsense. */
const BARE_TEXT =
  /^(?:(?:NOT\s+)?I?LIKE\s+|[=<>!]*\s*)((?!(?:IS|IN|NOT|BETWEEN|I?LIKE|NULL|TRUE|FALSE)\b)\p{L}[^()."<>=]*?)(?:\s+OR\s.*)?$/iu

const listWords = (text: string): string[] => text.toLowerCase().match(/[\p{L}\p{M}\p{N}]+/gu) ?? []

/** The text in a row's criteria that a query has failed on, because it stands there without quotes. */
export const findUnquotedText = (
  { columns }: Pick<QueryGraphIr, 'columns'>,
  error: string,
): string | undefined => {
  // Of "New York" a server may name either word; of "Mün%" it names only what follows.
  const named = new Set(listWords(error))
  return columns
    .map(({ criteria = '' }) => BARE_TEXT.exec(criteria.trim())?.[1])
    .find((text) => text?.endsWith('%') || listWords(text ?? '').some((word) => named.has(word)))
}
