import type { RefObject } from 'react'
import type { VisualExportHandle } from '@/frontend/insights/charts/visualExportHandle'
import { hasOwnRows } from '@/frontend/insights/drafts/hasOwnRows'
import type { ExportScene } from '@/frontend/insights/exports/exportLook'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { describeSource } from '@/frontend/insights/studio/source/describeSource'
import { getEffectiveXLevels, getPivotShelves } from '@/shared/insights/engine/shelf/effectiveLevels'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { BriefcaseExportModal } from './BriefcaseExportModal'
import { type BriefcaseExportOptions, exportBriefcase, withMapPicture } from './exportBriefcase'
import type { BriefcaseTileInput } from './tileInput'

interface StudioBriefcaseProps {
  draft: InsightRecord
  handle: RefObject<VisualExportHandle | null>
  scene: ExportScene
  onClose: () => void
}

const isSelectable = ({ visualType, encoding }: InsightRecord): boolean =>
  visualType === 'decomp' ||
  (visualType === 'pivot_grid' ? getPivotShelves(encoding).rows : getEffectiveXLevels(encoding)).length > 0

/** The insight as a report of one tile. */
export const StudioBriefcase = ({ draft, handle, scene, onClose }: StudioBriefcaseProps) => {
  const handleExportBriefcase = async (options: BriefcaseExportOptions) => {
    const { dataset, classifiedFields, scorecardSources } = useInsightsStore.getState()
    const input: BriefcaseTileInput = {
      ...draft,
      frame: { id: draft.id || 'insight-tile', title: options.title, colSpan: 12, rowSpan: 2, heightPx: 460 },
      visualType: draft.visualType === 'dashboard' ? 'bar' : draft.visualType,
      rows: dataset?.rows ?? [],
      rowsTruncated: dataset?.truncated,
      classifiedFields,
      scorecardSources,
    }
    return exportBriefcase([await withMapPicture(input, handle.current)], options, scene)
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
