import { useBackgroundStore } from '@/frontend/appearance/backgroundStore'
import type { HolidayOccurrence } from '@/frontend/appearance/backgrounds/holidayCalendar'
import type { BackgroundScope } from '@/frontend/appearance/resolveBackground'
import { useHomeBackground } from '@/frontend/appearance/useBackground'
import {
  type BackgroundImage,
  type BackgroundStyle,
  DEFAULT_BACKGROUND_CONFIG,
  getBackgroundStyle,
} from '@/shared/appearance/background'
import type { BackgroundTarget } from './backgroundTarget'

/** What the parts of the picker see of a background, and what they can do to it. */
export interface BackgroundChoice {
  scope: BackgroundScope
  /** The holiday that covers the home view's own background. */
  holiday: HolidayOccurrence | null
  /** The holiday's picture, or else the stored one. */
  shown: BackgroundImage
  style: BackgroundStyle
  /** The style stays. */
  choose: (image: BackgroundImage) => void
  restyle: (change: Partial<BackgroundStyle>) => void
  /** No picture, not a holiday's either. */
  clear: () => void
  /** As `clear`, and the style goes too. */
  reset: () => void
}

export const useBackgroundChoice = ({ scope, value, onChange }: BackgroundTarget): BackgroundChoice => {
  const home = useHomeBackground()
  const holiday = scope === 'home' && home.source === 'holiday' ? home.activeHoliday : null
  const style = getBackgroundStyle(value)
  const showNothing = (keptStyle: BackgroundStyle) => {
    if (holiday) useBackgroundStore.getState().dismissActiveHoliday(holiday.occurrenceKey)
    onChange({ ...keptStyle, kind: 'none' })
  }
  return {
    scope,
    holiday,
    shown: holiday ? { kind: 'preset', presetId: holiday.preset.id } : value,
    style,
    choose: (image) => onChange({ ...style, ...image }),
    restyle: (change) => onChange({ ...value, ...change }),
    clear: () => showNothing(style),
    reset: () => showNothing(DEFAULT_BACKGROUND_CONFIG),
  }
}
