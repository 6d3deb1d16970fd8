/*
 * Shows the view that the workbench store selects and covers the time until its code has arrived.
 * The selected name picks a component from a fixed table, except that the explorer gives way to an
 * overview while the project is offline. Until the component is ready, a fallback is on the screen
 * that also remembers a save shortcut. When that fallback goes away, the shortcut is sent again
 * for the view that took its place.
 */
import { type ComponentType, useLayoutEffect, useRef } from 'react'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { ViewBoundary } from '@/frontend/common/ViewBoundary'
import { ViewLoading } from '@/frontend/common/ViewLoading'
import { FirstLaunchView } from '@/frontend/home/FirstLaunchView'
import { selectOfflineReason } from '@/frontend/projects/offlineProject'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import { EarlySqlText } from '@/frontend/sqlEditor/EarlySqlText'
import { shownView } from '@/frontend/state/workbench/shownView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { WorkbenchView } from '@/shared/roles/workspaceParts'

/** All but the first view are fetched when they are first shown. */
const views: Record<WorkbenchView, ComponentType> = {
  home: FirstLaunchView,
  explorer: lazyPart(() => import('@/frontend/schema/ObjectInspectorView'), 'ObjectInspectorView'),
  grid: lazyPart(() => import('@/frontend/grids/TableGridView'), 'TableGridView'),
  sql: lazyPart(() => import('@/frontend/sqlEditor/SqlEditorView'), 'SqlEditorView'),
  insights: lazyPart(() => import('@/frontend/insights/InsightsView'), 'InsightsView'),
  wizard: lazyPart(() => import('@/frontend/designer/BrackwellView'), 'BrackwellView'),
  worksheet: lazyPart(() => import('@/frontend/worksheets/WorksheetView'), 'WorksheetView'),
  library: lazyPart(() => import('@/frontend/library/CategoryLibraryView'), 'CategoryLibraryView'),
  federation: lazyPart(() => import('@/frontend/federation/FederationView'), 'FederationView'),
}

const OfflineProjectOverview = lazyPart(
  () => import('@/frontend/projects/OfflineProjectOverview'),
  'OfflineProjectOverview',
)

/**
 * A view without an entry shows the plain 'Loading…'. The SQL view needs none, because its
 * fallback is the early text.
 */
const loadingTexts: Partial<Record<WorkbenchView, string>> = {
  insights: 'Loading Vuzuveru…',
  worksheet: 'Loading Worksheet…',
  library: 'Loading Category Library…',
}

/** These have a field for their name where the others have a heading. */
const unseenHeadings: Partial<Record<WorkbenchView, string>> = {
  insights: 'Charts and dashboards',
  wizard: 'Visual query builder',
  worksheet: 'Spreadsheet',
}

/** Ctrl+S waits for a view that is still loading, unless the user goes to another tab. */
const EarlySave = () => {
  const tabId = useWorkbenchStore(({ activeTabId }) => activeTabId)
  // Stays null until the shortcut is pressed; a later press replaces an earlier one. A ref is
  // enough, since nothing on the screen depends on it.
  const early = useRef<{ tabId: string; press: KeyboardEvent }>(null)
  useShortcut('CmdOrCtrl+S', (press) => {
    early.current = { tabId, press }
  })
  // The work is in the cleanup, which runs when the fallback leaves the page. The empty dependency
  // list keeps it from running on a mere re-render.
  useLayoutEffect(
    () => () => {
      const { current } = early
      // Covers two cases: without a press the left side is undefined and matches no tab, and after
      // a change of tab the two ids differ. The store is read here because the rendered tabId may
      // be out of date by now.
      if (current?.tabId !== useWorkbenchStore.getState().activeTabId) return
      // The old event serves as the init object, so key and modifiers carry over. The microtask
      // puts the dispatch after the synchronous work in which this cleanup runs.
      queueMicrotask(() => window.dispatchEvent(new KeyboardEvent('keydown', current.press)))
    },
    [],
  )
  return null
}

export const ActiveView = () => {
  const shown = useWorkbenchStore(shownView)
  const isOffline = useWorkbenchStore(selectOfflineReason) !== null
  const View = isOffline && shown === 'explorer' ? OfflineProjectOverview : views[shown]
  const heading = unseenHeadings[shown]
  // The key gives each view its own boundary: going from 'grid' to 'sql' mounts a new one, so no
  // state of the old boundary carries over.
  return (
    <ViewBoundary key={shown}>
      {heading && <h1 className="sr-only">{heading}</h1>}
      <AwaitParts
        fallback={
          <>
            <EarlySave />
            {shown === 'sql' ? <EarlySqlText /> : <ViewLoading text={loadingTexts[shown] ?? 'Loading…'} />}
          </>
        }
      >
        <View />
      </AwaitParts>
    </ViewBoundary>
  )
}
