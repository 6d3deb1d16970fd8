/*
 * Fills the diagram area with the canvas once the graph has tables, and before that with a notice
 * on how to begin or why visual sync is paused. It also takes tables dragged in: a drop is looked
 * up in the catalog, its pointer position becomes a canvas position, and both go to the store's
 * `openTableInWizard`. The flow provider has to wrap `Pane`, because `Pane` and the canvas inside
 * it both call `useReactFlow` and must share one instance.
 */
import { ReactFlowProvider, useReactFlow } from '@xyflow/react'
import { CirclePause, Code, Plus, Workflow } from 'lucide-react'
import { type DragEvent, memo, useState } from 'react'
import { isLeaving, readDragData, TABLE_DRAG_TYPE } from '@/frontend/common/dragData'
import { AddTablePopover } from '@/frontend/designer/AddTablePopover'
import { openInSqlEditor, useIsPaused, useWizardCatalog } from '@/frontend/designer/visualQuery'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { findTable } from '@/frontend/state/workbench/connections/findInCatalog'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { EmptyState } from '@/frontend/ui/EmptyState'
import type { Size } from '@/frontend/ui/overlay/place'
import { pageZoom } from '@/frontend/ui/pageZoom'
import { Tag } from '@/frontend/ui/Tag'
import { CARD_WIDTH, keepInSight } from './canvasGeometry'
import { QueryCanvas } from './QueryCanvas'

const PausedNotice = () => {
  // Just a missing reason brings up the general text below; an empty string would be shown as it
  // is.
  const reason = useWorkbenchStore((state) => state.wizardIr.syncPausedReason)
  const hasEditor = useRoleStore((state) => state.capabilities.showSqlEditor)
  return (
    <div className="grid h-full place-items-center p-6">
      <div
        role="status"
        className="flex max-w-lg gap-3.5 rounded-2xl border border-hairline bg-surface p-5 shadow-card"
      >
        <span className="grid size-10 shrink-0 place-items-center rounded-xl bg-amber text-amber-fg">
          <CirclePause className="size-5" />
        </span>
        <div>
          <h2 className="flex items-center gap-2 font-semibold text-lg">
            Visual Sync Paused <Tag tone="mint">SQL Preserved</Tag>
          </h2>
          <p className="mt-0.5 text-pretty text-secondary">
            {reason ??
              'This SQL statement uses syntax that cannot be edited visually yet, so your original SQL is preserved verbatim below.'}
          </p>
          <div className="mt-3.5 flex gap-2">
            {hasEditor && (
              <Button variant="primary" icon={Code} onClick={openInSqlEditor}>
                Return to SQL Editor
              </Button>
            )}
            <AddTablePopover trigger={<Button icon={Plus}>Add Table</Button>} />
          </div>
        </div>
      </div>
    </div>
  )
}

const EmptyNotice = () => (
  <EmptyState icon={Workflow} title="Visual Query Canvas">
    Drag tables from the left sidebar onto this canvas, or click{' '}
    <strong className="whitespace-nowrap font-semibold text-strong">+ Add Table</strong> above to build visual
    joins.
  </EmptyState>
)

/**
 * While a drag is still moving, browsers reveal the types it carries but not the data, so the kind
 * is tested here and the payload is read on the drop.
 */
const carriesTable = ({ dataTransfer }: DragEvent) => dataTransfer.types.includes(TABLE_DRAG_TYPE)

const Pane = ({ width, height }: Size) => {
  const flow = useReactFlow()
  const catalog = useWizardCatalog()
  const hasTables = useWorkbenchStore((state) => state.wizardIr.tables.length > 0)
  const isPaused = useIsPaused()
  const [isDropTarget, setIsDropTarget] = useState(false)
  // The canvas has a zoom of its own, and reckons in the pixels of the window.
  const zoom = pageZoom()
  // At a page zoom of 1.25, a pane of 800 by 400 becomes 1000 by 500. The wrapper below applies a
  // zoom of 0.8, so the canvas fills the same space while its own scale is 1.
  const pane = { width: width * zoom, height: height * zoom }

  const onDrop = (event: DragEvent) => {
    // A drop fires no dragleave, so the highlight is cleared before the early return can skip it.
    setIsDropTarget(false)
    const { fullName } = readDragData(event.dataTransfer, TABLE_DRAG_TYPE)
    // A payload without a text name, a catalog not there yet or a table it doesn't list all leave
    // this falsy, and the drop is ignored.
    const table = catalog && typeof fullName === 'string' && findTable(catalog, { fullName })
    if (!table) return
    event.preventDefault()
    // Without tables no canvas is drawn, so a viewport the flow may still hold means nothing; pane
    // pixels then count as canvas units.
    const viewport = hasTables ? flow.getViewport() : { x: 0, y: 0, zoom: 1 }
    const { left, top } = event.currentTarget.getBoundingClientRect()
    // With the pointer at 500, the pane's left at 100, the viewport at 50 and a zoom of 0.5, x is
    // (500 - 100 - 50) / 0.5 = 700, less half a card. The card is thus centred on the pointer,
    // which sits 20 units below its top edge.
    const corner = {
      x: (event.clientX - left - viewport.x) / viewport.zoom - CARD_WIDTH / 2,
      y: (event.clientY - top - viewport.y) / viewport.zoom - 20,
    }
    // No card height is passed, since the new card has not been measured yet.
    void useWorkbenchStore.getState().openTableInWizard(table, keepInSight(corner, viewport, pane.height))
  }

  return (
    <section
      aria-label="Diagram canvas"
      className={cx(
        'absolute inset-0 contain-strict transition-colors',
        isDropTarget ? 'inset-ring-2 inset-ring-accent/50 bg-pick' : 'bg-subtle dark:bg-shell/75',
      )}
      onDragOver={(event) => {
        // The browser allows a drop only where dragover is cancelled, so other kinds of drag are
        // left alone here.
        if (!carriesTable(event)) return
        event.preventDefault()
        event.dataTransfer.dropEffect = 'copy'
        setIsDropTarget(true)
      }}
      onDragLeave={(event) => isLeaving(event) && setIsDropTarget(false)}
      onDrop={onDrop}
    >
      {!hasTables && (isPaused ? <PausedNotice /> : <EmptyNotice />)}
      {hasTables && height > 0 && (
        <div className="absolute inset-0" style={{ zoom: 1 / zoom }}>
          <QueryCanvas {...pane} />
        </div>
      )}
    </section>
  )
}

export const CanvasPane = memo((size: Size) => (
  <ReactFlowProvider>
    <Pane {...size} />
  </ReactFlowProvider>
))
