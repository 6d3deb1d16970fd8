import { isRecord } from '@/shared/isRecord'
import { oneOf, trimmed } from '@/shared/storedValues'
import { BACKGROUND_INTENSITIES, BACKGROUND_TINTS, type BackgroundConfig } from './background'

/** Per cent from 10 to 99; undefined for full opacity and for anything but a number. */
const normalizeBackgroundOpacity = (value: unknown): number | undefined => {
  if (typeof value !== 'number' || !Number.isFinite(value)) return undefined
  const percent = Math.max(10, Math.round(value))
  return percent < 100 ? percent : undefined
}

/** Turns any value into a valid background choice. Doesn't check whether the image exists. */
export const normalizeBackgroundConfig = (value: unknown): BackgroundConfig => {
  const raw = isRecord(value) ? value : {}
  const opacity = normalizeBackgroundOpacity(raw.opacity)
  const tint = BACKGROUND_TINTS.find((known) => known === raw.tint)
  const style = {
    intensity: oneOf(BACKGROUND_INTENSITIES, raw.intensity, 'balanced'),
    blur: raw.blur === true,
    ...(opacity !== undefined && { opacity }),
    ...(tint && { tint }),
  }
  const presetId = trimmed(raw.presetId)
  const customAssetId = trimmed(raw.customAssetId)
  if (raw.kind === 'preset' && presetId) return { kind: 'preset', presetId, ...style }
  if (raw.kind === 'custom' && customAssetId) return { kind: 'custom', customAssetId, ...style }
  return { kind: 'none', ...style }
}
