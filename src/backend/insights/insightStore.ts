import { randomUUID } from 'node:crypto'
import { JsonList } from '@/backend/stores/jsonList'
import { newestFirst } from '@/backend/stores/newestFirst'
import type { InsightRecord, InsightRecordInput } from '@/shared/insights/insightRecord'
import { buildInsightRecord } from './buildInsightRecord'
import { normalizeInsightRecord } from './normalizeInsightRecord'

/** The saved insights and dashboards of all connections. */
export class InsightStore {
  private readonly insights = new JsonList<InsightRecord>('saved-insights.json', (entries) =>
    entries.flatMap((entry) => normalizeInsightRecord(entry) ?? []),
  )

  /** The most recently saved first. */
  list(connectionId: string): InsightRecord[] {
    const ofConnection = this.insights.read().filter((insight) => insight.connectionId === connectionId)
    return newestFirst(ofConnection, ({ updatedAt }) => updatedAt)
  }

  get(id: string): InsightRecord | null {
    return this.insights.get(id)
  }

  /** Creates an insight, under the given id if there is one, or replaces the one with that id. */
  save(input: InsightRecordInput): InsightRecord {
    const id = input.id || randomUUID()
    return this.insights.put(id, (stored) => buildInsightRecord(id, input, stored))
  }

  /** Null for a blank name and for an unknown id. */
  rename(id: string, name: string): InsightRecord | null {
    const newName = name.trim()
    if (!newName) return null
    const updatedAt = new Date().toISOString()
    return this.insights.change(id, (insight) => ({ ...insight, name: newName, updatedAt }))
  }

  /** Null for an unknown id. */
  duplicate(id: string): InsightRecord | null {
    const insight = this.insights.get(id)
    if (!insight) return null
    const now = new Date().toISOString()
    const copyId = randomUUID()
    return this.insights.put(copyId, () => ({
      ...insight,
      id: copyId,
      name: `${insight.name} (Copy)`,
      createdAt: now,
      updatedAt: now,
    }))
  }

  delete(id: string): boolean {
    return this.insights.remove((insight) => insight.id === id) > 0
  }

  /** Answers how many insights went. */
  deleteByConnection(connectionId: string): number {
    return this.insights.remove((insight) => insight.connectionId === connectionId)
  }
}
