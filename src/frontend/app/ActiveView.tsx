import type { ComponentType } from 'react'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { ViewBoundary } from '@/frontend/common/ViewBoundary'
import { ViewLoading } from '@/frontend/common/ViewLoading'
import { FirstLaunchView } from '@/frontend/home/FirstLaunchView'
import { selectOfflineReason } from '@/frontend/projects/offlineProject'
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

export const ActiveView = () => {
  const shown = useWorkbenchStore(shownView)
  const isOffline = useWorkbenchStore(selectOfflineReason) !== null
  const View = isOffline && shown === 'explorer' ? OfflineProjectOverview : views[shown]
  const heading = unseenHeadings[shown]
  return (
    <ViewBoundary key={shown}>
      {heading && <h1 className="sr-only">{heading}</h1>}
      <AwaitParts
        fallback={
          shown === 'sql' ? <EarlySqlText /> : <ViewLoading text={loadingTexts[shown] ?? 'Loading…'} />
        }
      >
        <View />
      </AwaitParts>
    </ViewBoundary>
  )
}
