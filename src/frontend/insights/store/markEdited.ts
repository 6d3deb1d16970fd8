import { getMapContent, type VisualSettings } from '@/frontend/insights/visuals/visualPatch'
import { byOrder } from '@/shared/insights/dashboard/grid'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { isSameData } from '@/shared/isSameData'
import type { InsightSession } from './insightSession'

type EditedDraft = Pick<InsightSession, 'draft' | 'dirty' | 'untouched'>

const withoutMapView = <Settings extends VisualSettings>(settings: Settings): Settings => ({
  ...settings,
  mapConfig: getMapContent(settings),
})

/** Maps may be moved at any time, which is no edit. Tiles have their order in their layout, not by their list. */
const getContent = (draft: InsightRecord): InsightRecord => ({
  ...withoutMapView(draft),
  tiles: draft.tiles?.map(withoutMapView).sort(byOrder),
})

/** The user's next draft. Edits that were taken back leave nothing to save. */
export const markEdited = ({ draft, dirty, untouched }: EditedDraft, edited: InsightRecord): EditedDraft => {
  const before = untouched ?? { draft, dirty }
  return isSameData(getContent(edited), getContent(before.draft))
    ? { draft: edited, dirty: before.dirty, untouched: null }
    : { draft: edited, dirty: true, untouched: before }
}

/** A change that is no edit of the user's: taking the edits back doesn't undo it. */
export const changeUnedited = (
  { draft, untouched, sent }: Pick<InsightSession, 'draft' | 'untouched' | 'sent'>,
  change: (draft: InsightRecord) => InsightRecord,
): Pick<InsightSession, 'draft' | 'untouched' | 'sent'> => ({
  draft: change(draft),
  untouched: untouched && { ...untouched, draft: change(untouched.draft) },
  sent: sent && change(sent),
})
