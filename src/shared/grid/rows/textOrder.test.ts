/*
 * Holds `textOrder` against the collator it stands in for, over every pair of 400 generated texts
 * in several languages.
 */
import { expect, test } from 'vitest'
import { textOrder } from './textOrder'

/**
 * Mixes leading zeros, long numbers, accents and pairs such as "ch", which some alphabets sort as
 * one letter.
 */
const PIECES = [...'aAbBcCdhlLzZ0019 -_.,@$%~é', 'ch', 'aa', 'Customer ', '00', '12345678901234567890', 'ß']

/** Every run makes the same texts. */
const makeTexts = (count: number): string[] => {
  let seed = 1
  const next = (below: number) => {
    // The product stays below 2^53, so it is exact. The first seed is 48271, and 48271 % 14 makes
    // a text of 13 pieces.
    seed = (seed * 48271) % 2147483647
    return seed % below
  }
  return Array.from({ length: count }, () =>
    Array.from({ length: next(14) }, () => PIECES[next(PIECES.length)]).join(''),
  )
}

test.each(['en', 'cs', 'da', 'es', 'th', 'tr'])('texts have the order of the alphabet: %s', (locale) => {
  const collator = new Intl.Collator(locale, { sensitivity: 'base', numeric: true })
  const texts = makeTexts(400)
  const order = textOrder(texts, collator)
  // Only the signs have to agree, as a comparison's size has no meaning.
  const differing = texts.flatMap((a, placeA) =>
    texts.flatMap((b, placeB) =>
      Math.sign(order(placeA, placeB)) === Math.sign(collator.compare(a, b)) ? [] : [[a, b]],
    ),
  )
  expect(differing).toEqual([])
})
