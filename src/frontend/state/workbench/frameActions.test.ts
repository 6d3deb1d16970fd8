/*
 * Runs the workbench store against a test back end and checks toasts, the start, the change of
 * views and the export dialog. Most expectations match the whole list of toasts or tabs, so an
 * extra entry fails them as well.
 */
import { expect, test } from 'vitest'
import { openSessionOf, startWorkbench, titleInFront } from '@/frontend/state/testing/testWorkbench'
import { useToasts } from '@/frontend/ui/overlay/toast'

test('one message at a time, longer where it offers an action', () => {
  const workbench = startWorkbench()
  workbench().showToast('No route to host', 'error')
  expect(useToasts.getState()).toMatchObject([{ tone: 'error', duration: 3600 }])
  workbench().showToast('Saved', 'success', { label: 'Show', onClick: () => {} })
  expect(useToasts.getState()).toMatchObject([{ text: 'Saved', duration: 6500, action: { label: 'Show' } }])
  // The message has 9 + 20 × 13 = 269 characters, and 13,450 is 50 for each. Only its first line
  // becomes the text.
  workbench().showToast(`Refused.\n${'Long advice. '.repeat(20)}`, 'error')
  expect(useToasts.getState()).toMatchObject([{ text: 'Refused.', duration: 13_450 }])
})

test('a transaction that outlived its page is told at the start and on its connection', async () => {
  const workbench = startWorkbench({ connections: { listSessions: () => [openSessionOf('a')] } })
  await workbench().bootstrap()
  expect(useToasts.getState()).toMatchObject([{ text: 'A transaction is still open on Profile a.' }])
  for (const [id, detail] of [
    ['a', expect.stringMatching(/still open here/)],
    ['b', ''],
  ] as const) {
    // Both connects run in the same workbench while the session on a stays open, so b must not
    // mention it.
    await workbench().connectToProfile(id)
    expect(useToasts.getState()).toMatchObject([{ text: `Connected to ${id}`, detail }])
  }
})

test('a SQL text without a tab gets one when the SQL view is asked for', async () => {
  const workbench = startWorkbench()
  // Without a connection this adds no tab: the overview stays the only one.
  workbench().setActiveView('sql')
  expect(workbench().workspaceTabs).toHaveLength(1)
  await workbench().connectToProfile('a')
  // The view now gets a tab for the SQL text that is already there. A single entry in sqlTabs
  // shows that no second text was made.
  workbench().setActiveView('sql')
  expect(workbench().workspaceTabs).toMatchObject([{ kind: 'overview' }, { kind: 'sql', sqlTabId: 'tab-1' }])
  expect(workbench().sqlTabs).toHaveLength(1)
})

test('what an earlier export held is not taken into the next', () => {
  const workbench = startWorkbench()
  workbench().openExportModal({ connectionId: 'a', sql: 'SELECT 1', columns: [], rows: [], totalRowCount: 1 })
  // Leaves out sql on purpose. With toEqual, a SELECT 1 left from the first export would fail the
  // test.
  const next = { connectionId: 'b', columns: [], rows: [], totalRowCount: 0 }
  workbench().openExportModal(next)
  expect(workbench().exportModal).toEqual({ open: true, ...next })
})

test('without a connection, no view is shown under the tab of another', () => {
  const workbench = startWorkbench()
  workbench().openFederationSandbox()
  // The sandbox gives the wizard a place without a connection. Going back to the explorer must
  // then bring the overview to the front, not leave the wizard's tab there.
  workbench().setActiveView('wizard')
  expect(titleInFront()).toBe('New_Query')
  workbench().setActiveView('explorer')
  expect(titleInFront()).toBe('Overview')
})
