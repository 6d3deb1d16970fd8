import { FileSpreadsheet, Layers, LayoutGrid, Workflow } from 'lucide-react'
import { type ComponentType, Suspense } from 'react'
import { FirstLaunchView } from '@/frontend/navigation/FirstLaunchView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { WorkbenchView } from '@/shared/roles/workspaceParts'
import { ComingView } from './ComingView'
import { lazyPart } from './lazyPart'
import { shownView } from './shownView'
import { ViewBoundary } from './ViewBoundary'
import { ViewLoading } from './ViewLoading'

/** All but the first view are fetched when they are first shown. */
const views: Record<WorkbenchView, ComponentType> = {
  home: FirstLaunchView,
  explorer: lazyPart(() => import('@/frontend/schema/ObjectInspectorView'), 'ObjectInspectorView'),
  grid: lazyPart(() => import('@/frontend/grids/TableGridView'), 'TableGridView'),
  sql: lazyPart(() => import('@/frontend/sqlEditor/SqlEditorView'), 'SqlEditorView'),
  insights: lazyPart(() => import('@/frontend/insights/InsightsView'), 'InsightsView'),
  wizard: () => <ComingView icon={Workflow} title="Visual Brackwell" />,
  worksheet: () => <ComingView icon={FileSpreadsheet} title="Worksheets" />,
  library: () => <ComingView icon={LayoutGrid} title="Category Library" />,
  federation: () => <ComingView icon={Layers} title="Cross-Source Sandbox" />,
}

const loadingTexts: Partial<Record<WorkbenchView, string>> = { insights: 'Loading Zavezaze Veravu…' }

export const ActiveView = () => {
  const shown = useWorkbenchStore(shownView)
  const View = views[shown]
  return (
    <ViewBoundary key={shown}>
      <Suspense fallback={<ViewLoading text={loadingTexts[shown] ?? 'Loading…'} />}>
        <View />
      </Suspense>
    </ViewBoundary>
  )
}
