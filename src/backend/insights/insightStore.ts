/*
 * Keeps insights in a JSON file, on top of the store that items of a connection share. This class
 * supplies what is particular to insights: how entries are read, summarized and built for a save.
 * It adds the making of copies.
 */
import { randomUUID } from 'node:crypto'
import { ConnectionItemStore } from '@/backend/stores/connectionItemStore'
import { JsonList } from '@/backend/stores/jsonList'
import type { InsightRecord, InsightRecordInput } from '@/shared/insights/insightRecord'
import { withoutAbsent } from '@/shared/storedValues'
import { buildInsightRecord } from './buildInsightRecord'
import { normalizeInsightRecord } from './normalizeInsightRecord'

const FILE_NAME = 'saved-insights.json'

/**
 * Its return type is also the summary type of the store, so a member added here shows up there.
 * Source, encoding, filters and tiles are left out.
 */
const summarize = (insight: InsightRecord) => {
  const { id, connectionId, name, visualType, background, dashboardConfig, createdAt, updatedAt } = insight
  return { id, connectionId, name, visualType, background, dashboardConfig, createdAt, updatedAt }
}

/** The saved insights and dashboards of all connections. */
export class InsightStore extends ConnectionItemStore<
  InsightRecord,
  ReturnType<typeof summarize>,
  InsightRecordInput
> {
  constructor() {
    // An entry that can't be a record becomes an empty list, which flatMap drops, so one bad entry
    // doesn't cost the others.
    const readEntries = (entries: unknown[]) =>
      entries.flatMap((entry) => normalizeInsightRecord(entry) ?? [])
    super(new JsonList(FILE_NAME, readEntries), summarize, buildInsightRecord)
  }

  /** Null for an unknown id. */
  duplicate(id: string): InsightRecord | null {
    const insight = this.get(id)
    if (!insight) return null
    // Read once, so that both times of the copy are equal.
    const now = new Date().toISOString()
    const copyId = randomUUID()
    return this.items.put(copyId, () =>
      withoutAbsent({
        ...insight,
        id: copyId,
        name: `${insight.name} (Copy)`,
        // Other data refers to a tile by its id, so the copy needs new ones.
        tiles: insight.tiles?.map((tile) => ({ ...tile, id: `tile-${randomUUID()}` })),
        createdAt: now,
        updatedAt: now,
      }),
    )
  }
}
