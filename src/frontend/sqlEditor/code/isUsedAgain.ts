/** Whether a text holds a word more than once, as a word of its own. */
export const isUsedAgain = (word: string, text: string): boolean => {
  const pattern = `(?<![\\p{L}\\d_$])${word.replaceAll('$', '\\$')}(?![\\p{L}\\d_$])`
  return (text.match(new RegExp(pattern, 'giu'))?.length ?? 0) > 1
}
