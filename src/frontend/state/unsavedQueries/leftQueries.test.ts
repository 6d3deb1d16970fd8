/*
 * Tests how queries left by an earlier window come back into the workbench. Each test answers
 * listLeft with fixed queries, opens those of connection "a" or types in a tab, and then looks at
 * the tabs or at what collectUnsavedQueries would keep. Together they cover waiting for the
 * connection, the single canvas, and when a text holds on to its link to a saved query.
 */
import { expect, test, vi } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { savedQueryOf } from '@/frontend/state/testing/testQueries'
import { startWorkbench } from '@/frontend/state/testing/testWorkbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { DEFAULT_WIZARD_IR } from '@/shared/designer/defaultWizardIr'
import type { UnsavedQuery } from '@/shared/queries/unsavedQuery'
import { collectUnsavedQueries } from './collectUnsavedQueries'
import { loadLeftQueries, openLeftQueries, useLeftQueries } from './leftQueriesStore'

const ir = { ...DEFAULT_WIZARD_IR, visualSync: 'paused' as const }
/**
 * Three queries belong to "a" and one to "b". Two of those on "a" have a drawing, though the
 * canvas takes only one.
 */
const left: UnsavedQuery[] = [
  { id: 'w:1', title: 'Totals', sql: 'SELECT 1', connectionId: 'a', savedQueryId: 'q' },
  { id: 'w:2', title: 'Drawn', sql: 'SELECT 2', connectionId: 'a', queryGraphIr: ir },
  { id: 'v:2', title: 'Drawn too', sql: 'SELECT 3', connectionId: 'a', queryGraphIr: ir },
  { id: 'w:3', title: 'Elsewhere', sql: 'SELECT 4', connectionId: 'b' },
]

test('left queries open on their connection, as unsaved as they were, and are kept until then', async () => {
  const get = startWorkbench()
  let asksForPassword = false
  // Stands in for a connection attempt that never succeeds by itself. When asksForPassword is set,
  // it leaves the dialog open as a sign-in would.
  const connectToProfile = async () => {
    useWorkbenchStore.setState({ connectModalOpen: asksForPassword })
    return false
  }
  useWorkbenchStore.setState({ connectToProfile })
  const forgotten: string[] = []
  const requests = new RequestTable()
  requests.handle('unsavedQueries', {
    keep: () => {},
    listLeft: () => left,
    forget: (ids) => void forgotten.push(...ids),
  })
  answerPageWith(requests)

  await loadLeftQueries()
  await openLeftQueries('a')
  // The connection did not open and no dialog is waiting, so the queries stay on offer and none is
  // forgotten.
  expect([useLeftQueries.getState(), forgotten]).toEqual([left, []])

  asksForPassword = true
  // Not awaited here, because it finishes only after the dialog has closed.
  const opening = openLeftQueries('a')
  await vi.waitFor(() => expect(get().connectModalOpen).toBe(true))
  // The connection must be active before the dialog closes, since the active id is checked as soon
  // as that happens.
  useWorkbenchStore.setState({ activeConnectionId: 'a' })
  useWorkbenchStore.setState({ connectModalOpen: false })
  await opening
  expect(useLeftQueries.getState().map(({ id }) => id)).toEqual(['w:3'])
  expect(forgotten).toEqual(['w:1', 'w:2', 'v:2'])
  // Texts are collected before the canvas, so "Drawn too", which opened as a text because "Drawn"
  // had taken the canvas, comes second.
  expect(collectUnsavedQueries(get(), 'now')).toMatchObject([
    { title: 'Totals', sql: 'SELECT 1', connectionId: 'a', savedQueryId: 'q' },
    { title: 'Drawn too', sql: 'SELECT 3', connectionId: 'a' },
    { title: 'Drawn', sql: 'SELECT 2', connectionId: 'a', queryGraphIr: ir },
  ])
})

test('a left text is not linked to a saved query that is open already', async () => {
  const get = startWorkbench()
  const requests = new RequestTable()
  requests.handle('unsavedQueries', { keep: () => {}, listLeft: () => left.slice(0, 1), forget: () => {} })
  answerPageWith(requests)
  // With "a" active already, opening the left queries skips the connecting step.
  useWorkbenchStore.setState({ activeConnectionId: 'a' })
  // This tab holds the saved query "q", so the left text with the same link must open without it.
  get().createSqlTab('Totals', 'SELECT 9', { savedQueryId: 'q' })
  await openLeftQueries('a')
  const texts = get().sqlTabs.map(({ sql, savedQueryId }) => [sql, savedQueryId])
  expect(texts).toContainEqual(['SELECT 9', 'q'])
  expect(texts).toContainEqual(['SELECT 1', undefined])
})

test('a left text is saved under its name until its saved query changes', async () => {
  const get = startWorkbench()
  const requests = new RequestTable()
  requests.handle('unsavedQueries', { keep: () => {}, listLeft: () => left.slice(0, 1), forget: () => {} })
  answerPageWith(requests)
  const list = (sql: string) => useWorkbenchStore.setState({ savedQueries: [savedQueryOf('q', { sql })] })
  useWorkbenchStore.setState({ activeConnectionId: 'a' })
  list('SELECT 0')
  // The saved query reads "SELECT 0" at this point, and that becomes the clean text of the
  // reopened tab, whose own text is "SELECT 1".
  await openLeftQueries('a')
  // The same "SELECT 0" keeps the link. "SELECT 2" means the saved query was changed elsewhere,
  // and the tab must let go of it.
  const links = ['SELECT 0', 'SELECT 2'].map((sql) => {
    list(sql)
    return get().sqlTabs.at(-1)?.savedQueryId
  })
  expect(links).toEqual(['q', undefined])
})

test('a text that is typed on at another connection leaves the saved query it was opened from', () => {
  const get = startWorkbench()
  useWorkbenchStore.setState({ activeConnectionId: 'a' })
  const id = get().createSqlTab('Totals', 'SELECT 1', { savedQueryId: 'q' })
  // The steps build on each other: the text is first typed on at "a", where it keeps "q", and then
  // at "b", where it moves to that connection and loses the link.
  const links = ['a', 'b'].map((activeConnectionId) => {
    useWorkbenchStore.setState({ activeConnectionId })
    get().updateSqlTabContent(id, `SELECT '${activeConnectionId}'`)
    return collectUnsavedQueries(get(), 'now').map((kept) => [kept.connectionId, kept.savedQueryId])
  })
  expect(links).toEqual([[['a', 'q']], [['b', undefined]]])
})
