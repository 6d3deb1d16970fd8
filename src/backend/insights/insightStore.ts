import { randomUUID } from 'node:crypto'
import { ConnectionItemStore } from '@/backend/stores/connectionItemStore'
import { JsonList } from '@/backend/stores/jsonList'
import { countDownFromNow } from '@/backend/stores/newestFirst'
import type { InsightRecord, InsightRecordInput } from '@/shared/insights/insightRecord'
import { withoutAbsent } from '@/shared/storedValues'
import { buildInsightRecord } from './buildInsightRecord'
import { normalizeInsightRecord } from './normalizeInsightRecord'

const FILE_NAME = 'saved-insights.json'

const summarize = (insight: InsightRecord) => {
  const { id, connectionId, name, visualType, background, dashboardConfig, createdAt, updatedAt } = insight
  return { id, connectionId, name, visualType, background, dashboardConfig, createdAt, updatedAt }
}

/** The saved insights and dashboards of all connections. */
export class InsightStore extends ConnectionItemStore<InsightRecord, ReturnType<typeof summarize>> {
  constructor() {
    const readEntries = (entries: unknown[]) =>
      entries.flatMap((entry) => normalizeInsightRecord(entry) ?? [])
    super(new JsonList(FILE_NAME, readEntries), summarize)
  }

  /** Creates an insight, under the given id if there is one, or replaces the one with that id. */
  save(input: InsightRecordInput): InsightRecord {
    const id = input.id || randomUUID()
    return this.items.put(id, (stored) => buildInsightRecord(id, input, stored))
  }

  /** They are listed in the order given. */
  saveAll(inputs: readonly (InsightRecordInput & { id: string })[]): void {
    const nextTime = countDownFromNow()
    this.items.putAll(inputs, (input, stored) => buildInsightRecord(input.id, input, stored, nextTime()))
  }

  /** Null for an unknown id. */
  duplicate(id: string): InsightRecord | null {
    const insight = this.get(id)
    if (!insight) return null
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
