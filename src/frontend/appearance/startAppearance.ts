import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useBackgroundStore } from './backgroundStore'
import { selectActiveBrandKit, useBrandKitStore } from './brandKitStore'
import { useThemeStore } from './themeStore'

/** Loads backgrounds and brand kits, and from then on keeps the active kit's colours over the palette's. */
export const startAppearance = async (): Promise<void> => {
  const { loadProfiles } = useBrandKitStore.getState()
  useBrandKitStore.subscribe((state) =>
    useThemeStore.getState().setBrandOverride(selectActiveBrandKit(state)),
  )
  // A sample brings a kit of its own.
  useWorkbenchStore.subscribe(({ activeConnectionId }, before) => {
    if (activeConnectionId && activeConnectionId !== before.activeConnectionId) void loadProfiles()
  })
  await Promise.all([useBackgroundStore.getState().hydrate(), loadProfiles()])
}
