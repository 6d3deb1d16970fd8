/*
 * Checks what the user is told and asked around saving and importing a project, and which
 * connection state an import ends in. Two builders supply complete results, of which each case
 * overrides only what it is about. The flows run against the real workbench store, with
 * startWorkbench setting up each scenario; questions are answered from the test while the asking
 * promise is still pending.
 */
import { expect, test, vi } from 'vitest'
import { profileOf, startWorkbench, toastTexts } from '@/frontend/state/testing/testWorkbench'
import { useQuestions } from '@/frontend/ui/overlay/confirm'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ProjectSummaryCounts } from '@/shared/projects/projectExport'
import type { ProjectImportResult } from '@/shared/projects/projectImport'
import { askBeforeImport, askWhoseVersion, handleProjectImported, handleProjectSaved } from './projectFlows'

/**
 * Starts from zero everywhere, so a text names only what a test has set; the overrides are spread
 * last in order to win.
 */
const countsOf = (counts: Partial<ProjectSummaryCounts> = {}): ProjectSummaryCounts => ({
  connections: 0,
  savedQueries: 0,
  wizardQueries: 0,
  insights: 0,
  dashboards: 0,
  worksheets: 0,
  favorites: 0,
  tableViewPrefs: 0,
  localFileConnections: 0,
  ...counts,
})

/**
 * A successful import of one connection that is also the primary one and lacks nothing. The type
 * keeps "ok" out of the overrides, so the result stays a success.
 */
const importOf = (
  profile: ConnectionProfile,
  more: Partial<Omit<ProjectImportResult, 'ok'>> = {},
): ProjectImportResult => ({
  ok: true,
  importedConnectionIds: [profile.id],
  primaryConnectionId: profile.id,
  connections: [profile],
  summaryCounts: countsOf(),
  remappedFavoritesByConnection: {},
  remappedTableViewPrefs: [],
  connectionsRequiringCredentials: [],
  connectionsMissingFiles: [],
  ...more,
})

// Zero counts leave no empty brackets behind. In the second case one dashboard is counted, yet the
// expected text passes over it.
test.each([
  [{}, 'Saved "a.omproj"'],
  [
    { connections: 1, insights: 3, dashboards: 1, worksheets: 2 },
    'Saved "a.omproj" (1 connection, 3 insights, 2 worksheets)',
  ],
])('a saved project with %o is told as %s', (counts, text) => {
  startWorkbench()
  handleProjectSaved({
    ok: true,
    filePath: '/data/a.omproj',
    fileName: 'a.omproj',
    bytesWritten: 1,
    summaryCounts: countsOf(counts),
    contentHash: '',
    damagedWorksheets: [],
  })
  expect(toastTexts()).toEqual([text])
})

test('an imported project opens its connection, and without a live one what it saved', async () => {
  const profile = profileOf('a')
  const get = startWorkbench()
  await handleProjectImported(importOf(profile, { summaryCounts: countsOf({ savedQueries: 1 }) }))
  expect(get()).toMatchObject({ activeConnectionId: 'a', connectionMode: 'connected' })
  expect(toastTexts()).toEqual(['Imported 1 query'])

  // Neither profile can be connected as it is, so each is opened offline: it becomes the active
  // connection, with a mode that tells what is lacking and no catalog.
  for (const [result, mode] of [
    [importOf({ ...profile, type: 'postgres' }, { connectionsRequiringCredentials: ['a'] }), 'needs_auth'],
    [importOf(profile, { connectionsMissingFiles: ['a'] }), 'missing_file'],
  ] as const) {
    startWorkbench()
    await handleProjectImported(result)
    expect(get()).toMatchObject({ activeConnectionId: 'a', connectionMode: mode, catalog: null })
  }

  // Here nothing is reported as lacking beforehand; the failed attempt to connect itself leads to
  // the offline state. The single toast still tells of the import, with no counts to name.
  startWorkbench({ connections: { connect: () => ({ ok: false, error: 'unable to open database file' }) } })
  await handleProjectImported(importOf(profile))
  expect(get()).toMatchObject({ activeConnectionId: 'a', connectionMode: 'missing_file' })
  expect(toastTexts()).toEqual(['Project imported'])
})

test('unsaved work is asked about before the import, and not again after it', async () => {
  const get = startWorkbench()
  await get().connectToProfile('b')
  const [table] = get().catalog?.tables ?? []
  if (table) get().selectTable(table)
  get().setTableTabDirty('Customers', true)

  // Not awaited yet, as the promise settles only when the prompt is answered. The call runs
  // synchronously as far as the question, so the next line finds it open.
  const stays = askBeforeImport([])
  get().dismissPendingTabClose()
  expect(await stays).toBe(false)

  const goesOn = askBeforeImport([])
  get().confirmDiscardAndCloseTabs()
  expect(await goesOn).toBe(true)
  // The import may still fail: until it has succeeded, the work is there.
  expect(get().workspaceTabs.map(({ kind }) => kind)).toContain('table')
  // The discard was agreed to above, so the dirty tab must go without a second prompt.
  await handleProjectImported(importOf(profileOf('a')))
  expect(get()).toMatchObject({ activeConnectionId: 'a', pendingTabClosePrompt: null })
})

// Three answers, three distinct results: keeping gives the ids, taking the project's gives an
// empty list, and cancelling gives null.
test.each([
  [true, ['q', 'i']],
  ['other' as const, []],
  [false, null],
])('whose versions stay in a merge is asked: %s', async (given, kept) => {
  const asked = askWhoseVersion([
    { id: 'q', name: 'Report' },
    { id: 'i', name: 'Sales' },
  ])
  // The question has to be in the store before it can be answered.
  await vi.waitFor(() => expect(useQuestions.getState()).toHaveLength(1))
  expect(useQuestions.getState()[0]?.text).toContain('holds "Report", "Sales" too')
  useQuestions.getState()[0]?.answer(given)
  expect(await asked).toEqual(kept)
})
