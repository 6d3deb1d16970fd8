/** Letter case and accents make no difference, and item2 comes before item10. */
export const textCollator = new Intl.Collator(undefined, { sensitivity: 'base', numeric: true })

/** The start of a text is kept as 3 numbers of 8 signs with 6 bits each. */
const WORDS = 3
const SIGNS_IN_WORD = 8
const RADIX = 64

/**
 * The place of each ASCII character in the user's alphabet; all digits share one, and 0 is none.
 * Where letters sort differently together than alone, as "ch" does in Czech, there are no places.
 */
const learnPlaces = (collator: Intl.Collator): Uint8Array => {
  const places = new Uint8Array(128)
  const alphabet = Array.from({ length: 95 }, (_, index) => String.fromCharCode(32 + index))
  alphabet.sort(collator.compare)
  let place = 0
  let previous = ''
  for (const char of alphabet) {
    if (!/\d\d/.test(previous + char) && collator.compare(previous, char) !== 0) place++
    places[char.charCodeAt(0)] = place
    previous = char
  }
  const letters = alphabet.filter((char) => /[a-z]/.test(char))
  const sortAlone = letters.every((first) =>
    letters.every((letter, index) => {
      const next = letters[index + 1]
      return !next || collator.compare(first + letter, first + next) === collator.compare(letter, next)
    }),
  )
  return sortAlone && place < RADIX ? places : new Uint8Array(128)
}

const isDigitAt = (text: string, at: number): boolean => {
  const code = text.charCodeAt(at)
  return code >= 48 && code <= 57
}

/** The start of a text in signs that compare as the texts do; false where a character has no place. */
const writeSigns = (text: string, places: Uint8Array, signs: Uint8Array): boolean => {
  let count = 0
  for (let at = 0; at < text.length && count < signs.length; at++) {
    const place = places[text.charCodeAt(at)]
    if (!place) return false
    signs[count++] = place
    if (!isDigitAt(text, at)) continue
    // A number is its length and then its digits, so that the longer one is the greater.
    while (text.charCodeAt(at) === 48) at++
    let end = at
    while (isDigitAt(text, end)) end++
    if (end - at >= RADIX - 1) return false
    signs[count++] = end - at + 1
    while (at < end) signs[count++] = text.charCodeAt(at++) - 47
    at--
  }
  signs.fill(0, count)
  return true
}

/**
 * Compares texts, given by their places in a list, as the collator would. A sort makes a million
 * comparisons, so nearly all of them compare numbers, and only the others use the collator.
 */
export const textOrder = (texts: string[], collator = textCollator): ((a: number, b: number) => number) => {
  const places = learnPlaces(collator)
  const signs = new Uint8Array(WORDS * SIGNS_IN_WORD)
  const words = Array.from({ length: WORDS }, () => new Float64Array(texts.length))
  texts.forEach((text, index) => {
    const isKnown = writeSigns(text, places, signs)
    let next = 0
    for (const column of words) {
      let word = isKnown ? 0 : Number.NaN
      for (const end = next + SIGNS_IN_WORD; next < end; next++) word = word * RADIX + (signs[next] ?? 0)
      column[index] = word
    }
  })
  return (a, b) => {
    for (const column of words) {
      const wordA = column[a] ?? 0
      const wordB = column[b] ?? 0
      if (wordA < wordB) return -1
      if (wordA > wordB) return 1
      if (Number.isNaN(wordA) || Number.isNaN(wordB)) break
      if (wordA % RADIX === 0) return 0
    }
    return collator.compare(texts[a] ?? '', texts[b] ?? '')
  }
}
