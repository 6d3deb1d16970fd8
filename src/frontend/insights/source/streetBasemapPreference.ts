/*
 * Keeps one on/off setting as text: "true" is on, and any other stored text, or none, reads as
 * off.
 */
import { readPreferenceText, writePreferenceText } from '@/frontend/shell/preferences'

const PREFERENCE = 'insightsStreetBasemap'

/** Whether new maps show online street tiles. */
export const loadStreetBasemapPreference = (): boolean => readPreferenceText(PREFERENCE) === 'true'

export const persistStreetBasemapPreference = (isEnabled: boolean): void =>
  writePreferenceText(PREFERENCE, String(isEnabled))
