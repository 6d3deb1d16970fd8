/*
 * Stacks the visual query's panes: the canvas, a splitter, the criteria grid, the SQL and, once a
 * run starts, the results drawer. The canvas height and the drawer's collapsed state live here and
 * are saved on each change, while the run's state comes from the workbench store. Measured sizes
 * of the body and the canvas feed the splitter and the canvas pane.
 */
import { useCallback, useEffect, useState } from 'react'
import { loadWizardPanesState, saveWizardPanesState } from '@/frontend/state/workbench/panes/panes'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Splitter } from '@/frontend/ui/Splitter'
import { useSize } from '@/frontend/ui/useSize'
import { CanvasPane } from './canvas/CanvasPane'
import { DesignerHeader } from './DesignerHeader'
import { InlineResults } from './InlineResults'
import { QbeSection } from './QbeSection'
import { SqlPreview } from './SqlPreview'

/** How the user left the panes, kept from one visit to the next. */
const usePanes = () => {
  // The loader is passed, not called, so it runs for the first render only.
  const [panes, setPanes] = useState(loadWizardPanesState)
  useEffect(() => saveWizardPanesState(panes), [panes])
  // This must stay the same function between renders: InlineResults has it among its effect's
  // dependencies, and a new one each time would reopen a drawer that the user has just collapsed.
  const setCollapsed = useCallback(
    (inlineResultsCollapsed: boolean) => setPanes((before) => ({ ...before, inlineResultsCollapsed })),
    [],
  )
  // A number fixes the canvas at that many pixels; null gives it back its flexible share of the
  // room.
  const setCanvasHeight = (canvasPaneHeight: number | null) => setPanes({ ...panes, canvasPaneHeight })
  return { ...panes, setCollapsed, setCanvasHeight }
}

export const BrackwellView = () => {
  const { canvasPaneHeight, setCanvasHeight, inlineResultsCollapsed, setCollapsed } = usePanes()
  const showInlineResultsDrawer = useWorkbenchStore(
    (state) => state.wizardRunning || state.wizardInlineResult !== null,
  )
  // The maximized flag counts only while there is a drawer. Otherwise it would hide the other
  // panes with nothing in their place.
  const isMaximized =
    useWorkbenchStore((state) => state.wizardInlineResultsMaximized) && showInlineResultsDrawer
  // As the key of CanvasPane, a new number mounts a fresh canvas and drops the local state of the
  // one before.
  const queryNumber = useWorkbenchStore((state) => state.wizardQueryNumber)
  // Its height sets the splitter's upper limit: 1000 pixels allow 680, while 300 allow 260 and not
  // 204, which keeps the limit well above the minimum of 200.
  const body = useSize()
  const canvas = useSize()
  return (
    <section aria-label="Visual Brackwell" className="@container flex h-full flex-col">
      <DesignerHeader />
      <div ref={body.ref} className="flex min-h-0 flex-1 flex-col overflow-y-auto">
        <div className="contents" hidden={isMaximized}>
          <div
            ref={canvas.ref}
            className={cx('relative min-h-60', canvasPaneHeight === null ? 'flex-6' : 'flex-none')}
            style={{ height: canvasPaneHeight ?? undefined }}
          >
            <CanvasPane key={queryNumber} width={canvas.width} height={canvas.height} />
          </div>
          <Tooltip
            text="Drag to resize diagram canvas · Double-click to reset"
            onDoubleClick={() => setCanvasHeight(null)}
          >
            <div className="shrink-0">
              <Splitter
                aria-label="Resize diagram canvas"
                axis="y"
                pane="before"
                size={canvas.height}
                initial={canvas.height}
                min={200}
                max={Math.max(260, Math.round(body.height * 0.68))}
                onResize={setCanvasHeight}
              />
            </div>
          </Tooltip>
          <QbeSection />
          <SqlPreview />
        </div>
        {showInlineResultsDrawer && (
          <InlineResults collapsed={inlineResultsCollapsed} onCollapse={setCollapsed} />
        )}
      </div>
    </section>
  )
}
