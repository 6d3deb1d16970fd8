/*
 * Shows the worksheet of the active tab, loading its workbook on the way. The tab yields an id,
 * the id is looked up in the worksheet store, and the result is the open worksheet, a loading text
 * or a note that there is none. Once open, the id and the refs of two input fields are shared with
 * the parts below through a context.
 */
import { FileSpreadsheet, TriangleAlert } from 'lucide-react'
import { type KeyboardEvent, memo, useEffect, useMemo, useRef, useState } from 'react'
import { ViewLoading } from '@/frontend/common/ViewLoading'
import { reportFailure } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { mayViewTakeFocus } from '@/frontend/ui/freeFocus'
import { WORKSHEET_SOFT_ROW_WARNING } from '@/shared/worksheets/limits'
import { findSourceSheet } from './actions/refreshSourceData'
import { findScene } from './actions/scene'
import { FormulaBar } from './formulaBar/FormulaBar'
import { WorksheetHeader } from './header/WorksheetHeader'
import { SheetArea } from './SheetArea'
import { SheetTabBar } from './tabs/SheetTabBar'
import { ModelingToolbar } from './toolbar/ModelingToolbar'
import { useScene, WorksheetContext } from './worksheetContext'
import { useWorksheetStore } from './worksheetStore'

const LargeSnapshotWarning = () => {
  // Without a source sheet or a row count this is 0, so there is no warning. A count exactly at
  // the limit gives none either.
  const rowCount = useScene((scene) => findSourceSheet(scene)?.sourceBinding?.rowCount ?? 0)
  if (rowCount <= WORKSHEET_SOFT_ROW_WARNING) return null
  return (
    <p
      role="status"
      className="flex items-center gap-2 border-amber-fg/20 border-b bg-amber px-4 py-1.5 text-amber-fg text-sm"
    >
      <TriangleAlert />
      Large snapshot ({rowCount.toLocaleString()} rows). Formulas stay fastest under 25,000 rows — consider
      pre-aggregating in SQL or Brackwell for very large datasets.
    </p>
  )
}

/** Tab stays within the grid, so F6 leaves it: to the sheet tabs, or with Shift to the name box. */
const leaveGrid = (event: KeyboardEvent<HTMLElement>) => {
  if (event.key !== 'F6') return
  event.preventDefault()
  // Looked up within the section that handles the key, so a tab elsewhere in the window is not
  // hit. If nothing matches, the focus stays where it is.
  const next = event.shiftKey ? '[data-name-box]' : '[role=tab][aria-selected=true]'
  event.currentTarget.querySelector<HTMLElement>(next)?.focus()
}

const OpenWorksheet = memo(({ id }: { id: string }) => {
  const cellField = useRef<HTMLInputElement>(null)
  const formulaBarInputRef = useRef<HTMLInputElement>(null)
  // Memoized because a new object on each render would make all readers of the context render
  // again.
  const worksheet = useMemo(() => ({ id, cellField, formulaBarInputRef }), [id])
  // Runs on mounting alone. That is enough for a change of worksheet, since the key in
  // `WorksheetView` mounts a new view for each id.
  useEffect(() => {
    if (mayViewTakeFocus()) cellField.current?.focus({ preventScroll: true })
  }, [])
  return (
    <WorksheetContext value={worksheet}>
      <section aria-label="Worksheet" onKeyDown={leaveGrid} className="flex h-full min-w-0 flex-col">
        <WorksheetHeader />
        <div className="-mt-px h-px shrink-0 bg-linear-to-r from-accent/70 via-warm/70 to-transparent" />
        <LargeSnapshotWarning />
        <ModelingToolbar />
        <FormulaBar />
        <SheetArea />
        <SheetTabBar />
      </section>
    </WorksheetContext>
  )
})

const WorksheetOrItsAbsence = ({ id }: { id: string }) => {
  const isOpen = useWorksheetStore((state) => findScene(id, state) !== undefined)
  // On the first render the effect hasn't asked for the workbook yet, so `loadingIds` may still be
  // empty. Without this flag "Worksheet not found." would flash up. It is set after a failure too,
  // which ends the loading text.
  const [hasAnswer, setHasAnswer] = useState(false)
  useEffect(() => {
    useWorksheetStore
      .getState()
      .loadWorkbookById(id)
      .catch((error: unknown) => reportFailure(error, 'Failed to open worksheet'))
      .finally(() => setHasAnswer(true))
  }, [id])
  const isLoading = useWorksheetStore((state) => state.loadingIds[id]) || !hasAnswer

  // Comes before the loading check, so a workbook that is already in the store shows at once while
  // the load is still going on.
  if (isOpen) return <OpenWorksheet id={id} />
  return isLoading ? (
    <ViewLoading text="Loading Worksheet…" />
  ) : (
    <EmptyState icon={FileSpreadsheet} title="Worksheet not found." />
  )
}

/** The worksheet of the tab in front. Each has its own view, so that no dialog stays open in the next. */
export const WorksheetView = () => {
  // Selects a plain id, so store changes that leave the id alone cause no render. For another kind
  // of tab it is undefined and nothing is drawn.
  const id = useWorkbenchStore(({ workspaceTabs, activeTabId }) => {
    const tab = workspaceTabs.find((other) => other.id === activeTabId)
    return tab?.kind === 'worksheet' ? tab.worksheetId : undefined
  })
  return id && <WorksheetOrItsAbsence key={id} id={id} />
}
