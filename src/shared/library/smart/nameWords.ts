import { wordsOf } from '@/shared/wordsOf'

/** Between separators, where the case rises, behind an acronym, and around digits. */
const WORD_BREAK =
  /[\s_.-]+|(?<=[a-z])(?=[A-Z])|(?<=[A-Z])(?=[A-Z][a-z])|(?<=[A-Za-z])(?=\d)|(?<=\d)(?=[A-Za-z])/g

/** "XMLOrder_item2" has the words xml, order, item and 2. */
export const tokenizeIdentifier = (name: string): string[] =>
  name.replace(WORD_BREAK, ' ').toLowerCase().split(' ').filter(Boolean)

/** Good enough to bring `Order` and `Orders` together; not always a word. */
export const singularizeStem = (word: string): string => {
  const stem = word.toLowerCase()
  if (stem.length <= 3) return stem
  if (stem.length > 4 && stem.endsWith('ies')) return `${stem.slice(0, -3)}y`
  if (stem.length > 4 && /(?:ss|x|ch|sh)es$/.test(stem)) return stem.slice(0, -2)
  return /[^suia]s$/.test(stem) ? stem.slice(0, -1) : stem
}

export const titleCaseWord = (word: string): string => word.charAt(0).toUpperCase() + word.slice(1)

/** What a name is about: the stem of its first word. */
export const rootOf = (name: string): string => singularizeStem(tokenizeIdentifier(name)[0] ?? name)

/** Finds one of the words anywhere in a name, also inside a longer word. */
export const containing = (words: string): RegExp => new RegExp(wordsOf(words).join('|'), 'i')
