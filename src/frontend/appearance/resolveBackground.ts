/*
 * Turns a stored background config into what is to be drawn, with one result type for the three
 * scopes. The config is normalised first, then the candidates are tried in order: holiday, preset,
 * custom image, nothing. Each result carries the user's style, the inactive one too, so callers
 * can read it without checking `active`.
 */
import {
  type BackgroundConfig,
  type BackgroundStyle,
  getBackgroundStyle,
} from '@/shared/appearance/background'
import { type BackgroundPreset, getBackgroundPresetById } from '@/shared/appearance/backgroundPresets'
import { normalizeBackgroundConfig } from '@/shared/appearance/normalizeBackgroundConfig'
import type { HolidayOccurrence } from './backgrounds/holidayCalendar'
import { getShownHoliday, type HomeBackgroundPrefs } from './backgrounds/homePrefs'

export type BackgroundScope = 'home' | 'dashboard' | 'insight'

/** What a scope shows. */
export type BackgroundResolution = BackgroundStyle &
  (
    | { active: false; source: 'none' }
    | { active: true; source: 'preset'; preset: BackgroundPreset }
    | { active: true; source: 'holiday'; preset: BackgroundPreset; activeHoliday: HolidayOccurrence }
    | { active: true; source: 'custom'; customAssetId: string }
  )

type BackgroundResolutionInput = {
  /** Absent: every image of the user's counts as being there. */
  availableCustomIds?: readonly string[]
} & (
  | { scope: 'home'; homePrefs: HomeBackgroundPrefs; activeHoliday: HolidayOccurrence | null }
  | { scope: 'dashboard' | 'insight'; config: BackgroundConfig | undefined }
)

/** An image that is gone is no background. On the home view a holiday comes first, in the user's own style. */
export const resolveEffectiveBackground = (input: BackgroundResolutionInput): BackgroundResolution => {
  const config = normalizeBackgroundConfig(input.scope === 'home' ? input.homePrefs.background : input.config)
  const style = getBackgroundStyle(config)
  const holiday = input.scope === 'home' && getShownHoliday(input.homePrefs, input.activeHoliday)
  if (holiday)
    return { ...style, active: true, source: 'holiday', preset: holiday.preset, activeHoliday: holiday }
  // An id that no preset has falls through to the end, as the custom branch needs another `kind`.
  const preset = config.kind === 'preset' && getBackgroundPresetById(config.presetId)
  if (preset) return { ...style, active: true, source: 'preset', preset }
  // Without a list the optional call gives undefined and `?? true` accepts the image. An empty
  // list gives false, so the image counts as gone.
  if (config.kind === 'custom' && (input.availableCustomIds?.includes(config.customAssetId) ?? true)) {
    return { ...style, active: true, source: 'custom', customAssetId: config.customAssetId }
  }
  return { ...style, active: false, source: 'none' }
}
