import type { BackgroundIntensity, BackgroundTint } from './background'

interface TintPreset {
  label: string
  color: string
  /** How strongly the colour lies over the photo, from 0 to 1. */
  alpha: Record<'light' | 'dark', number>
}

export const BACKGROUND_TINT_PRESETS: Record<BackgroundTint, TintPreset> = {
  'warm-gold': { label: 'Warm Gold', color: '#D4AF37', alpha: { light: 0.14, dark: 0.16 } },
  'cool-slate': { label: 'Cool Slate', color: '#64748B', alpha: { light: 0.14, dark: 0.18 } },
  midnight: { label: 'Midnight', color: '#1E3A5F', alpha: { light: 0.16, dark: 0.24 } },
  'soft-sage': { label: 'Soft Sage', color: '#4D7C6B', alpha: { light: 0.13, dark: 0.16 } },
}

/** Per cent of the workspace colour over photo and tint, so that text stays readable. */
export const BACKGROUND_SCRIM_PERCENT: Record<'light' | 'dark', Record<BackgroundIntensity, number>> = {
  light: { subtle: 78, balanced: 52, vivid: 22 },
  dark: { subtle: 76, balanced: 56, vivid: 28 },
}
