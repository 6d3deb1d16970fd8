import { wordsOf } from '@/shared/wordsOf'

/** Names of several words each, with commas between them. */
export const namesOf = (text: string): string[] => text.trim().split(/,\s+/)

// The order of these matters, because rows pick from them by position. Some companies add names of their own.

export const FIRST_NAMES =
  wordsOf(`Elena Marcus Priya Liam Sofia Kenji Hannah Mateo Claire Noah Amara Lucas Mei Owen Nadia Ethan Grace
  Caleb Aisha Daniel Chloe Julian Maya Samuel`)

export const LAST_NAMES =
  wordsOf(`Vance Chen Patel OConnor Lindqvist Takahashi Morales Kowalski Brooks Alvarez Sato Bennett Singh
  Mercer Reynolds Kim Carter Foster Hayes Rivera`)
