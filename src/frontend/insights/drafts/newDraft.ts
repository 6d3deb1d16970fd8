/*
 * Builds an unsaved insight record from the caller's content and defaults.
 */
import type { InsightRecord } from '@/shared/insights/insightRecord'

type Content = Pick<InsightRecord, 'connectionId' | 'name' | 'visualType' | 'source'> & Partial<InsightRecord>

/** An insight that isn't saved yet. */
export const newDraft = (content: Content): InsightRecord => {
  // Read once, so both timestamps match. Content is spread last and may override any default.
  const now = new Date().toISOString()
  return {
    id: `draft-${crypto.randomUUID()}`,
    schemaVersion: 1,
    encoding: { y: [] },
    filters: [],
    createdAt: now,
    updatedAt: now,
    ...content,
  }
}
