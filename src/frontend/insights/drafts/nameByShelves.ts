import { titleOfShelves } from '@/shared/insights/engine/shelf/titleOfShelves'
import type { InsightRecord } from '@/shared/insights/insightRecord'

export const isNamedByShelves = (draft: InsightRecord): boolean => draft.name === titleOfShelves(draft)

/** A name that nobody typed follows the fields: "Quantity by Region" doesn't stand above the revenue. */
export const nameByShelves = (before: InsightRecord, after: InsightRecord): InsightRecord =>
  after.name === before.name && isNamedByShelves(before) ? { ...after, name: titleOfShelves(after) } : after
