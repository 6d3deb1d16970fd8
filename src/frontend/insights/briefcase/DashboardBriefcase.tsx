/*
 * Fills the export dialog for a dashboard. The titles and the count come from the record passed
 * in, but the visuals are listed from the loaded session on export.
 */
import { listShownTiles } from '@/frontend/insights/exports/shownVisual'
import { useInsightScope } from '@/frontend/insights/insightScope'
import { countOf } from '@/shared/counts'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { type BriefcaseDialogProps, BriefcaseExportModal } from './BriefcaseExportModal'

export const DashboardBriefcase = ({
  dashboard: { name, tiles = [] },
  ...dialog
}: BriefcaseDialogProps & { dashboard: InsightRecord }) => {
  // Without a known database name the subtitle starts empty instead of showing the tile count
  // alone.
  const databaseName = useInsightScope().catalog?.databaseName
  return (
    <BriefcaseExportModal
      {...dialog}
      defaultTitle={name.trim() || 'Executive Dashboard'}
      defaultSubtitle={databaseName ? `${countOf(tiles.length, 'Tile')} · ${databaseName}` : ''}
      tileCount={tiles.length}
      hasSlicers={tiles.length > 0}
      listVisuals={(session) => listShownTiles(session.draft.tiles ?? [], session)}
    />
  )
}
