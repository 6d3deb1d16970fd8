import { titleOfShelves } from '@/shared/insights/engine/shelf/titleOfShelves'
import type { InsightRecord } from '@/shared/insights/insightRecord'

export const isNamedByShelves = (draft: InsightRecord): boolean => draft.name === titleOfShelves(draft)

/** Unless the user has named the insight, its name follows its fields, such as "Quantity by Region". */
export const nameByShelves = (before: InsightRecord, after: InsightRecord): InsightRecord =>
  after.name === before.name && isNamedByShelves(before) ? { ...after, name: titleOfShelves(after) } : after
