/*
 * Checks how stored pane preferences are read and how present mode treats the workbench panes.
 * Each case puts raw text into a stubbed local storage and only then imports the code under test,
 * since the store takes its first state from the storage. Damaged and out-of-range values are
 * covered as well as good ones.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'

const KEY = 'vorlund.workbenchPanes.v1'

/** The store reads the storage once, when the window starts. */
const startWith = async (stored: Record<string, string>) => {
  const storage = stubLocalStorage(stored)
  const { useWorkbenchStore } = await import('@/frontend/state/workbench/workbenchStore')
  return { storage, workbench: useWorkbenchStore.getState }
}

beforeEach(() => {
  // Without this a second import would return the module that is already loaded, with the state of
  // the case before it.
  vi.resetModules()
})

test.each([
  ['{"sidebarCollapsed":true,"aiDrawerOpen":true}', true, true],
  ['{"sidebarCollapsed":"yes","aiDrawerOpen":true}', false, true],
  ['[true,true]', false, false],
  ['not JSON', false, false],
])(
  'the stored panes %s start with the sidebar folded: %s, the drawer open: %s',
  async (stored, ...expected) => {
    const { workbench } = await startWith({ [KEY]: stored })
    const { sidebarCollapsed, aiDrawerOpen } = workbench()
    expect([sidebarCollapsed, aiDrawerOpen]).toEqual(expected)
  },
)

test('presenting hides the panes for a while, and what changes meanwhile is forgotten', async () => {
  const { storage, workbench } = await startWith({})
  workbench().setAiDrawerOpen(true)
  const stored = storage.get(KEY)
  workbench().togglePresentMode()
  expect(workbench()).toMatchObject({ sidebarCollapsed: true, aiDrawerOpen: false })
  workbench().toggleSidebar()
  // Presenting is already on, so this must not take a new snapshot; one taken here would hold the
  // panes as they are now, and leaving would bring those back.
  workbench().setPresentMode(true)
  workbench().askAiWithPrompt('Why does it fail?')
  workbench().togglePresentMode()
  expect(workbench()).toMatchObject({
    sidebarCollapsed: false,
    aiDrawerOpen: true,
    presentModeSnapshot: null,
  })
  // Neither the hidden panes nor the changes made while presenting may reach the storage, so the
  // text is still the one written when the drawer was opened.
  expect(storage.get(KEY)).toBe(stored)
})

// The value goes into the JSON as it stands: 50 is a number and is raised to the minimum, while
// "400" brings its own quotes, is a text and isn't converted.
test.each([
  ['50', 160],
  ['5000', 1200],
  ['300.6', 301],
  ['"400"', null],
])('a stored canvas height of %s reads as %s', async (stored, canvasPaneHeight) => {
  stubLocalStorage({ 'vorlund.wizardPanes.v1': `{"canvasPaneHeight":${stored}}` })
  const { loadWizardPanesState } = await import('./panes')
  expect(loadWizardPanesState()).toEqual({ inlineResultsCollapsed: false, canvasPaneHeight })
})
