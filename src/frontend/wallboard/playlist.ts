import type { InsightRecord } from '@/shared/insights/insightRecord'

/** Holds no record: that is looked up when the item is shown. */
export interface WallboardPlaylistItem {
  id: string
  name: string
  kind: 'dashboard' | 'insight'
}

const toPlaylistItem = ({ id, name, visualType }: InsightRecord): WallboardPlaylistItem => ({
  id,
  name,
  kind: visualType === 'dashboard' ? 'dashboard' : 'insight',
})

/** Dashboards first. */
export const offerPlaylistItems = (saved: InsightRecord[]): WallboardPlaylistItem[] => {
  const items = saved.map(toPlaylistItem)
  return [
    ...items.filter(({ kind }) => kind === 'dashboard'),
    ...items.filter(({ kind }) => kind === 'insight'),
  ]
}

/** What the last run played, else the insight in front, else the first on offer. */
export const preselectIds = (
  offeredIds: string[],
  lastIds: string[],
  activeInsightId: string | null,
): string[] => {
  const played = lastIds.filter((id) => offeredIds.includes(id))
  if (played.length > 0) return played
  return activeInsightId && offeredIds.includes(activeInsightId) ? [activeInsightId] : offeredIds.slice(0, 1)
}

/** The items that the user has ticked, and the items that were offered. */
export interface Ticks {
  offeredIds: string[]
  ids: string[]
}

/** Ticks hold as long as the same items are on offer, however often their list is read again. */
export const keepTicks = (ticks: Ticks | undefined, offeredIds: string[]): string[] | undefined =>
  ticks?.offeredIds.length === offeredIds.length && offeredIds.every((id) => ticks.offeredIds.includes(id))
    ? ticks.ids
    : undefined

/** A playlist goes round. */
export const advancePlaylistIndex = (currentIndex: number, length: number, delta: number): number =>
  length < 2 ? 0 : (((currentIndex + delta) % length) + length) % length

export const reorderPlaylistItems = <Item>(items: Item[], fromIndex: number, toIndex: number): Item[] => {
  const item = items[fromIndex]
  if (item === undefined || items[toIndex] === undefined) return [...items]
  return items.toSpliced(fromIndex, 1).toSpliced(toIndex, 0, item)
}
