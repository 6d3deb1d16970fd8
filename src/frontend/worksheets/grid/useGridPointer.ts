/*
 * Turns pointer events on the grid into drags over its cells, double clicks and context menus. A
 * press begins a drag and keeps it in a ref; moves and scrolling then pass the spot under the
 * pointer to dragTo, which returns the drag as it now stands. The release clears the drag and, for
 * a fill that has a target, writes the cells. Only the fill's target is React state, because
 * callers get it back to render.
 */
import { type MouseEvent, type PointerEvent, useEffect, useEffectEvent, useRef, useState } from 'react'
import type { Point } from '@/frontend/ui/overlay/place'
import { pageZoom } from '@/frontend/ui/pageZoom'
import { startCellEdit } from '@/frontend/worksheets/actions/editing'
import { autoFillDown, fillRange } from '@/frontend/worksheets/actions/filling'
import { findScene, selectedRange } from '@/frontend/worksheets/actions/scene'
import { keepFocus, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import type { CellRange } from '@/shared/worksheets/cellRange'
import { dragTo, type GridDrag, pressAt } from './gridDrag'
import { type GridLayout, type GridSpot, spotAt } from './gridLayout'

interface Pointer {
  clientX: number
  clientY: number
}

interface GridPointerOptions {
  layout: GridLayout
  /** Given while the formula picker waits for cells. */
  onPick: ((address: string) => void) | undefined
  onOpenMenu: (spot: GridSpot, at: Point) => void
}

const isOn = ({ target }: MouseEvent, selector: string): boolean =>
  target instanceof Element && target.closest(selector) !== null

const isOnResizer = (event: MouseEvent) => isOn(event, '[role=separator]')

/** The pointer on the part of the grid that is seen. Cells are found by arithmetic: none of them listens. */
export const useGridPointer = ({ layout, onPick, onOpenMenu }: GridPointerOptions) => {
  const { id, focusSheet } = useWorksheet()
  const ref = useRef<HTMLDivElement>(null)
  // `reached` holds the last spot that was handled, as JSON, so that spots can be compared by
  // content.
  const held = useRef<{ drag: GridDrag; pointer: Pointer; reached?: string }>(undefined)
  // Outlives the drag: a double click arrives after the release has cleared `held`, and still
  // depends on what the press began.
  const lastPress = useRef<GridDrag['kind']>(undefined)
  const [fillTarget, setFillTarget] = useState<CellRange>()

  const spotUnder = ({ clientX, clientY }: Pointer): GridSpot | undefined => {
    const box = ref.current?.getBoundingClientRect()
    // Client coordinates include the page zoom, the layout's don't: at a zoom of 1.5, a pointer
    // 300 px from the box's left edge is at 200 in the layout.
    return box && spotAt(layout, (clientX - box.left) / pageZoom(), (clientY - box.top) / pageZoom())
  }

  const follow = ({ clientX, clientY }: Pointer) => {
    const { current: hold } = held
    if (!hold) return
    hold.pointer = { clientX, clientY }
    const spot = spotUnder(hold.pointer)
    // Moves within one spot end here, so dragTo runs once per spot entered and not once per event.
    if (!spot || JSON.stringify(spot) === hold.reached) return
    hold.reached = JSON.stringify(spot)
    hold.drag = dragTo(id, hold.drag, spot, onPick)
    if (hold.drag.kind === 'fill') setFillTarget(hold.drag.target)
  }

  // Scrolling by wheel moves other cells under a resting pointer.
  const followScroll = useEffectEvent(() => held.current && follow(held.current.pointer))
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when the cells have moved
  useEffect(() => void followScroll(), [layout.top, layout.left])

  const beginDrag = (event: PointerEvent): GridDrag | undefined => {
    const scene = findScene(id)
    const spot = spotUnder(event)
    // The handle is tested before the pick, so a press on it begins a fill even while the picker
    // waits.
    if (scene && isOn(event, '[data-fill-handle]'))
      return { kind: 'fill', source: selectedRange(scene.session) }
    if (onPick && spot) return { kind: 'pick', from: spot }
    return spot && pressAt(id, spot, event.shiftKey)
  }

  const endDrag = () => {
    // Also runs when the pointer capture is lost. After a release that finds nothing left to
    // clear; without a release it drops the drag, and no fill is written.
    held.current = undefined
    setFillTarget(undefined)
  }

  const stage = {
    ref,
    onMouseDown: keepFocus,
    onPointerDown: (event: PointerEvent) => {
      if (event.button !== 0 || isOnResizer(event)) return
      const drag = beginDrag(event)
      lastPress.current = drag?.kind
      // A pick leaves the focus where it is, since the formula is still being written there.
      if (drag?.kind !== 'pick') focusSheet()
      if (!drag) return
      // With the capture, moves and the release still arrive here once the pointer has left the
      // grid.
      event.currentTarget.setPointerCapture(event.pointerId)
      // `reached` starts unset, so the call to follow below handles the pressed spot at once: a
      // click without any move still reaches dragTo.
      held.current = { drag, pointer: event }
      // The fill handle overhangs its cell: a press on it doesn't reach the next cell yet.
      if (drag.kind === 'fill') held.current.reached = JSON.stringify(spotUnder(event))
      follow(event)
    },
    onPointerMove: follow,
    onPointerUp: () => {
      // Has to be read before endDrag clears it. A fill handle that was pressed but not dragged
      // has no target yet, so nothing is filled.
      const drag = held.current?.drag
      endDrag()
      if (drag?.kind === 'fill' && drag.target) fillRange(id, drag.source, drag.target)
    },
    onLostPointerCapture: endDrag,
    onDoubleClick: (event: MouseEvent) => {
      const spot = spotUnder(event)
      // A press on a resizer returns before it sets lastPress. Without this check, a double click
      // there would act on whatever an earlier press had begun.
      if (isOnResizer(event)) return
      if (lastPress.current === 'fill') autoFillDown(id)
      else if (lastPress.current === 'select' && spot?.kind === 'cell')
        startCellEdit(id, { row: spot.row, col: spot.col })
    },
    onContextMenu: (event: MouseEvent) => {
      event.preventDefault()
      const spot = spotUnder(event)
      if (spot) onOpenMenu(spot, { x: event.clientX, y: event.clientY })
    },
  }
  return { stage, fillTarget, spotUnder }
}
