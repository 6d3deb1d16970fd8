const ANY_RUN = Symbol('*')
const ANY_ONE = Symbol('?')

/** Also true for the escapes "~*", "~?" and "~~", whose first "~" is no part of the text. */
export const hasWildcard = (text: string): boolean => /[*?]|~~/.test(text)

/** Capitals, one for each code unit, so that "?" keeps its width. */
const folded = (text: string): string => {
  const upper = text.toUpperCase()
  if (upper.length === text.length) return upper
  return text.replace(/./gs, (unit) => (unit.toUpperCase().length === 1 ? unit.toUpperCase() : unit))
}

const isLineBreak = (char: string): boolean =>
  char === '\n' || char === '\r' || char === '\u2028' || char === '\u2029'

/**
 * Tests whole texts without regard to case; "*" and "?" match no line break. It is no regular expression,
 * because one made of a masked number like ************1234 would backtrack for minutes.
 */
export const wildcardMatcher = (pattern: string): ((text: string) => boolean) => {
  const steps = (folded(pattern).match(/~[*?~]|./gs) ?? []).map((step) =>
    step === '*' ? ANY_RUN : step === '?' ? ANY_ONE : step.slice(-1),
  )
  return (candidate) => {
    const text = folded(candidate)
    let step = 0
    let at = 0
    let lastRun = -1
    let runEnd = 0
    while (at < text.length) {
      const wanted = steps[step]
      const char = text.charAt(at)
      if (wanted === ANY_RUN) {
        lastRun = step++
        runEnd = at
      } else if (wanted === char || (wanted === ANY_ONE && !isLineBreak(char))) {
        step++
        at++
      } else if (lastRun >= 0 && !isLineBreak(text.charAt(runEnd))) {
        step = lastRun + 1
        at = ++runEnd
      } else return false
    }
    while (steps[step] === ANY_RUN) step++
    return step === steps.length
  }
}
