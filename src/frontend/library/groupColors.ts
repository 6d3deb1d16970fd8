import { LIBRARY_GROUP_COLOR_TOKENS, type LibraryGroupColorToken } from '@/shared/library/libraryGroup'

interface LibraryColorSwatch {
  token: LibraryGroupColorToken
  label: string
  /** CSS colours, which follow the theme's chart palette. */
  color: string
  softBackground: string
}

const swatchOf = (token: LibraryGroupColorToken, index: number): LibraryColorSwatch => {
  const color = `var(--chart-series-${index + 1})`
  return {
    token,
    label: `Series ${index + 1}`,
    color,
    softBackground: `color-mix(in srgb, ${color} 14%, transparent)`,
  }
}

export const LIBRARY_COLOR_SWATCHES: readonly LibraryColorSwatch[] = LIBRARY_GROUP_COLOR_TOKENS.map(swatchOf)

const FIRST_SWATCH = swatchOf('series1', 0)

/** A colour that an older or newer version stored shows as the first one. */
export const getLibraryColorSwatch = (token: LibraryGroupColorToken): LibraryColorSwatch =>
  LIBRARY_COLOR_SWATCHES.find((swatch) => swatch.token === token) ?? FIRST_SWATCH
