/*
 * Runs the steps through handleLaunchStep on a workbench with a stubbed back end, and checks where
 * the user ends up and which steps are recorded. The onboarding store is shared by the tests, so
 * it is put back to its initial state before each.
 */
import { beforeEach, expect, test } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { useOnboardingStore } from '@/frontend/onboarding/onboardingStore'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import {
  catalogOf,
  profileOf,
  startWorkbench,
  titleInFront,
  toastTexts,
} from '@/frontend/state/testing/testWorkbench'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import { handleLaunchStep, listDoneSteps, QUICKSTART_STEPS } from './quickstartSteps'

/**
 * Takes the number that the panel shows, counted from 1: launch(3) slices out the entry at index
 * 2.
 */
const launch = (number: number) =>
  Promise.all(QUICKSTART_STEPS.slice(number - 1, number).map(handleLaunchStep))

const completed = () => useOnboardingStore.getState().progress.completedChecklistSteps

const worksheetOf = (name: string): WorksheetSummary => ({
  id: name,
  connectionId: 'a',
  name,
  isDraft: false,
  sheetCount: 1,
  totalPopulatedCells: 0,
  formulaCount: 0,
  createdAt: '',
  updatedAt: '',
})

beforeEach(() => useOnboardingStore.setState(useOnboardingStore.getInitialState()))

test('a sample that cannot be opened leaves its step to do', async () => {
  startWorkbench({
    connections: {
      openSampleZozorUd: () => {
        throw new Error('The disk is full')
      },
    },
  })
  await launch(1)
  expect(toastTexts()).toEqual(['The disk is full'])
  expect(completed()).toEqual([])
})

test('a worksheet that cannot be read leaves its step to do; a blank one does it', async () => {
  // The second one is chosen although it is not the first, because the search for "forecast"
  // ignores case.
  const saved = [worksheetOf('Costs'), worksheetOf('Our FORECAST')]
  await startWorkbench()().connectToProfile('a')
  const requests = new RequestTable()
  requests.handle('worksheets', {
    list: () => saved,
    listDrafts: () => [],
    findUnsavedEdits: () => null,
    open: () => [],
  })
  answerPageWith(requests)
  await launch(2)
  expect(toastTexts()).toEqual(['Could not open worksheet "Our FORECAST"'])
  expect(completed()).toEqual([])

  // The handler returns this same array, so emptying it leaves no saved worksheet for the next
  // launch, which then opens a blank one.
  saved.length = 0
  await launch(2)
  expect(titleInFront()).toBe('Product Revenue Forecast')
  expect(completed()).toEqual(['open_worksheet_or_insight'])
})

test('an empty canvas gets the customers, and one in use gets nothing', async () => {
  const get = startWorkbench({
    connections: { connect: () => ({ ok: true, catalog: catalogOf('a', ['Bills', 'CUSTOMERS']) }) },
  })
  await get().connectToProfile('a')
  await launch(3)
  // The second launch finds a table on the canvas and adds none, so CUSTOMERS is there once.
  await launch(3)
  expect(get()).toMatchObject({ activeView: 'wizard', wizardIr: { tables: [{ name: 'CUSTOMERS' }] } })
})

test('a step pressed while the sample is opening begins in the sample', async () => {
  const get = startWorkbench({
    connections: {
      connect: () => ({ ok: true, catalog: catalogOf('a', ['Bills']) }),
      openSampleZozorUd: () => ({ profile: profileOf('z'), catalog: catalogOf('z', ['Customers']) }),
    },
  })
  await get().connectToProfile('a')
  // Both are pressed at once, yet the third step has to wait for its turn: run straight away it
  // would find the catalog of 'a' and put Bills on the canvas.
  await Promise.all([launch(1), launch(3)])
  expect(get()).toMatchObject({ activeConnectionId: 'z', wizardIr: { tables: [{ name: 'Customers' }] } })
})

test('the tour counts while the sample is open, and foreign steps never', () => {
  // 'other' matches no step and falls away, while the open sample counts without having been
  // recorded.
  expect(listDoneSteps(['other'], 'My ZOZORUD').map(({ id }) => id)).toEqual(['open_zozorud'])
  expect(listDoneSteps(['other'], 'Shop')).toEqual([])
})
