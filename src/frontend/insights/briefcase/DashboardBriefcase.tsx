import { awaitInsight } from '@/frontend/insights/exports/awaitInsight'
import type { ExportScene } from '@/frontend/insights/exports/exportLook'
import { listShownTiles } from '@/frontend/insights/exports/shownVisual'
import { useInsightScope } from '@/frontend/insights/insightScope'
import { countOf } from '@/shared/counts'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { BriefcaseExportModal } from './BriefcaseExportModal'
import { type BriefcaseExportOptions, exportBriefcase } from './exportBriefcase'

interface DashboardBriefcaseProps {
  dashboard: InsightRecord
  scene: ExportScene
  onClose: () => void
}

export const DashboardBriefcase = ({ dashboard, scene, onClose }: DashboardBriefcaseProps) => {
  const { name, tiles = [] } = dashboard
  const databaseName = useInsightScope().catalog?.databaseName
  const handleExportBriefcase = async (options: BriefcaseExportOptions) => {
    const session = await awaitInsight()
    const visuals = listShownTiles(session.draft.tiles ?? [], session)
    return exportBriefcase(visuals, session.crossFilters, options, scene)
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
