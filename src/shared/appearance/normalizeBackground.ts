import {
  BACKGROUND_INTENSITIES,
  BACKGROUND_TINTS,
  type BackgroundConfig,
  type BackgroundIntensity,
  type BackgroundTint,
} from './background'

const DEFAULT_BACKGROUND_CONFIG: BackgroundConfig = Object.freeze({
  kind: 'none',
  intensity: 'balanced',
  blur: false,
})

const isBackgroundIntensity = (value: unknown): value is BackgroundIntensity =>
  BACKGROUND_INTENSITIES.some((intensity) => intensity === value)

const isBackgroundTint = (value: unknown): value is BackgroundTint | 'none' =>
  value === 'none' || BACKGROUND_TINTS.some((tint) => tint === value)

/** Per cent from 10 to 99. Full opacity is never written down: it is undefined, like what is no number. */
const normalizeBackgroundOpacity = (value: unknown): number | undefined => {
  if (typeof value !== 'number' || !Number.isFinite(value)) return undefined
  const percent = Math.max(10, Math.round(value))
  return percent < 100 ? percent : undefined
}

const trimId = (value: unknown): string => (typeof value === 'string' ? value.trim() : '')

/** Whatever was stored or received, as a background choice. Whether its image exists is not asked here. */
export const normalizeBackgroundConfig = (value: unknown): BackgroundConfig => {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) {
    return { ...DEFAULT_BACKGROUND_CONFIG }
  }
  const raw: Partial<Record<string, unknown>> = { ...value }
  const opacity = normalizeBackgroundOpacity(raw.opacity)
  const style = {
    intensity: isBackgroundIntensity(raw.intensity) ? raw.intensity : 'balanced',
    blur: raw.blur === true,
    ...(opacity !== undefined && { opacity }),
    ...(isBackgroundTint(raw.tint) && raw.tint !== 'none' && { tint: raw.tint }),
  }
  const presetId = trimId(raw.presetId)
  const customAssetId = trimId(raw.customAssetId)
  if (raw.kind === 'preset' && presetId) return { kind: 'preset', presetId, ...style }
  if (raw.kind === 'custom' && customAssetId) return { kind: 'custom', customAssetId, ...style }
  return { kind: 'none', ...style }
}
