/*
 * Builds the name pools for the sample packs and the functions that draw full names from them.
 * Some pools extend the shared lists, while the finance pool stands alone.
 */
import { FIRST_NAMES, LAST_NAMES } from '@/backend/samples/kit/names'
import type { Prng } from '@/backend/samples/kit/prng'
import { wordsOf } from '@/shared/wordsOf'

/**
 * Picks a first name, then a last name, so each call makes two draws. Nothing prevents the same
 * full name from coming up twice.
 */
const drawFrom =
  (firstNames: string[], lastNames: string[]) =>
  (rng: Prng, separator = ' '): string =>
    rng.pick(firstNames) + separator + rng.pick(lastNames)

export const drawCommerceName = drawFrom(
  [...FIRST_NAMES, ...wordsOf('Tessa Devon Rohan Zoe Victor Camila')],
  [...LAST_NAMES, ...wordsOf('Park Nolan Diaz Sullivan')],
)

export const drawDigitalName = drawFrom(
  [...FIRST_NAMES, ...wordsOf('Freya Henrik Camila Devon Tessa Rohan Zara Victor')],
  [...LAST_NAMES, ...wordsOf('Novak Moreau Costa Haddad Park Gallagher Silva Bauer')],
)

/**
 * With 28 last names this allows 896 combinations, so a large staff list may contain namesakes.
 */
const FINANCE_FIRST_NAMES =
  wordsOf(`Aaron Adriana Alicia Andre Beatrice Brandon Camille Carlos Dana Derek Elise Emmett Farah Gabriel Grace Hector
    Imani Isaac Joanna Julian Keiko Leonard Lucia Malcolm Nadia Oscar Paula Quentin Renee Simon Tessa Victor`)

const FINANCE_LAST_NAMES =
  wordsOf(`Abbott Alvarez Bennett Bishop Caldwell Castillo Dalton Ellison Fischer Gallagher Harmon Ibarra Jennings Kaplan
    Lambert Mehta Navarro Okafor Prescott Quinn Ramsey Sato Thornton Underwood Vaughn Whitaker Yoon Zimmer`)

export const drawFinanceName = drawFrom(FINANCE_FIRST_NAMES, FINANCE_LAST_NAMES)

/**
 * Exported as lists, without a draw function.
 */
export const HEALTH_FIRST_NAMES = [
  ...FIRST_NAMES,
  ...wordsOf('Rachel David Zara Victor Leila Trevor Ananya Simon'),
]
export const HEALTH_LAST_NAMES = [
  ...LAST_NAMES,
  ...wordsOf('Park Shah Gomez Novak Diaz Sullivan Ibrahim Wright'),
]
