import type { VisualContext } from '@/frontend/insights/visuals/visual'
import { titleOfShelves } from '@/shared/insights/engine/shelf/titleOfShelves'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightVisualType } from '@/shared/insights/visualType'
import { isSameData } from '@/shared/isSameData'
import { withoutAbsent } from '@/shared/storedValues'
import { isNamedByShelves, nameByShelves } from './nameByShelves'
import { switchVisualType } from './switchVisualType'

/** The user's own draft, and what a switch to another visual has made of it. */
export interface TriedVisual {
  own: InsightRecord
  adapted: InsightRecord
}

/** Restores the user's own values, except where the adapted ones have been edited since. */
const takeBack = <Part extends object>(now: Part, adapted: Part, own: Part): Part => {
  const restored = { ...now }
  for (const member in { ...adapted, ...own })
    if (isSameData(now[member], adapted[member])) restored[member] = own[member]
  return withoutAbsent(restored)
}

/** Undoes the change from `own` to `adapted`, but keeps what the user has edited since. */
export const undoChange = (draft: InsightRecord, { own, adapted }: TriedVisual): InsightRecord => ({
  ...takeBack(draft, adapted, own),
  encoding: takeBack(draft.encoding, adapted.encoding, own.encoding),
  // A map may have been moved since.
  ...(draft.mapConfig &&
    adapted.mapConfig &&
    own.mapConfig && { mapConfig: takeBack(draft.mapConfig, adapted.mapConfig, own.mapConfig) }),
})

const takeBackVisual = (draft: InsightRecord, tried: TriedVisual): InsightRecord => {
  const own = undoChange(draft, tried)
  // Some fields may have been changed in the other visual, so an automatic name is made anew.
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
