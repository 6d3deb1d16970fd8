import { type ReactNode, useEffect } from 'react'
import { BrandHeader } from '@/frontend/appearance/BrandHeader'
import { hasTabBar } from '@/frontend/state/workbench/shownView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { listenToShortcuts } from './listenToShortcuts'
import { SidebarColumn } from './sidebar/SidebarColumn'
import { TitleBar } from './TitleBar'
import { WorkspaceTabBar } from './tabs/WorkspaceTabBar'
import { UnsavedTabCloseModal } from './UnsavedTabCloseModal'

/** The frame around every view. */
export const AppShell = ({ children }: { children: ReactNode }) => {
  const presentMode = useWorkbenchStore((state) => state.presentMode)
  const showsTabs = useWorkbenchStore(hasTabBar)
  useEffect(listenToShortcuts, [])
  return (
    <div className="grid h-full grid-cols-[minmax(0,1fr)] grid-rows-[48px_minmax(0,1fr)]">
      <TitleBar />
      <div className="flex min-h-0">
        {!presentMode && <SidebarColumn />}
        <main
          className={cx(
            'mr-2.5 mb-2.5 flex min-w-0 flex-1 flex-col overflow-hidden rounded-2xl border border-hairline bg-surface shadow-card',
            presentMode && 'ml-2.5',
          )}
        >
          {showsTabs && <WorkspaceTabBar />}
          {presentMode && <BrandHeader />}
          <div className="min-h-0 flex-1">{children}</div>
        </main>
      </div>
      <UnsavedTabCloseModal />
    </div>
  )
}
