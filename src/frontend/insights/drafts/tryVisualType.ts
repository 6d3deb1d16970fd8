import type { VisualContext } from '@/frontend/insights/visuals/visual'
import { titleOfShelves } from '@/shared/insights/engine/shelf/titleOfShelves'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightVisualType } from '@/shared/insights/visualType'
import { isSameData } from '@/shared/isSameData'
import { withoutAbsent } from '@/shared/storedValues'
import { isNamedByShelves, nameByShelves } from './nameByShelves'
import { switchVisualType } from './switchVisualType'

/** What a switch to another visual has made of the user's own draft. */
export interface TriedVisual {
  own: InsightRecord
  adapted: InsightRecord
}

/** What is still as it was adapted becomes the user's own again. */
const takeBack = <Part extends object>(now: Part, adapted: Part, own: Part): Part => {
  const restored = { ...now }
  for (const member in { ...adapted, ...own })
    if (isSameData(now[member], adapted[member])) restored[member] = own[member]
  return withoutAbsent(restored)
}

/** The draft without the change that made `adapted` of `own`. What the user has edited since stays. */
export const undoChange = (draft: InsightRecord, { own, adapted }: TriedVisual): InsightRecord => ({
  ...takeBack(draft, adapted, own),
  encoding: takeBack(draft.encoding, adapted.encoding, own.encoding),
})

const takeBackVisual = (draft: InsightRecord, tried: TriedVisual): InsightRecord => {
  const own = undoChange(draft, tried)
  // Fields that were changed meanwhile stay, under the name of the visual that is left.
  const followsShelves = isNamedByShelves(tried.own) && isNamedByShelves(draft)
  return followsShelves ? { ...own, name: titleOfShelves(own) } : own
}

/** Each visual is made from the user's own shelves and settings, not from what the one before needed. */
export const tryVisualType = (
  draft: InsightRecord,
  tried: TriedVisual | null,
  visualType: InsightVisualType,
  context: VisualContext,
): { draft: InsightRecord; tried: TriedVisual | null } => {
  const own = tried ? takeBackVisual(draft, tried) : draft
  if (tried && visualType === own.visualType) return { draft: own, tried: null }
  const adapted = nameByShelves(own, switchVisualType(own, visualType, context))
  return { draft: adapted, tried: { own, adapted } }
}
