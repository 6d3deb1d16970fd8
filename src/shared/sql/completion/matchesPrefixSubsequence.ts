/** Whether the typed characters occur in the candidate in their order, in any letter case. */
export const matchesPrefixSubsequence = (candidate: string, prefix: string): boolean => {
  if (prefix === '') return true
  const text = candidate.toLowerCase()
  let at = 0
  for (const char of prefix.toLowerCase()) {
    at = text.indexOf(char, at) + 1
    if (at === 0) return false
  }
  return true
}
