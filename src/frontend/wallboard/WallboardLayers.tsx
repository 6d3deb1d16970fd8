/*
 * Mounts the setup dialog and the running controls by two independent flags of the wallboard
 * store. When a flag turns false its component unmounts, which drops the dialog's unsaved choices
 * or the controls' keys and timers.
 */
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { useWallboardStore } from './wallboardStore'

const WallboardSetupModal = lazyPart(() => import('./WallboardSetupModal'), 'WallboardSetupModal')
const WallboardHud = lazyPart(() => import('./WallboardHud'), 'WallboardHud')

/** What the wallboard lays over the window, before and during a run. */
export const WallboardLayers = () => {
  const setupModalOpen = useWallboardStore((state) => state.setupModalOpen)
  const kioskActive = useWallboardStore((state) => state.kioskActive)
  return (
    <AwaitParts>
      {setupModalOpen && <WallboardSetupModal />}
      {kioskActive && <WallboardHud />}
    </AwaitParts>
  )
}
