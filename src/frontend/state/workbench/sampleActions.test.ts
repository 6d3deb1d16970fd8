/*
 * Drives the sample actions through the workbench store, with stubs in place of the calls that
 * open, reset and preview data. The cases follow what opening a sample does to the SQL tabs, the
 * canvas and the messages, what a failure leaves untouched, and which open tables are read again
 * after a reset.
 */
import { expect, test } from 'vitest'
import { resultOf } from '@/frontend/state/testing/testQueries'
import {
  catalogOf,
  profileOf,
  startWorkbench,
  tableOf,
  toastTexts,
} from '@/frontend/state/testing/testWorkbench'
import { salesCatalog } from '@/shared/designer/testing/salesCatalog'
import type { SamplePackSummary } from '@/shared/samples/samplePackSummary'
import { INITIAL_SQL_TAB, type SqlTab } from './sql/sqlTab'
import { useWorkbenchStore } from './workbenchStore'

/**
 * Launching a sample reads just the name from this summary. The tables come from the catalog in
 * openedBank.
 */
const bank: SamplePackSummary = {
  id: 'bank',
  slug: 'bank',
  connectionId: 'sample-bank',
  name: 'Meridian Bank',
  industry: 'Finance',
  tagline: '',
  description: '',
  category: 'finance-risk-people',
  iconKey: 'landmark',
  visualTags: [],
  tableNames: ['Accounts'],
  tableCount: 1,
  viewCount: 0,
  queryCount: 0,
  insightCount: 0,
  hasDashboard: false,
  hasWorksheet: false,
  featured: false,
  featuredOrder: 0,
  status: 'ready',
  dbFileName: 'bank.db',
}

/**
 * The profile takes the name that the toast shows, and the time has one decimal, so it appears
 * there unchanged.
 */
const openedBank = {
  profile: { ...profileOf('sample-bank'), name: 'Meridian Bank' },
  catalog: catalogOf('sample-bank', ['Accounts']),
  summary: bank,
  elapsedMs: 812.4,
}

/**
 * The title is the pack name with its space turned into an underscore, and the text reads from the
 * first table of the catalog.
 */
const starter = { title: 'Meridian_Bank_Query', sql: 'SELECT *\nFROM Accounts\nLIMIT 100;' }

// Each case lays its change over the untouched first tab. One expected tab means that the starter
// has replaced the content of tab-1 under the same id; two mean that tab-1 was kept and the
// starter was added behind it.
test.each<[string, Partial<SqlTab>, Partial<SqlTab>[]]>([
  ['is filled while untouched', {}, [{ id: 'tab-1', ...starter }]],
  ['keeps unsaved text', { dirty: true, sql: 'my work' }, [{ id: 'tab-1', sql: 'my work' }, starter]],
  [
    'keeps a saved query',
    { savedQueryId: 'q', sql: 'saved' },
    [{ id: 'tab-1', savedQueryId: 'q', sql: 'saved' }, starter],
  ],
  [
    'keeps its own connection',
    { connectionId: 'federation:1', sql: 'joined' },
    [{ id: 'tab-1', connectionId: 'federation:1', sql: 'joined' }, starter],
  ],
])('the first SQL tab %s when a sample opens', async (_, change, expected) => {
  const workbench = startWorkbench({ samples: { open: () => openedBank } })
  // The sample library is open at first, so that the case can see it close.
  useWorkbenchStore.setState({ sqlTabs: [{ ...INITIAL_SQL_TAB, ...change }], sampleLibraryOpen: true })
  await workbench().launchSamplePack('bank')
  const { sqlTabs, activeSqlTabId } = workbench()
  expect(sqlTabs).toMatchObject(expected)
  // Wherever the starter ends up, its tab has to be the active one.
  expect(sqlTabs.find(({ id }) => id === activeSqlTabId)).toMatchObject(starter)
  expect(workbench()).toMatchObject({ activeConnectionId: 'sample-bank', sampleLibraryOpen: false })
  expect(toastTexts()).toEqual(['Opened Meridian Bank (812.4ms)'])
})

test('a sample begins with an empty canvas, not with that of the company before it', async () => {
  const workbench = startWorkbench({
    connections: { connect: () => ({ ok: true, catalog: salesCatalog() }) },
    samples: { open: () => openedBank },
  })
  // The company before the sample brings the sales catalog, so the canvas has had a chance to be
  // filled before the bank opens.
  await workbench().connectToProfile('a')
  await workbench().launchSamplePack('bank')
  expect(workbench()).toMatchObject({ wizardTitle: 'New_Query', wizardIr: { tables: [] }, wizardSql: '' })
})

test('the starter stands beside the texts that keep their tabs', async () => {
  const workbench = startWorkbench({ samples: { open: () => openedBank } })
  // 'Mine' puts an SQL tab into the workspace. The starter therefore gets a workspace tab too,
  // which it doesn't need while it is the only SQL text.
  workbench().updateSqlTabContent(workbench().createSqlTab('Mine'), 'my work')
  await workbench().launchSamplePack('bank')
  expect(workbench().workspaceTabs.map(({ title }) => title)).toEqual(['Overview', 'Mine', starter.title])
})

test('a sample that fails to open leaves the workspace alone', async () => {
  const workbench = startWorkbench({
    samples: {
      open: () => {
        throw new Error('Unknown sample pack "x".')
      },
    },
  })
  // There must be a workspace to lose: the failed launch has to leave connection 'a' active and
  // take back the loading flag.
  await workbench().connectToProfile('a')
  await workbench().launchSamplePack('x')
  expect(workbench()).toMatchObject({ activeConnectionId: 'a', catalogLoading: false })
  expect(toastTexts()).toEqual(['Unknown sample pack "x".'])
})

test('after a reset open tables read their rows anew, but keep unsaved edits', async () => {
  const previewed: string[] = []
  const workbench = startWorkbench({
    samples: { open: () => openedBank, reset: () => openedBank },
    schema: {
      previewTable: ({ tableName }) => {
        previewed.push(tableName)
        return resultOf({ connectionId: 'sample-bank', sql: tableName })
      },
    },
  })
  await workbench().launchSamplePack('bank')
  // 'Accounts' is opened last and so is the table in view when the reset comes.
  for (const name of ['Edited', 'Behind', 'Accounts']) await workbench().openTableGrid(tableOf(name))
  // A draft row is enough to count as unsaved, even without edited cells.
  workbench().setUnsavedRowChanges('Edited', { cellEdits: [], draftRow: { id: { mode: 'null' } } })
  // Forgets the reads that opening the tables caused, so the list holds just those that follow the
  // reset.
  previewed.length = 0
  await workbench().resetSamplePack('bank')
  // The table in view is read at once. 'Behind' is read when its tab is activated below, and
  // 'Edited' isn't read at all, since new rows would cost the user the draft.
  expect(previewed).toEqual(['Accounts'])
  for (const { id } of workbench().workspaceTabs) workbench().activateWorkspaceTab(id)
  expect(previewed).toEqual(['Accounts', 'Behind'])
})
