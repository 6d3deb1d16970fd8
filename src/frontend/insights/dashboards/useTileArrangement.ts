/*
 * Moves and resizes the tiles of a dashboard grid by pointer, by arrow key or through a menu. A
 * pointer gesture lives in local state while it lasts, so a caller can preview it with
 * applyGesture, and is applied to the store's current tiles once on release. Single steps and size
 * patches are committed at once. One AbortController holds the window listeners of the gesture
 * under way: aborting it ends the gesture, and a new press or an unmount does so too.
 */
import {
  type KeyboardEvent as ReactKeyboardEvent,
  type PointerEvent as ReactPointerEvent,
  type RefObject,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { pageZoom } from '@/frontend/ui/pageZoom'
import {
  applyGridMove,
  applyGridResize,
  applyGridStep,
  computeDragTargetCell,
  type GridDirection,
  type TileSizePatch,
} from '@/shared/insights/dashboard/arrangeTiles'
import { type GridCell, resolveDashboardGrid } from '@/shared/insights/dashboard/grid'
import {
  computeResizedTileLayout,
  DASHBOARD_GRID_GAP_PX,
  DASHBOARD_ROW_PITCH_PX,
  fitTileSize,
  getColumnSlotPx,
  isKpiTile,
  rowUnitsToHeightPx,
  type TileSize,
} from '@/shared/insights/dashboard/tileSize'
import type { DashboardTile } from '@/shared/insights/dashboardTile'

/**
 * A press becomes a move from this distance on: 3 px across and 4 px down make exactly 5 and start
 * it, 3 and 3 make about 4.2 and don't.
 */
const DRAG_THRESHOLD_PX = 5

const ARROW_DIRECTIONS: Record<string, GridDirection | undefined> = {
  ArrowLeft: 'left',
  ArrowRight: 'right',
  ArrowUp: 'up',
  ArrowDown: 'down',
}

/**
 * Keys other than the arrows are left alone. For an arrow the default is prevented, or the page
 * would scroll as well.
 */
export const onArrowKey = (go: (direction: GridDirection) => void) => (event: ReactKeyboardEvent) => {
  const direction = ARROW_DIRECTIONS[event.key]
  if (!direction) return
  event.preventDefault()
  go(direction)
}

/** How the pointer has moved or resized a tile so far. */
type TileGesture =
  { kind: 'move'; tileId: string; cell: GridCell } | { kind: 'resize'; tileId: string; size: TileSize }

/**
 * Works on the list it is given and leaves the store alone, so a preview and the commit get the
 * same result from the same tiles.
 */
export const applyGesture = (tiles: DashboardTile[], gesture: TileGesture): DashboardTile[] =>
  gesture.kind === 'move'
    ? applyGridMove(tiles, gesture.tileId, gesture.cell)
    : applyGridResize(tiles, gesture.tileId, gesture.size)

export interface TileArranging {
  handleStartTileMoveDrag: (tileId: string, press: ReactPointerEvent) => void
  startResize: (tileId: string, press: ReactPointerEvent) => void
  resize: (tileId: string, patch: TileSizePatch) => void
  step: (tileId: string, direction: GridDirection) => void
  /** Moves the tile's corner by one column or row. */
  stretch: (tileId: string, direction: GridDirection) => void
}

const currentTiles = () => useInsightsStore.getState().draft?.tiles ?? []

/** Always from the tiles as they are now: a load or a sync may have changed them during the gesture. */
const commit = (arrange: (tiles: DashboardTile[]) => DashboardTile[] | undefined): void => {
  // An `arrange` that returns undefined leaves the store untouched.
  const arranged = arrange(currentTiles())
  if (arranged) useInsightsStore.getState().updateTilesLayout(arranged)
}

/**
 * Gives undefined when the tile is no longer in the draft or has no place in the resolved grid;
 * each caller then does nothing.
 */
const findTile = (tileId: string) => {
  const tile = currentTiles().find(({ id }) => id === tileId)
  const rect = resolveDashboardGrid(currentTiles()).get(tileId)
  return tile && rect && { tile, rect }
}

const resize: TileArranging['resize'] = (tileId, patch) =>
  commit((tiles) => applyGridResize(tiles, tileId, patch))

const step: TileArranging['step'] = (tileId, direction) =>
  commit((tiles) => applyGridStep(tiles, tileId, direction))

/**
 * Starts from the size as resolved in the grid and adds or takes away one unit: a tile of 3
 * columns asks for 4 on "right" and for 2 on "left". Both dimensions are fitted, but only the one
 * along the direction is patched, so a step sideways doesn't set a height.
 */
const stretch: TileArranging['stretch'] = (tileId, direction) => {
  const { tile, rect } = findTile(tileId) ?? {}
  if (!tile || !rect) return
  const sign = direction === 'left' || direction === 'up' ? -1 : 1
  const { colSpan, ...height } = fitTileSize(
    rect.colSpan + sign,
    rowUnitsToHeightPx(rect.rowUnits + sign),
    isKpiTile(tile),
  )
  resize(tileId, direction === 'left' || direction === 'right' ? { colSpan } : height)
}

/** Moving and resizing the tiles of a grid. The store hears of a gesture once, when the pointer is released. */
export const useTileArrangement = (grid: RefObject<HTMLElement | null>) => {
  const [gesture, setGesture] = useState<TileGesture>()
  const following = useRef<AbortController>(null)
  // Takes the listeners off the window if the grid unmounts in the middle of a gesture.
  useEffect(() => () => following.current?.abort(), [])

  // Depends only on the ref, so the functions stay the same through the renders that a gesture
  // causes.
  const arranging = useMemo((): TileArranging => {
    /** `read` gets the pointer's distance within the grid, which may have been scrolled since the press. */
    const follow = (
      press: ReactPointerEvent,
      read: (deltaX: number, deltaY: number, gridWidthPx: number) => TileGesture,
      atPress?: TileGesture,
    ) => {
      // The grid is looked up at the press, not at render, when the ref may still be empty. Only
      // the main button starts a gesture.
      const element = grid.current
      if (press.button !== 0 || !element) return
      // Measures the grid again for each event. If it has scrolled up by 100 px under a resting
      // pointer, the next event finds y larger by 100. Dividing by the zoom turns screen pixels
      // into those of the layout: 50 at a zoom of 1.25 are 40.
      const locate = ({ clientX, clientY }: { clientX: number; clientY: number }) => {
        const { left, top } = element.getBoundingClientRect()
        return { x: (clientX - left) / pageZoom(), y: (clientY - top) / pageZoom() }
      }
      const start = locate(press)
      // Kept beside the state because the listeners need the newest value at once, not that of the
      // render in which they were made.
      let latest = atPress
      setGesture(latest)

      const move = (event: PointerEvent) => {
        const { x, y } = locate(event)
        // The threshold holds only until the gesture has begun; after that, small distances count
        // too, so a tile can be dragged back to where it was.
        if (!latest && Math.hypot(x - start.x, y - start.y) < DRAG_THRESHOLD_PX) return
        const next = read(x - start.x, y - start.y, element.clientWidth)
        // Many pointer events end in the same cell or size; skipping those saves a render each
        // time.
        if (JSON.stringify(next) === JSON.stringify(latest)) return
        latest = next
        setGesture(next)
      }
      // Aborting removes all four listeners together, so nothing is left to react to this pointer.
      const end = () => {
        following.current?.abort()
        setGesture(undefined)
      }
      // A press that never passed the threshold has no `latest`, so commit gets undefined and a
      // plain click changes nothing.
      const release = () => {
        end()
        commit((tiles) => latest && applyGesture(tiles, latest))
      }
      // Escape drops the gesture without a commit, so the stored layout stays as it was before the
      // press.
      const giveUp = (event: KeyboardEvent) => {
        if (event.key !== 'Escape') return
        event.preventDefault()
        end()
      }
      // A gesture that is still being followed has to end first, or its listeners would act on the
      // same pointer events.
      following.current?.abort()
      following.current = new AbortController()
      const { signal } = following.current
      window.addEventListener('pointermove', move, { signal })
      window.addEventListener('pointerup', release, { signal })
      window.addEventListener('pointercancel', release, { signal })
      // Captures the key before anything else reacts to it.
      window.addEventListener('keydown', giveUp, { signal, capture: true })
    }

    return {
      resize,
      step,
      stretch,
      // Turns the tile's cell into pixels and adds the distance dragged: from column 2, with slots
      // of 100 px, a drag of 130 px to the right gives a left edge of 330, from which the target
      // cell is computed.
      handleStartTileMoveDrag: (tileId, press) => {
        const rect = findTile(tileId)?.rect
        if (!rect) return
        follow(press, (deltaX, deltaY, gridWidthPx) => {
          const leftPx = rect.col * getColumnSlotPx(gridWidthPx) + deltaX
          const topPx = rect.row * DASHBOARD_ROW_PITCH_PX + deltaY
          const cell = computeDragTargetCell({ leftPx, topPx, gridWidthPx, colSpan: rect.colSpan })
          return { kind: 'move', tileId, cell }
        })
      },
      startResize: (tileId, press) => {
        const { tile, rect } = findTile(tileId) ?? {}
        if (!tile || !rect) return
        // Keeps the resize cursor, and keeps the visuals under the pointer from reacting.
        press.currentTarget.setPointerCapture(press.pointerId)
        // Height and span are taken from the grid at the press and stay fixed, because each later
        // distance is counted from there.
        const startHeightPx = rowUnitsToHeightPx(rect.rowUnits)
        const size = { colSpan: rect.colSpan, rowSpan: tile.layout.rowSpan, heightPx: startHeightPx }
        // A slot includes the gap after it, so one gap is taken off to get the width of the tile
        // itself. The grid's width is read at each move, since it may change meanwhile.
        const read = (deltaX: number, deltaY: number, gridWidthPx: number): TileGesture => {
          const startWidthPx = rect.colSpan * getColumnSlotPx(gridWidthPx) - DASHBOARD_GRID_GAP_PX
          const drag = { startWidthPx, startHeightPx, gridWidthPx, deltaX, deltaY, isKpi: isKpiTile(tile) }
          return { kind: 'resize', tileId, size: computeResizedTileLayout(drag) }
        }
        // Passing a size at the press starts the gesture at once, without the threshold that a
        // move has to pass.
        follow(press, read, { kind: 'resize', tileId, size })
      },
    }
  }, [grid])

  return { gesture, arranging }
}
