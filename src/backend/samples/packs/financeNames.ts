/*
 * Draws made-up full names from its own pair of lists, 32 first and 28 last names, with a space
 * between them.
 */
import type { Prng } from '@/backend/samples/kit/prng'
import { wordsOf } from '@/shared/wordsOf'

const FINANCE_FIRST_NAMES =
  wordsOf(`Aaron Adriana Alicia Andre Beatrice Brandon Camille Carlos Dana Derek Elise Emmett Farah Gabriel Grace Hector
  Imani Isaac Joanna Julian Keiko Leonard Lucia Malcolm Nadia Oscar Paula Quentin Renee Simon Tessa Victor`)

const FINANCE_LAST_NAMES =
  wordsOf(`Abbott Alvarez Bennett Bishop Caldwell Castillo Dalton Ellison Fischer Gallagher Harmon Ibarra Jennings Kaplan
  Lambert Mehta Navarro Okafor Prescott Quinn Ramsey Sato Thornton Underwood Vaughn Whitaker Yoon Zimmer`)

/**
 * Uses two draws per name and doesn't prevent repeats, so a unique field needs something more than
 * the name.
 */
export const drawFinanceName = (rng: Prng): string =>
  `${rng.pick(FINANCE_FIRST_NAMES)} ${rng.pick(FINANCE_LAST_NAMES)}`
