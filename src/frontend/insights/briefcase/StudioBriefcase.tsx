import { awaitInsight } from '@/frontend/insights/exports/awaitInsight'
import type { ExportScene } from '@/frontend/insights/exports/exportLook'
import { showInsight } from '@/frontend/insights/exports/shownVisual'
import { describeSource } from '@/frontend/insights/studio/source/describeSource'
import { getEffectiveXLevels, getPivotShelves } from '@/shared/insights/engine/shelf/effectiveLevels'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { hasOwnRows } from '@/shared/insights/source/hasOwnRows'
import { BriefcaseExportModal } from './BriefcaseExportModal'
import { type BriefcaseExportOptions, exportBriefcase } from './exportBriefcase'

interface StudioBriefcaseProps {
  draft: InsightRecord
  scene: ExportScene
  onClose: () => void
}

const isSelectable = ({ visualType, encoding }: InsightRecord): boolean =>
  visualType === 'decomp' ||
  (visualType === 'pivot_grid' ? getPivotShelves(encoding).rows : getEffectiveXLevels(encoding)).length > 0

/** The insight as a report of one tile. */
export const StudioBriefcase = ({ draft, scene, onClose }: StudioBriefcaseProps) => {
  const handleExportBriefcase = async (options: BriefcaseExportOptions) => {
    const session = await awaitInsight()
    const visual = showInsight(session.draft, session, options.title)
    return exportBriefcase([visual], [], options, scene)
  }
  return (
    <BriefcaseExportModal
      defaultTitle={draft.name.trim() || 'Insight Report'}
      defaultSubtitle={hasOwnRows(draft.source) ? describeSource(draft.source) : ''}
      tileCount={1}
      hasSlicers={isSelectable(draft)}
      hasActiveBackground={scene.background.active}
      onExport={handleExportBriefcase}
      onClose={onClose}
    />
  )
}
