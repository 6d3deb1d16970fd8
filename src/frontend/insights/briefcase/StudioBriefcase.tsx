/*
 * Fills the export dialog for a single insight. The visual is built from the loaded session's
 * draft under the title typed in the dialog.
 */
import { showInsight } from '@/frontend/insights/exports/shownVisual'
import { describeSource } from '@/frontend/insights/studio/source/describeSource'
import { getEffectiveXLevels, getPivotShelves } from '@/shared/insights/engine/shelf/effectiveLevels'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { hasOwnRows } from '@/shared/insights/source/hasOwnRows'
import { type BriefcaseDialogProps, BriefcaseExportModal } from './BriefcaseExportModal'

/**
 * Tells whether the visual has marks to filter by. A decomposition always counts; a pivot needs a
 * field on its rows, so columns alone don't suffice; other types need a level on the x shelf.
 */
const isSelectable = ({ visualType, encoding }: InsightRecord): boolean =>
  visualType === 'decomp' ||
  (visualType === 'pivot_grid' ? getPivotShelves(encoding).rows : getEffectiveXLevels(encoding)).length > 0

/** The insight as a report of one tile. */
export const StudioBriefcase = ({ draft, ...dialog }: BriefcaseDialogProps & { draft: InsightRecord }) => (
  <BriefcaseExportModal
    {...dialog}
    defaultTitle={draft.name.trim() || 'Insight Report'}
    defaultSubtitle={hasOwnRows(draft.source) ? describeSource(draft.source) : ''}
    tileCount={1}
    hasSlicers={isSelectable(draft)}
    listVisuals={(session, title) => [showInsight(session.draft, session, title)]}
  />
)
