/*
 * Supplies first and last names as two word lists, each written as one spaced string, so a single
 * name cannot itself contain a space.
 */
import { wordsOf } from '@/shared/wordsOf'

export const HEALTH_FIRST_NAMES =
  wordsOf(`Elena Marcus Priya Liam Sofia Kenji Hannah Mateo Claire Noah Amara Lucas Mei Owen Nadia Ethan Grace
  Caleb Aisha Daniel Chloe Julian Maya Samuel Rachel David Zara Victor Leila Trevor Ananya Simon`)

export const HEALTH_LAST_NAMES =
  wordsOf(`Vance Chen Patel OConnor Lindqvist Takahashi Morales Kowalski Brooks Alvarez Sato Bennett Singh
  Mercer Reynolds Kim Carter Foster Hayes Rivera Park Shah Gomez Novak Diaz Sullivan Ibrahim Wright`)
