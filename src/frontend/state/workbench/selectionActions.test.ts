/*
 * Checks what the workbench brings to the front when an object is selected, the selection is
 * cleared or the role changes. Some tests call `reconcileForRole` directly with hand-made
 * capabilities, while others go through `changeRole`, which also alters the shared role store and
 * so must be undone when the test finishes.
 */
import { expect, onTestFinished, test } from 'vitest'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { changeRole } from '@/frontend/roles/changeRole'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { startQueries } from '@/frontend/state/testing/testQueries'
import { catalogOf, tableOf, titleInFront, toastTexts } from '@/frontend/state/testing/testWorkbench'
import type { CatalogRoutine } from '@/shared/data/schemaCatalog'
import { ROLE_PRESETS } from '@/shared/roles/rolePresets'
import { isTabShown } from './tabs/revealTabs'
import { useWorkbenchStore } from './workbenchStore'

const { getState: get, setState: set } = useWorkbenchStore

/**
 * Each routine is called `total`, so tabs can be told apart only by kind and signature.
 */
const routineOf = (kind: CatalogRoutine['kind']): CatalogRoutine => ({
  schema: '',
  name: 'total',
  fullName: 'total',
  kind,
})

/**
 * Starts from the analyst's defaults whichever role is passed along, so a test names just the
 * capability it takes away.
 */
const capabilities = (hidden: object) => ({ ...ROLE_PRESETS.analyst.defaultCapabilities, ...hidden })

test.each(['procedure', 'function'] as const)(
  'a %s and a function of one name are shown each in its tab',
  async (kind) => {
    await startQueries()
    // With `procedure` the two differ in kind; with `function` only the signature `(text)`
    // separates them.
    const routines = [
      routineOf(kind),
      { ...routineOf('function'), signature: kind === 'function' ? '(text)' : '' },
    ]
    const ofKind = (wanted: string) => routines.filter((routine) => routine.kind === wanted)
    set({ catalog: { ...catalogOf('a'), procedures: ofKind('procedure'), functions: ofKind('function') } })
    const tabIds = routines.map((routine) => {
      // Pinned, because a preview tab could be replaced by the next selection.
      get().selectRoutine(routine, { pin: true })
      return get().activeTabId
    })
    for (const [at, tabId] of tabIds.entries()) {
      get().activateWorkspaceTab(tabId)
      // Compares identity: activating a tab must find the very routine it was opened for, not its
      // namesake.
      expect(get().selectedRoutine).toBe(routines[at])
    }
  },
)

test('a role that hides the tab in front shows the one before, and closes nothing', async () => {
  await startQueries()
  get().selectTable(tableOf('Orders'), false, { pin: true })
  get().createSqlTab('Report')
  get().reconcileForRole('analyst', capabilities({ showSqlEditor: false }))
  // `Orders` was in front before `Report`, so it comes back ahead of the overview, and all three
  // tabs are still there.
  expect([titleInFront(), get().activeView, get().workspaceTabs.length]).toEqual(['Orders', 'explorer', 3])
  expect(toastTexts()).toEqual(['Switched to Data Analyst — open tabs stay saved until you switch back.'])
  get().reconcileForRole('developer', capabilities({}))
  // The next role change takes away the message of the previous one, and shows none itself as
  // nothing in front is hidden.
  expect(toastTexts()).toEqual([])
})

test('a tool that the role hides keeps the tab it was opened in, until the role changes', async () => {
  await startQueries()
  onTestFinished(() => changeRole('developer'))
  const shownTitles = () =>
    get()
      .workspaceTabs.filter((tab) => isTabShown(tab, useRoleStore.getState().capabilities))
      .map(({ title }) => title)
  get().openBlankWorksheet('Earlier')
  changeRole('dba')
  get().openBlankWorksheet('Forecast')
  // Stepping on from the last tab wraps round to the overview and passes over `Earlier`, which
  // this role hides.
  get().cycleWorkspaceTab(1)
  expect([titleInFront(), shownTitles()]).toEqual(['Overview', ['Overview', 'Forecast']])
  changeRole('developer')
  // `Forecast` was shown only as an exception for the tab opened under this role. Leaving the role
  // ends the exception, and coming back does not restore it.
  changeRole('dba')
  expect(shownTitles()).toEqual(['Overview'])
})

test('a role chosen in the home view does not lead back into a routine that it hides', async () => {
  await startQueries()
  onTestFinished(() => changeRole('developer'))
  get().selectRoutine(routineOf('function'))
  // In the home view a role change moves no tab to the front, so the hidden routine has to be
  // dropped by other means before the explorer returns.
  get().setActiveView('home')
  changeRole('analyst')
  get().setActiveView('explorer')
  expect(titleInFront()).toBe('Overview')
})

test("the explorer shows a selected object in its own tab, and never in the overview's", async () => {
  await startQueries()
  const routine = routineOf('function')
  set({ catalog: { ...catalogOf('a'), functions: [routine] } })
  get().selectRoutine(routine)
  const routineTabId = get().activeTabId
  get().createSqlTab()
  get().setActiveView('explorer')
  expect(get()).toMatchObject({ activeTabId: routineTabId, selectedRoutine: routine })
  get().createSqlTab()
  get().closeWorkspaceTab(routineTabId)
  // The routine's tab is closed, so nothing may stay selected when the overview appears.
  get().setActiveView('explorer')
  expect(get()).toMatchObject({ activeTabId: 'tab-overview', selectedRoutine: null })
})

test('without routines, the routine in front gives way to the overview', async () => {
  await startQueries()
  get().selectRoutine(routineOf('trigger'))
  get().reconcileForRole('analyst', capabilities({ showProgrammability: false }))
  expect(get()).toMatchObject({ selectedRoutine: null, activeView: 'explorer', activeTabId: 'tab-overview' })
})

test('the library leaves a category that the role hides', async () => {
  await startQueries()
  get().openLibraryTab('insights')
  get().reconcileForRole('dba', capabilities({ showInsights: false }))
  // Both the tab's title and the library's own category move on to `tables`.
  expect([titleInFront(), useLibraryStore.getState().activeCategory]).toEqual(['Tables Library', 'tables'])
})

test('leaving the selection shows the overview, or the start page without a connection', async () => {
  await startQueries()
  get().selectTable(tableOf('Orders'))
  get().clearSelection()
  expect(get()).toMatchObject({ selectedTable: null, activeTabId: 'tab-overview', activeView: 'explorer' })
  // With no connection there is nothing for the overview to show, so the same call leads to
  // `home`.
  await get().disconnectActive()
  get().clearSelection()
  expect(get().activeView).toBe('home')
})
