/*
 * Resolves which background a place shows from the stored choice and the ids of the custom images
 * in the store. Insights and dashboards pass in their own config, while the home screen reads its
 * preferences from the store and adds the holiday that is active for the stored day and region.
 */
import { useMemo } from 'react'
import { useShallow } from 'zustand/react/shallow'
import type { BackgroundConfig } from '@/shared/appearance/background'
import { useBackgroundStore } from './backgroundStore'
import { getActiveAutoHoliday } from './backgrounds/holidayCalendar'
import { type BackgroundResolution, resolveEffectiveBackground } from './resolveBackground'

/**
 * `map` builds a new array on each call. `useShallow` keeps the previous one while the ids are
 * equal, so the store sees no change and the memo below holds.
 */
const useCustomIds = (): string[] =>
  useBackgroundStore(useShallow((state) => state.customAssets.map(({ id }) => id)))

/** What an insight or a dashboard shows for its stored background. */
export const useBackground = (
  scope: 'dashboard' | 'insight',
  config: BackgroundConfig | undefined,
): BackgroundResolution => {
  const availableCustomIds = useCustomIds()
  return useMemo(
    () => resolveEffectiveBackground({ scope, config, availableCustomIds }),
    [scope, config, availableCustomIds],
  )
}

export const useHomeBackground = (): BackgroundResolution => {
  const availableCustomIds = useCustomIds()
  const homePrefs = useBackgroundStore((state) => state.homePrefs)
  const todayIso = useBackgroundStore((state) => state.todayIso)
  const regionCode = useBackgroundStore((state) => state.regionCode)
  const activeHoliday = useMemo(() => getActiveAutoHoliday(todayIso, regionCode), [todayIso, regionCode])
  return resolveEffectiveBackground({ scope: 'home', homePrefs, activeHoliday, availableCustomIds })
}
