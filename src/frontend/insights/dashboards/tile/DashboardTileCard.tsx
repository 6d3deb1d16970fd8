/*
 * Places one tile on the dashboard grid and draws its frame, head, visual and controls. Two
 * rectangles drive it: previewRect sets the outer box and its position, gridRect the size of the
 * visual inside, and they can differ only during a gesture. The store tells whether the tile's
 * rows are there, which goes into useDashboardTileReveal; of what comes back, the style is for the
 * frame and the motion for the visual. Editing adds TileEditBar and ResizeCorner, while view mode
 * has a plain title or none.
 */
import { memo, useCallback, useRef, type WheelEvent } from 'react'
import type { DashboardAnimation } from '@/frontend/insights/dashboards/motion/useDashboardAnimation'
import { useDashboardTileReveal } from '@/frontend/insights/dashboards/motion/useDashboardTileReveal'
import { onArrowKey, type TileArranging } from '@/frontend/insights/dashboards/useTileArrangement'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { cx } from '@/frontend/ui/cx'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { rightOf, type TileGridRect } from '@/shared/insights/dashboard/grid'
import {
  DASHBOARD_GRID_COLS,
  DASHBOARD_GRID_GAP_PX,
  DASHBOARD_ROW_PITCH_PX,
  formatTileColSpan,
  isKpiTile,
  rowUnitsToHeightPx,
  type TileSize,
} from '@/shared/insights/dashboard/tileSize'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import { isExpandable } from './ExpandedTile'
import { editTileInStudio } from './editTileInStudio'
import { TileEditBar } from './TileEditBar'
import { TileLoadMark } from './TileLoadMark'
import { TileScope } from './TileScope'
import { TileVisual } from './TileVisual'

/** The left edge of a grid column, in whole pixels: between two pixels a chart would blur. */
const edgeOf = (col: number): string =>
  `round(${col} * (100cqw + ${DASHBOARD_GRID_GAP_PX}px) / ${DASHBOARD_GRID_COLS}, 1px)`

/**
 * Both edges are rounded before they are subtracted, so a tile ends on a whole pixel and the gap
 * to its neighbour stays the same at any container width. A width rounded by itself could drift
 * from the next tile's left edge. lessPx takes the same amount off width and height.
 */
const sizeOf = (rect: TileGridRect, lessPx = 0) => ({
  width: `calc(${edgeOf(rightOf(rect))} - ${edgeOf(rect.col)} - ${DASHBOARD_GRID_GAP_PX + lessPx}px)`,
  height: rowUnitsToHeightPx(rect.rowUnits) - lessPx,
})

/**
 * One pixel on either side, from the border class of the section. The visual is sized by number,
 * so it has to leave this out itself.
 */
const BORDERS_PX = 2
/**
 * Must match the h-8 of both heads, the title below and the one in TileEditBar. A tile 300px high
 * with a head leaves its visual 300 - 2 - 32 = 266px.
 */
const HEAD_PX = 32

/** The wheel scrolls the dashboard, also over a chart or a map that it would zoom. With Ctrl it zooms them. */
const keepForPage = (event: WheelEvent) => {
  // Runs in the capture phase, so the event is stopped before it gets down to the visual. The
  // default isn't prevented, which is why the page still scrolls.
  if (!event.ctrlKey) event.stopPropagation()
}

/**
 * Dragging sets a free size, a double-click clears heightPx, and the arrow keys do by step what
 * the pointer does by dragging.
 */
const ResizeCorner = ({ tile, arranging }: Pick<DashboardTileCardProps, 'tile' | 'arranging'>) => (
  <Tooltip text="Drag corner to resize · Double-click to reset height">
    <button
      type="button"
      aria-label={`Resize ${tile.title}`}
      aria-keyshortcuts="ArrowLeft ArrowRight ArrowUp ArrowDown"
      onPointerDown={(event) => arranging.startResize(tile.id, event)}
      onDoubleClick={() => arranging.resize(tile.id, { heightPx: undefined })}
      onKeyDown={onArrowKey((direction) => arranging.stretch(tile.id, direction))}
      className="absolute right-0 bottom-0 size-6 cursor-nwse-resize touch-none rounded-lg text-edge -outline-offset-2 transition-colors after:absolute after:right-1 after:bottom-1 after:size-2.5 after:rounded-br-md after:border-current after:border-r-2 after:border-b-2 hover:text-accent"
    />
  </Tooltip>
)

interface DashboardTileCardProps {
  tile: DashboardTile
  /** In reading order. */
  tileIndex: number
  /**
   * The place from the saved layout, which stays as it is until a gesture ends.
   */
  gridRect: TileGridRect
  /** Where it would stand if the pointer were released now. */
  previewRect?: TileGridRect
  /**
   * True only for the tile that is being dragged, not for those that make room for it.
   */
  isMoving: boolean
  /** The tile's size while its corner is dragged. */
  liveSize?: TileSize
  isViewMode: boolean
  animation: DashboardAnimation
  arranging: TileArranging
  onExpand: (tileId: string) => void
}

/**
 * With memo, a gesture draws again only the cards whose props changed. The store selectors inside
 * return booleans for the same reason: other changes in the store leave the card alone.
 */
export const DashboardTileCard = memo((props: DashboardTileCardProps) => {
  const {
    tile,
    tileIndex,
    gridRect,
    previewRect = gridRect,
    liveSize,
    isViewMode,
    arranging,
    onExpand,
  } = props
  const containerRef = useRef<HTMLDivElement>(null)
  // Also passed to the reveal, which then counts this entrance as done: a tile that was picked up
  // doesn't rise into place after it is dropped.
  const isInteracting = props.isMoving || liveSize !== undefined
  // Keeps the accent border for as long as a cross-filter comes from this tile, so one can see
  // where the filtering starts.
  const isFilterSource = useInsightsStore((state) =>
    state.crossFilters.some(({ sourceTileId }) => sourceTileId === tile.id),
  )
  // A tile without an entry isn't ready. A read that has ended counts even if it failed, or the
  // tile would stay hidden; a refresh after a first load counts too, so the old visual stays in
  // sight meanwhile.
  const isDataReady = useInsightsStore((state) => {
    const entry = state.tileDatasets[tile.id]
    return entry !== undefined && (!entry.loading || entry.hasLoaded)
  })
  // The observer watches the outer box, but the returned style goes on the section inside, where
  // it can't override the translate that positions the tile.
  const reveal = useDashboardTileReveal(props.animation, {
    containerRef,
    index: tileIndex,
    isDataReady,
    isInteracting,
  })
  // Handed to the visual only if the tile is expandable. While editing, the same request opens the
  // studio instead of the modal.
  const expand = useCallback(
    () => (isViewMode ? onExpand(tile.id) : editTileInStudio(tile)),
    [isViewMode, onExpand, tile],
  )

  // Only a KPI tile in view mode goes without a head; its visual then gets the full height.
  const hasHead = !isViewMode || !isKpiTile(tile)
  // The visual keeps its size until the pointer is released: nothing is drawn again meanwhile.
  const { width, height } = sizeOf(gridRect, BORDERS_PX)
  // During a resize this box follows previewRect while the visual keeps its old size, and
  // overflow-clip on the section cuts off what sticks out.
  return (
    <div
      ref={containerRef}
      style={{
        ...sizeOf(previewRect),
        ...{ readingOrder: String(tileIndex) },
        translate: `${edgeOf(previewRect.col)} ${previewRect.row * DASHBOARD_ROW_PITCH_PX}px`,
      }}
      className={cx(
        'absolute top-0 left-0',
        !isViewMode && 'transition-[translate] duration-200 will-change-[translate]',
        isInteracting && 'z-1',
      )}
    >
      <section
        aria-label={tile.title}
        style={reveal.style}
        className={cx(
          'kx-glass-row relative size-full overflow-clip rounded-2xl border bg-surface transition-[border-color,box-shadow]',
          isInteracting ? 'shadow-float ring-2 ring-accent/30' : 'shadow-card',
          isInteracting || isFilterSource ? 'border-accent' : 'border-hairline/75',
        )}
      >
        {!isViewMode && (
          <TileEditBar
            tile={tile}
            colSpan={previewRect.colSpan}
            isTall={(liveSize ?? tile.layout).rowSpan === 2}
            arranging={arranging}
          />
        )}
        {isViewMode && hasHead && (
          <h3 className="flex h-8 items-end px-4 pr-8 pb-1 font-semibold text-secondary text-xs uppercase tracking-[0.06em]">
            <TruncateMiddle>{tile.title}</TruncateMiddle>
            <TileScope tile={tile} />
          </h3>
        )}
        <div
          onWheelCapture={keepForPage}
          style={{ width, height: height - (hasHead ? HEAD_PX : 0) }}
          className="isolate"
        >
          <TileVisual
            tile={tile}
            compactTile
            transparentBackground
            presentationMode={isViewMode}
            motion={reveal.motion}
            onRequestExpand={isExpandable(tile) ? expand : undefined}
          />
        </div>
        {isViewMode ? (
          <span className={cx('absolute right-3', hasHead ? 'top-3' : 'top-1.5')}>
            <TileLoadMark tile={tile} />
          </span>
        ) : (
          <ResizeCorner tile={tile} arranging={arranging} />
        )}
        {liveSize && (
          <output className="absolute right-6 bottom-2 rounded-md bg-accent px-2 py-0.5 font-medium text-accent-fg text-sm tabular-nums shadow-low">
            {formatTileColSpan(liveSize.colSpan)} · {liveSize.heightPx}px
          </output>
        )}
      </section>
    </div>
  )
})
