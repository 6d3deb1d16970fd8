import { expect, test } from 'vitest'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { startQueries } from '@/frontend/state/testing/testQueries'
import { catalogOf, tableOf, titleInFront, toastTexts } from '@/frontend/state/testing/testWorkbench'
import type { CatalogRoutine } from '@/shared/data/schemaCatalog'
import { ROLE_PRESETS } from '@/shared/roles/rolePresets'
import { useWorkbenchStore } from './workbenchStore'

const { getState: get, setState: set } = useWorkbenchStore

const routineOf = (kind: CatalogRoutine['kind']): CatalogRoutine => ({
  schema: '',
  name: 'total',
  fullName: 'total',
  kind,
})

const capabilities = (hidden: object) => ({ ...ROLE_PRESETS.analyst.defaultCapabilities, ...hidden })

test('a procedure and a function of one name are shown each in its tab', async () => {
  await startQueries()
  const procedure = routineOf('procedure')
  const ownFunction = routineOf('function')
  set({ catalog: { ...catalogOf('a'), procedures: [procedure], functions: [ownFunction] } })
  get().selectRoutine(procedure, { pin: true })
  const first = get().activeTabId
  get().selectRoutine(ownFunction, { pin: true })
  expect(get().activeTabId).not.toBe(first)
  get().activateWorkspaceTab(first)
  expect(get().selectedRoutine).toBe(procedure)
})

test('a role that hides the tab in front shows the one before, and closes nothing', async () => {
  await startQueries()
  get().selectTable(tableOf('Orders'), false, { pin: true })
  get().createSqlTab('Report')
  get().reconcileForRole('analyst', capabilities({ showSqlEditor: false }))
  expect([titleInFront(), get().activeView, get().workspaceTabs.length]).toEqual(['Orders', 'explorer', 3])
  expect(toastTexts()).toEqual(['Switched to Data Analyst — open tabs stay saved until you switch back.'])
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
  expect([titleInFront(), useLibraryStore.getState().activeCategory]).toEqual(['Tables Library', 'tables'])
})

test('leaving the selection shows the overview, or the start page without a connection', async () => {
  await startQueries()
  get().selectTable(tableOf('Orders'))
  get().clearSelection()
  expect(get()).toMatchObject({ selectedTable: null, activeTabId: 'tab-overview', activeView: 'explorer' })
  await get().disconnectActive()
  get().clearSelection()
  expect(get().activeView).toBe('home')
})
