/*
 * Defines the quickstart steps and the way to run them. Each launch function drives the workbench
 * store and reports whether the user arrived. handleLaunchStep runs the launches one at a time and
 * records a step in the onboarding store only if its launch returned true. listDoneSteps turns
 * recorded ids back into step objects, in the order of the list.
 */
import { type QuickstartStepId, useOnboardingStore } from '@/frontend/onboarding/onboardingStore'
import { isDockedAiOpen } from '@/frontend/state/workbench/shownView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import { createTurns } from '@/shared/turns'

export interface QuickstartStep {
  id: QuickstartStepId
  title: string
  subtitle: string
  ctaLabel: string
  /** Takes the user there, and returns whether they arrived. A failure has its own toast. */
  launch: () => Promise<boolean>
}

const { getState: get } = useWorkbenchStore

const isZozorUd = (databaseName = '') => databaseName.toLowerCase().includes('zozorud')

const tourSample = async () => {
  // Reads the store anew at each call, because the answer before the opening may differ from the
  // one after it.
  const isOpen = () => isZozorUd(get().catalog?.databaseName)
  if (isOpen()) get().setActiveView('explorer')
  else await get().openSampleZozorUd()
  return isOpen()
}

const openWorksheet = async () => {
  // The step before may have opened the sample just now.
  await get().loadSavedWorksheets()
  // Taken after the wait, since a state read earlier would still hold the old list.
  const { savedWorksheets, openSavedWorksheet, openBlankWorksheet } = get()
  const saved =
    savedWorksheets.find(({ name }) => name.toLowerCase().includes('forecast')) ?? savedWorksheets[0]
  if (!saved) return openBlankWorksheet('Product Revenue Forecast') !== null
  await openSavedWorksheet(saved)
  // The opening is judged by its result: without a workbook under this id the step stays to do.
  return saved.id in useWorksheetStore.getState().workbooks
}

/**
 * A canvas that holds a table is left as it is. On an empty one, a table named "customers" in any
 * case goes before the first of the catalog; without a catalog or tables the wizard is just shown,
 * and the step still counts.
 */
const openCanvas = async () => {
  const { wizardIr, catalog, openTableInWizard, setActiveView } = get()
  const table = catalog?.tables.find(({ name }) => name.toLowerCase() === 'customers') ?? catalog?.tables[0]
  if (table && wizardIr.tables.length === 0) await openTableInWizard(table)
  setActiveView('wizard')
  return true
}

const openAssistant = async () => {
  get().setAiDrawerOpen(true)
  // Asked on a fresh state, after the drawer was opened; if the assistant is not docked in the
  // present view, the explorer is shown.
  if (!isDockedAiOpen(get())) get().setActiveView('explorer')
  return true
}

export const QUICKSTART_STEPS: readonly QuickstartStep[] = [
  {
    id: 'open_zozorud',
    title: 'Tour the ZozorUD Playground',
    subtitle: '4 sample tables preloaded locally',
    ctaLabel: 'Open',
    launch: tourSample,
  },
  {
    id: 'open_worksheet_or_insight',
    title: 'Try a Live Formula Worksheet',
    subtitle: 'Spreadsheet-style formulas linked to SQL data',
    ctaLabel: 'Open',
    launch: openWorksheet,
  },
  {
    id: 'build_visual_join',
    title: 'Build a Visual Join',
    subtitle: 'Link Customers → Orders visually, no SQL needed',
    ctaLabel: 'Wizard',
    launch: openCanvas,
  },
  {
    id: 'try_schema_only_ai',
    title: 'Draft SQL with Private AI',
    subtitle: 'Schema-only prompts · 0 rows leave your device',
    ctaLabel: 'Ask AI',
    launch: openAssistant,
  },
]

/** Steps pressed in haste follow one another: each needs what the one before has opened. */
export const handleLaunchStep = createTurns()(async ({ id, launch }: QuickstartStep): Promise<void> => {
  if (await launch()) useOnboardingStore.getState().completeChecklistStep(id)
})

/** The tour counts as done while the sample is open, however it came to be. */
export const listDoneSteps = (completed: readonly string[], databaseName?: string): QuickstartStep[] =>
  QUICKSTART_STEPS.filter(
    ({ id }) => completed.includes(id) || (id === 'open_zozorud' && isZozorUd(databaseName)),
  )
