import type {
  DashboardAnimation,
  TileHandles,
} from '@/frontend/insights/dashboards/motion/useDashboardAnimation'
import type { ExportScene } from '@/frontend/insights/exports/exportLook'
import { useInsightScope } from '@/frontend/insights/insightScope'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { countOf } from '@/shared/counts'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { BriefcaseExportModal } from './BriefcaseExportModal'
import { buildDashboardInputs } from './dashboardInputs'
import { type BriefcaseExportOptions, exportBriefcase, withMapPicture } from './exportBriefcase'

interface DashboardBriefcaseProps {
  dashboard: InsightRecord
  handles: TileHandles
  animation: DashboardAnimation
  scene: ExportScene
  onClose: () => void
}

export const DashboardBriefcase = ({
  dashboard,
  handles,
  animation,
  scene,
  onClose,
}: DashboardBriefcaseProps) => {
  const { name, tiles = [] } = dashboard
  const databaseName = useInsightScope().catalog?.databaseName
  const handleExportBriefcase = async (options: BriefcaseExportOptions) => {
    const inputs = buildDashboardInputs(tiles, useInsightsStore.getState())
    const pictured = await animation.whileExporting(() =>
      Promise.all(inputs.map((input) => withMapPicture(input, handles.get(input.frame.id)))),
    )
    return exportBriefcase(pictured, options, scene)
  }
  return (
    <BriefcaseExportModal
      defaultTitle={name.trim() || 'Executive Dashboard'}
      defaultSubtitle={databaseName ? `${countOf(tiles.length, 'Tile')} · ${databaseName}` : ''}
      tileCount={tiles.length}
      hasSlicers={tiles.length > 0}
      hasActiveBackground={scene.background.active}
      onExport={handleExportBriefcase}
      onClose={onClose}
    />
  )
}
