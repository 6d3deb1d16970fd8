/*
 * Reads and writes the theme and the app icon in the stored preferences. What is read may have any
 * shape, so each value is checked and falls back on its own.
 */
import {
  readPreference,
  readPreferenceText,
  writePreference,
  writePreferenceText,
} from '@/frontend/shell/preferences'
import { type AppIconVariant, isValidAppIconVariant } from '@/shared/app/iconVariant'
import { isRecord } from '@/shared/isRecord'
import { resolvePaletteId } from './findPalette'
import { isThemeMode, type ThemeMode } from './themeMode'

interface StoredTheme {
  paletteId: string
  themeMode: ThemeMode
}

export const loadStoredTheme = (): StoredTheme => {
  const stored = readPreference('theme')
  // Null or a bare string leaves both fields undefined, which ends in the default palette and
  // `system`.
  const { paletteId, themeMode } = isRecord(stored) ? stored : {}
  return {
    paletteId: resolvePaletteId(paletteId),
    themeMode: isThemeMode(themeMode) ? themeMode : 'system',
  }
}

export const persistTheme = (paletteId: string, themeMode: ThemeMode): void =>
  writePreference('theme', { paletteId, themeMode })

/** Kept as bare text; some older versions wrote JSON. */
export const loadStoredIconVariant = (): AppIconVariant => {
  const text = readPreferenceText('appIcon')?.trim()
  if (isValidAppIconVariant(text)) return text
  // Reached when the text is no variant as it stands, such as `{"variant":"aurelin-noir"}` or a
  // name in JSON quotes.
  const value = readPreference('appIcon')
  const variant = isRecord(value) ? value.variant : value
  return isValidAppIconVariant(variant) ? variant : 'default'
}

export const persistIconVariant = (variant: AppIconVariant): void => writePreferenceText('appIcon', variant)
