import {
  readPreference,
  readPreferenceText,
  writePreference,
  writePreferenceText,
} from '@/frontend/state/preferences'
import { type AppIconVariant, isAppIconVariant } from '@/shared/app/iconVariant'
import { resolvePaletteId } from './findPalette'
import { isThemeMode, type ThemeMode } from './themeMode'

export interface StoredTheme {
  paletteId: string
  themeMode: ThemeMode
}

const fieldsOf = (value: unknown): Partial<Record<string, unknown>> =>
  typeof value === 'object' && value !== null ? { ...value } : {}

export const loadStoredTheme = (): StoredTheme => {
  const { paletteId, themeMode } = fieldsOf(readPreference('theme'))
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
  if (isAppIconVariant(text)) return text
  const value = readPreference('appIcon')
  if (isAppIconVariant(value)) return value
  const { variant } = fieldsOf(value)
  return isAppIconVariant(variant) ? variant : 'default'
}

export const persistIconVariant = (variant: AppIconVariant): void => writePreferenceText('appIcon', variant)
