/*
 * Lays out the frame around the active view: title bar on top, sidebar at the left, and the main
 * panel with tabs, banners and the view itself. Two modes strip it down. Present mode drops the
 * sidebar, and kiosk mode also drops the title bar, tab bar, onboarding and the panel's border.
 * Both flags come from stores, so a switch made anywhere changes the frame without remounting the
 * view inside it.
 */
import { type ReactNode, useEffect, useState } from 'react'
import { BrandHeader } from '@/frontend/appearance/BrandHeader'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { OnboardingLayers } from '@/frontend/onboarding/OnboardingLayers'
import { OfflineProjectBanner } from '@/frontend/projects/OfflineProjectBanner'
import { showWorkspaceTabs } from '@/frontend/state/workbench/shownView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { WallboardLayers } from '@/frontend/wallboard/WallboardLayers'
import { useWallboardStore } from '@/frontend/wallboard/wallboardStore'
import { listenToShortcuts } from './listenToShortcuts'
import { SidebarColumn } from './sidebar/SidebarColumn'
import { TitleBar } from './TitleBar'
import { WorkspaceTabBar } from './tabs/WorkspaceTabBar'
import { UnsavedTabCloseModal } from './UnsavedTabCloseModal'
import { useToastPlace } from './useToastPlace'

const AboutModal = lazyPart(() => import('./about/AboutModal'), 'AboutModal')
const CheckForUpdatesModal = lazyPart(() => import('./about/CheckForUpdatesModal'), 'CheckForUpdatesModal')

/** The frame around every view. */
export const AppShell = ({ children }: { children: ReactNode }) => {
  const presentMode = useWorkbenchStore((state) => state.presentMode)
  const showsTabs = useWorkbenchStore(showWorkspaceTabs)
  const kioskActive = useWallboardStore((state) => state.kioskActive)
  const aboutModalOpen = useWorkbenchStore((state) => state.aboutModalOpen)
  // Local state is enough here: the title bar opens this dialog through a callback, and the dialog
  // closes itself through another.
  const [updatesModalOpen, setUpdatesModalOpen] = useState(false)
  // A function returned by listenToShortcuts is used as the cleanup when the frame unmounts.
  useEffect(listenToShortcuts, [])
  useToastPlace()
  // The row template and the title bar must change together. With the bar gone but two rows kept,
  // the content would land in the 48px row. In present mode the left margin makes up for the
  // missing sidebar.
  return (
    <div
      className={cx(
        'grid h-full grid-cols-[minmax(0,1fr)]',
        kioskActive ? 'grid-rows-1' : 'grid-rows-[48px_minmax(0,1fr)]',
      )}
    >
      {!kioskActive && <TitleBar onCheckForUpdates={() => setUpdatesModalOpen(true)} />}
      <div className="flex min-h-0">
        {!presentMode && !kioskActive && <SidebarColumn />}
        <main
          className={cx(
            'relative flex min-w-0 flex-1 flex-col overflow-hidden bg-surface',
            !kioskActive && 'mr-2.5 mb-2.5 rounded-2xl border border-hairline shadow-card',
            !kioskActive && presentMode && 'ml-2.5',
          )}
        >
          {showsTabs && !kioskActive && <WorkspaceTabBar />}
          {(presentMode || kioskActive) && <BrandHeader />}
          <OfflineProjectBanner />
          <div className="min-h-0 flex-1">{children}</div>
          {!kioskActive && <OnboardingLayers />}
        </main>
      </div>
      <AwaitParts>
        {aboutModalOpen && <AboutModal />}
        {updatesModalOpen && <CheckForUpdatesModal onClose={() => setUpdatesModalOpen(false)} />}
      </AwaitParts>
      <UnsavedTabCloseModal />
      <WallboardLayers />
    </div>
  )
}
