/*
 * Checks how an insight's tab follows the insights store when the active session key changes. Each
 * test starts with one unsaved draft in one tab, changes only the insights store, and reads the
 * tabs from the workbench store.
 */
import { beforeEach, expect, test } from 'vitest'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { createEmptyInsight } from '@/frontend/insights/store/emptyInsight'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { startWorkbench } from './testWorkbench'
import { useWorkbenchStore } from './workbenchStore'

const insightOf = (id: string, name: string): InsightRecord => ({
  id,
  schemaVersion: 1,
  connectionId: 'a',
  name,
  visualType: 'line',
  source: { kind: 'sql', sql: 'SELECT 1', title: name },
  encoding: { y: [] },
  filters: [],
  createdAt: '',
  updatedAt: '',
})

const draft = insightOf('draft-1', 'Revenue')

beforeEach(() => {
  startWorkbench()
  useInsightsStore.setState({
    activeSessionKey: 'draft-1',
    draft,
    dirty: true,
    activeInsightId: null,
    sessions: {},
  })
  // Set after the insights, so the tests start from exactly this tab, whatever the update above
  // has done to the list.
  useWorkbenchStore.setState({
    activeConnectionId: 'a',
    workspaceTabs: [
      {
        id: 'tab',
        kind: 'insight',
        title: 'Revenue',
        insightTabId: 'draft-1',
        visualHint: 'line',
        dirty: true,
      },
    ],
  })
})

const tabs = () => useWorkbenchStore.getState().workspaceTabs

test("the first save keeps the draft's tab", () => {
  // The key goes from draft-1 to saved-1 and sessions stays empty, so the draft isn't parked
  // anywhere: it is the same insight under a new key. The tab keeps its id and takes the new key,
  // title and mark.
  useInsightsStore.setState({
    activeSessionKey: 'saved-1',
    draft: insightOf('saved-1', 'Revenue 2026'),
    dirty: false,
    activeInsightId: 'saved-1',
  })
  expect(tabs()).toMatchObject([{ id: 'tab', insightTabId: 'saved-1', title: 'Revenue 2026', dirty: false }])
})

test('another insight that is opened over an unsaved one leaves it its tab', () => {
  // The key changes here too, but draft-1 is now parked in sessions, which tells this from a first
  // save. The match covers the length of the list, so no second tab may appear either.
  useInsightsStore.setState({
    activeSessionKey: 'slide-1',
    draft: insightOf('slide-1', 'First slide'),
    dirty: false,
    activeInsightId: 'slide-1',
    sessions: { 'draft-1': { ...createEmptyInsight(), draft, dirty: true } },
  })
  expect(tabs()).toMatchObject([{ id: 'tab', insightTabId: 'draft-1', title: 'Revenue', dirty: true }])
})
