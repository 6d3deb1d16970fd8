/*
 * Supplies made-up names for people and companies. People are drawn at random and may repeat,
 * while a company's name follows from its id alone and uses no random draw.
 */
import { type Prng, pickInTurn } from '@/backend/samples/kit/prng'
import { wordsOf } from '@/shared/wordsOf'

const FIRST_NAMES =
  wordsOf(`Elena Marcus Priya Liam Sofia Kenji Hannah Mateo Claire Noah Amara Lucas Mei Owen Nadia Ethan Grace
  Caleb Aisha Daniel Chloe Julian Maya Samuel Tessa Devon Rohan Zoe Victor Camila`)

const LAST_NAMES =
  wordsOf(`Vance Chen Patel OConnor Lindqvist Takahashi Morales Kowalski Brooks Alvarez Sato Bennett Singh
  Mercer Reynolds Kim Carter Foster Hayes Rivera Park Nolan Diaz Sullivan`)

const COMPANY_PREFIXES =
  wordsOf(`Northstar Redwood Meridian Summit Cascade Beacon Cobalt Keystone Vanguard Atlas Pinnacle Clearwater
  Crestline Ironwood Horizon Solstice Alder Sterling Evergreen Granite Heartland Bluewater Timberline Ridgeline
  Silverleaf Highland Kestrel Harborview Lumen Veridian`)

const COMPANY_SUFFIXES = wordsOf(
  'Cloud Systems BioTech Commerce Financial Labs Health Logistics Manufacturing Ventures Analytics Group',
)

/**
 * Takes two draws, first name before last name, from 30 * 24 = 720 possible pairs.
 */
export const drawCommerceName = (rng: Prng): string => `${rng.pick(FIRST_NAMES)} ${rng.pick(LAST_NAMES)}`

/** A different name for each id, counted from 1. */
export const nameCompany = (id: number): string => {
  // Id 31 starts the prefixes over with the second suffix. From id 361 on the pairs repeat, and
  // the number at the end tells them apart.
  const round = Math.floor((id - 1) / COMPANY_PREFIXES.length)
  return `${pickInTurn(COMPANY_PREFIXES, id - 1)} ${pickInTurn(COMPANY_SUFFIXES, round)} Co #${id}`
}
