/*
 * Runs the real insights and workbench stores against a stubbed back end and checks that the strip
 * of tabs keeps up with the insights. Some steps go through workbench actions, which open tabs
 * themselves; others call the insights store directly, so that the tab can only come from the
 * subscription between the two. Both stores are shared by the tests and are reset before each one.
 */
import { beforeEach, expect, test } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { answerInsights } from '@/frontend/insights/testing/testInsights'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { tableOf } from '@/frontend/state/testing/testWorkbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

const { getState: insights } = useInsightsStore
const { getState: get } = useWorkbenchStore

const source = (name: string) => ({ kind: 'table' as const, schema: '', tableName: name, fullName: name })
const visualize = (name: string) => get().openInInsights({ source: source(name), table: tableOf(name) })
/**
 * Goes past the workbench actions, so whatever happens to the tabs is the subscription's doing.
 */
const fromStudio = (name: string) => insights().openFromTable('a', tableOf(name), 'sqlite')

const insightTabs = () => get().workspaceTabs.filter((tab) => tab.kind === 'insight')
/** Their titles, with a star where work is unsaved, in brackets the one in front. */
const strip = () =>
  insightTabs()
    .map(({ id, title, dirty }) => `${title}${dirty ? '*' : ''}${id === get().activeTabId ? ' <' : ''}`)
    .join(', ')

// The replies must be in place before the saved insights are loaded, and the connection 'a' is the
// one under which they are loaded.
beforeEach(async () => {
  stubLocalStorage()
  const requests = new RequestTable()
  answerInsights(requests)
  answerPageWith(requests)
  useInsightsStore.setState(useInsightsStore.getInitialState(), true)
  useWorkbenchStore.setState({ ...useWorkbenchStore.getInitialState(), activeConnectionId: 'a' })
  await insights().loadSavedInsights('a')
})

/** A tab with a saved insight of that name. */
const openSaved = async (name: string) => {
  await visualize(name)
  insights().updateDraft({ name })
  await insights().saveDraft()
}

test('the first save keeps the tab, also when another one is in front by then', async () => {
  await visualize('Orders')
  // Not awaited on purpose: the save is still under way when Items comes to the front, so the new
  // key 'saved-1' has to reach a tab in the background.
  const saving = insights().saveDraft()
  await visualize('Items')
  insights().updateDraft({ name: 'My items' })
  await saving
  expect(strip()).toBe('sales by region, My items* <')
  expect(insightTabs()[0]).toMatchObject({ insightTabId: 'saved-1', dirty: false })
})

test('another source takes the tab of a saved insight, which then opens again', async () => {
  await openSaved('Revenue')
  await fromStudio('Items')
  // Revenue was saved and not edited since, so its one tab is reused and now carries the key of
  // the new session.
  expect(insightTabs()).toMatchObject([{ dirty: true, insightTabId: insights().activeSessionKey }])
  const [revenue] = insights().savedInsights
  if (revenue) await get().openSavedInsightInTab(revenue)
  expect(insightTabs()).toMatchObject([{ dirty: true }, { title: 'Revenue', insightTabId: 'saved-1' }])
  expect(insights().draft?.name).toBe('Revenue')
})

test('an insight with unsaved edits keeps its tab when another source is opened', async () => {
  await openSaved('Revenue')
  // This edit is what makes the difference to the test before: with unsaved work the tab is not
  // given away, and the second source gets its own.
  insights().setVisualType('line')
  await fromStudio('Items')
  expect(insightTabs()).toHaveLength(2)
  const [revenue] = insights().savedInsights
  if (revenue) await get().openSavedInsightInTab(revenue)
  // The edited draft comes back, not the saved record, which would lack the line type.
  expect(insights()).toMatchObject({ draft: { name: 'Revenue', visualType: 'line' }, dirty: true })
})

test('the tab of a deleted insight closes, and the one beside it keeps its own', async () => {
  await openSaved('Revenue')
  await openSaved('Costs')
  // Saved ids count up in the order of saving, so 'saved-2' is Costs, the tab in front. Its
  // neighbour must come forward with its own draft.
  await insights().deleteInsight('saved-2')
  expect(strip()).toBe('Revenue <')
  expect(insights().draft?.name).toBe('Revenue')
  await visualize('Items')
  // Now the deleted insight is in the background, and the tab in front must stay.
  await insights().deleteInsight('saved-1')
  expect(insightTabs()).toMatchObject([{ insightTabId: 'ins-tbl:Items' }])
})

test('a pin keeps no tab of a deleted insight', async () => {
  await openSaved('Revenue')
  // Closing after a deletion goes straight to `closeTabs`, which doesn't look at pins.
  get().togglePinWorkspaceTab(get().activeTabId)
  await insights().deleteInsight('saved-1')
  expect(insightTabs()).toEqual([])
})

test('a tab that was opened empty takes the first insight', async () => {
  get().setActiveView('insights')
  // No name has been given yet, so the fallback title shows.
  expect(strip()).toBe('Untitled Insight <')
  await fromStudio('Items')
  expect(insightTabs()).toMatchObject([{ dirty: true, visualHint: insights().draft?.visualType }])
})

test('an insight that is presented over an unsaved one leaves it its tab', async () => {
  await openSaved('Revenue')
  const [revenue] = insights().savedInsights
  // Without this, Revenue would still have a tab and nothing would have to be opened.
  get().closeWorkspaceTab(get().activeTabId)
  await visualize('Items')
  insights().updateDraft({ name: 'My items' })
  // Opened in the insights store alone, with My items unsaved in front: a second tab must appear
  // instead of the first being taken over.
  if (revenue) await insights().openSavedInsight(revenue)
  expect(strip()).toBe('My items*, Revenue <')
})

test('saving while closing saves each tab as itself', async () => {
  await visualize('Orders')
  insights().updateDraft({ name: 'My orders' })
  await visualize('Items')
  insights().updateDraft({ name: 'My items' })
  // My orders is in the background by now, so saving it must not pick up the draft in front.
  get().closeAllWorkspaceTabs()
  await get().confirmSaveAndCloseTabs()
  expect(insightTabs()).toEqual([])
  expect(insights().savedInsights.map(({ name }) => name)).toEqual(['My orders', 'My items'])
})
