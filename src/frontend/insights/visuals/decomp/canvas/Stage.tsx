import { Maximize, Minus, Plus, RotateCcw } from 'lucide-react'
import { useLayoutEffect, useState } from 'react'
import { shallow } from 'zustand/shallow'
import { type Entrance, useWhileEntering } from '@/frontend/insights/motion/entrance'
import type { DecompScene } from '@/frontend/insights/visuals/decomp/decompScene'
import { Button } from '@/frontend/ui/Button'
import { Caption } from '@/frontend/ui/Caption'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tag } from '@/frontend/ui/Tag'
import type { DecompLayoutResult } from '@/shared/insights/engine/decomp/computeDecompLayout'
import { keyOf } from '@/shared/insights/engine/decomp/decompDimensions'
import { boxOf } from './CardSlot'
import { RootCard } from './cards'
import { LevelColumn } from './LevelColumn'
import { type StageView, ZOOM_MAX, ZOOM_MIN } from './useStageView'
import '@/frontend/ui/tabTrack.css'
import './decomp.css'

/** Under a column, for the button that folds it. */
const FOLD_ROOM = 44
/** Under the tree, so that its last card or button clears the zoom bar. */
const ZOOM_BAR_ROOM = 44
/** What the zoom bar takes of the lower right corner. */
const ZOOM_BAR_WIDTH = 200
/** Cards are drawn this far beyond the view, and drawn anew after scrolling as far. */
const BAND = 600
const LEVEL_STAGGER_MS = 90

/** The visible part of the stage, in steps so coarse that scrolling seldom redraws. */
const useSight = ({ element, scale }: StageView) => {
  const [sight, setSight] = useState({ top: 0, bottom: 2 * BAND, width: 0, height: 0 })
  useLayoutEffect(() => {
    if (!element) return
    const look = () => {
      const { scrollTop, clientWidth, clientHeight } = element
      const seen = {
        top: (Math.floor(scrollTop / scale / BAND) - 1) * BAND,
        bottom: (Math.ceil((scrollTop + clientHeight) / scale / BAND) + 1) * BAND,
        width: clientWidth,
        height: clientHeight,
      }
      setSight((held) => (shallow(held, seen) ? held : seen))
    }
    look()
    const sizes = new ResizeObserver(look)
    sizes.observe(element)
    element.addEventListener('scroll', look)
    return () => {
      sizes.disconnect()
      element.removeEventListener('scroll', look)
    }
  }, [element, scale])
  return sight
}

const ZoomBar = ({ view, onReset }: { view: StageView; onReset: () => void }) => (
  <fieldset
    aria-label="Tree zoom and canvas controls"
    className="absolute right-3 bottom-3 flex items-center rounded-lg border border-hairline bg-surface/92 p-0.5 shadow-card backdrop-blur-sm"
  >
    <IconButton
      size="small"
      icon={Minus}
      label="Zoom out"
      tooltip="Zoom out (10%)"
      disabled={view.zoom <= ZOOM_MIN}
      onClick={view.handleZoomOut}
    />
    <span className="w-10 text-center font-medium text-secondary text-xs tabular-nums">
      {Math.round(view.zoom * 100)}%
    </span>
    <IconButton
      size="small"
      icon={Plus}
      label="Zoom in"
      tooltip="Zoom in (10%)"
      disabled={view.zoom >= ZOOM_MAX}
      onClick={view.handleZoomIn}
    />
    <span className="mx-1 h-4 w-px bg-line" />
    <Button
      variant="muted"
      size="small"
      icon={Maximize}
      title="Fit entire tree in view"
      onClick={view.handleFitView}
    >
      Fit
    </Button>
    <IconButton size="small" icon={RotateCcw} label="Reset zoom to 100%" onClick={onReset} />
  </fieldset>
)

interface StageProps {
  scene: DecompScene
  layout: DecompLayoutResult
  view: StageView
  label: string
  /** The stage has no room for the zoom bar, and fades at edges that hide a part of the tree. */
  isNarrow: boolean
  entrance: Entrance | undefined
  onResetView: () => void
}

/** The root and a column of cards for each level, on a ground that scrolls and zooms. */
export const Stage = ({ scene, layout, view, label, isNarrow, entrance, onResetView }: StageProps) => {
  const { tree } = scene
  const { scale } = view
  const { totalWidth: width, columns } = layout
  const sight = useSight(view)
  const isUnfolded = tree.levels.some((level) => level.isOtherExpanded)
  const treeHeight = layout.totalHeight + (isUnfolded ? FOLD_ROOM : 0)
  const reachesZoomBar =
    !isNarrow &&
    width * scale + ZOOM_BAR_WIDTH > sight.width &&
    treeHeight * scale + ZOOM_BAR_ROOM > sight.height
  const height = treeHeight + (reachesZoomBar ? ZOOM_BAR_ROOM / scale : 0)
  // Only the first levels appear with a delay. A level that the user adds appears at once.
  const opening = useWhileEntering(entrance, LEVEL_STAGGER_MS)
  return (
    <section aria-label={label} className="relative min-h-0 flex-1">
      <div ref={view.ref} className={cx('decomp-stage h-full overflow-auto', isNarrow && 'tab-track')}>
        <div
          className="overflow-clip"
          style={{ width: Math.ceil(width * scale), height: Math.ceil(height * scale) }}
        >
          <div className="relative isolate origin-top-left" style={{ width, height, scale }}>
            <div className="absolute flex items-center justify-between px-1" style={boxOf(layout.rootHeader)}>
              <Caption>Total</Caption>
              <Tag tone="mint">{tree.aggregation}</Tag>
            </div>
            <RootCard scene={scene} rect={layout.rootRect} />
            {columns.map((column, position) => (
              <LevelColumn
                key={`${entrance?.epoch} ${column.level.levelIndex} ${keyOf(column.level)}`}
                scene={scene}
                column={column}
                sight={sight}
                moves={entrance !== undefined}
                delayMs={opening ? opening.delayMs + LEVEL_STAGGER_MS * position : 0}
              />
            ))}
          </div>
        </div>
      </div>
      {tree.root.recordCount === 0 && (
        <p
          role="status"
          className="pointer-events-none absolute top-14 left-1/2 -translate-x-1/2 whitespace-nowrap rounded-full border border-amber-fg/25 bg-amber px-3 py-1 font-medium text-amber-fg text-sm shadow-card"
        >
          No matching rows after active filters
        </p>
      )}
      {!isNarrow && <ZoomBar view={view} onReset={onResetView} />}
    </section>
  )
}
