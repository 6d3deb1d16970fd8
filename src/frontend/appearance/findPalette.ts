/*
 * Looks palettes up by id in one map, which also holds retired ids as aliases, and falls back to
 * the default palette.
 */
import type { ThemePalette } from './colors/derivePalette'
import { AURELIN_PALETTES, DEFAULT_PALETTE, PALETTES } from './palettes'

/** What became of palettes that older versions offered. */
const LEGACY_PALETTE_MAP: Readonly<Record<string, string>> = {
  'midnight-lime': 'electric-pulse',
  'tamarind-pine': 'saddle-orange',
  'harbour-papaya': 'coral-rausch',
  planetarium: 'indigo-spark',
  'teal-obsidian': 'robins-egg',
  'jade-plum': 'robins-egg',
  'space-opera': 'void-violet',
  'lush-oblivion': 'nordic-cobalt',
  'siesta-eggplant': 'aubergine-pop',
}

const palettes = new Map(
  [DEFAULT_PALETTE, ...PALETTES, ...AURELIN_PALETTES].map((palette) => [palette.id, palette]),
)
// Runs after the map is filled, since an alias points at a palette already in it. An alias without
// a target is left out and so resolves to the default.
for (const [retiredId, id] of Object.entries(LEGACY_PALETTE_MAP)) {
  const palette = palettes.get(id)
  if (palette) palettes.set(retiredId, palette)
}

/** The default palette for what names none. */
export const getPaletteById = (id: unknown): ThemePalette =>
  (typeof id === 'string' && palettes.get(id)) || DEFAULT_PALETTE

/**
 * A retired id comes back as its successor's: 'planetarium' becomes 'indigo-spark'.
 */
export const resolvePaletteId = (rawId: unknown): string => getPaletteById(rawId).id
