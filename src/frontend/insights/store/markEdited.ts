import type { InsightRecord } from '@/shared/insights/insightRecord'
import { isSameData } from '@/shared/isSameData'
import type { InsightSession } from './insightSession'

type EditedDraft = Pick<InsightSession, 'draft' | 'dirty' | 'untouched'>

/** The user's next draft. Edits that were taken back leave nothing to save. */
export const markEdited = ({ draft, dirty, untouched }: EditedDraft, edited: InsightRecord): EditedDraft => {
  const before = untouched ?? { draft, dirty }
  return isSameData(edited, before.draft)
    ? { draft: edited, dirty: before.dirty, untouched: null }
    : { draft: edited, dirty: true, untouched: before }
}
