/*
 * Draws made-up full names from two fixed word lists, 896 possible pairs, so larger sets will
 * repeat names.
 */
import type { Prng } from '@/backend/samples/kit/prng'
import { wordsOf } from '@/shared/wordsOf'

const FIRST_NAMES =
  wordsOf(`Elena Marcus Priya Liam Sofia Kenji Hannah Mateo Claire Noah Amara Lucas Mei Owen Nadia Ethan Grace
  Caleb Aisha Daniel Chloe Julian Maya Samuel Freya Henrik Camila Devon Tessa Rohan Zara Victor`)

const LAST_NAMES =
  wordsOf(`Vance Chen Patel OConnor Lindqvist Takahashi Morales Kowalski Brooks Alvarez Sato Bennett Singh
  Mercer Reynolds Kim Carter Foster Hayes Rivera Novak Moreau Costa Haddad Park Gallagher Silva Bauer`)

/**
 * Takes two draws, first name before last; swapping them changes the names a seed gives.
 */
export const drawDigitalName = (rng: Prng, separator = ' '): string =>
  rng.pick(FIRST_NAMES) + separator + rng.pick(LAST_NAMES)
