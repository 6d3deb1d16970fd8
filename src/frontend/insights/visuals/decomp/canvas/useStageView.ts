import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { prefersStill } from '@/frontend/ui/prefersStill'
import { clamp } from '@/shared/clamp'
import type { DecompLayoutResult } from '@/shared/insights/engine/decomp/computeDecompLayout'

export const ZOOM_MIN = 0.5
export const ZOOM_MAX = 1.5
/** A tree that would need a smaller scale is scrolled instead: its cards would be hard to read. */
const LEAST_SCALE = 0.7
const ZOOM_STEP = 0.1
const SCROLL_BAR_PX = 12
const PAN_MS = 340
/** The room beside a column that is scrolled into view. */
const COLUMN_MARGIN = 48

/** Rounded, so that steps land on tenths. */
const clampZoom = (zoom: number): number => Math.round(clamp(zoom, ZOOM_MIN, ZOOM_MAX) * 100) / 100

/** The scale at which the tree fits a stage of that width, beside its scroll bar. */
export const fitScale = (width: number, { totalWidth }: DecompLayoutResult): number =>
  clamp(Math.floor((100 * (width - SCROLL_BAR_PX)) / totalWidth) / 100, LEAST_SCALE, 1)

interface StageOptions {
  autoPan: boolean
  /** The user's zoom is relative to it. */
  fittedScale: number
}

/** How the stage is zoomed and scrolled. None of it is stored. */
export const useStageView = (layout: DecompLayoutResult, { autoPan, fittedScale }: StageOptions) => {
  const [element, setElement] = useState<HTMLElement | null>(null)
  const [zoom, setZoom] = useState(1)
  const scale = zoom * fittedScale
  const frame = useRef(0)

  const smoothPanToLeft = (targetLeft: number) => {
    if (!element) return
    cancelAnimationFrame(frame.current)
    const from = element.scrollLeft
    const way = clamp(targetLeft, 0, element.scrollWidth - element.clientWidth) - from
    if (prefersStill() || Math.abs(way) < 2) return element.scrollBy({ left: way })
    const began = performance.now()
    const step = () => {
      const share = Math.min(1, (performance.now() - began) / PAN_MS)
      element.scrollLeft = from + way * (1 - (1 - share) ** 5)
      if (share < 1) frame.current = requestAnimationFrame(step)
    }
    frame.current = requestAnimationFrame(step)
  }

  useEffect(() => {
    if (!element) return
    // The user's own scrolling always wins over a pan.
    const cancelAutoPan = () => cancelAnimationFrame(frame.current)
    const handleStageWheel = (event: WheelEvent) => {
      cancelAutoPan()
      if (!event.ctrlKey && !event.metaKey) return
      event.preventDefault()
      setZoom((now) => clampZoom(now + (event.deltaY < 0 ? ZOOM_STEP : -ZOOM_STEP)))
    }
    // React's wheel listener is passive, and couldn't keep the browser from zooming the page.
    element.addEventListener('wheel', handleStageWheel, { passive: false })
    element.addEventListener('pointerdown', cancelAutoPan)
    return () => {
      cancelAutoPan()
      element.removeEventListener('wheel', handleStageWheel)
      element.removeEventListener('pointerdown', cancelAutoPan)
    }
  }, [element])

  const showNewestColumn = useEffectEvent(() => {
    const newest = layout.columns.at(-1)
    if (!autoPan || !element || !newest) return
    const { scrollLeft, clientWidth } = element
    const right = (newest.header.x + newest.header.w + COLUMN_MARGIN) * scale
    if (right <= scrollLeft + clientWidth - 36) return
    // Its parent rests a quarter in from the left, unless the stage is too narrow for both.
    smoothPanToLeft(Math.max(newest.parentRect.x * scale - 0.24 * clientWidth, right - clientWidth))
  })
  const levelCount = layout.columns.length
  const lastLevelCount = useRef(levelCount)
  useEffect(() => {
    if (levelCount > lastLevelCount.current) showNewestColumn()
    lastLevelCount.current = levelCount
  }, [levelCount])

  return {
    element,
    ref: setElement,
    zoom,
    scale,
    smoothPanToLeft,
    handleZoomIn: () => setZoom(clampZoom(zoom + ZOOM_STEP)),
    handleZoomOut: () => setZoom(clampZoom(zoom - ZOOM_STEP)),
    showColumn: (position: number) =>
      smoothPanToLeft((layout.columns[position]?.header.x ?? 0) * scale - COLUMN_MARGIN),
    handleFitView: () => {
      if (!element) return
      const across = Math.max(200, element.clientWidth - 24) / layout.totalWidth
      // A tree that is no taller than its stage has been given the stage's height.
      const down = Math.max(180, element.clientHeight) / layout.totalHeight
      setZoom(clampZoom(Math.floor((Math.min(across, down, 1) / fittedScale) * 100) / 100))
      smoothPanToLeft(0)
    },
    reset: () => {
      cancelAnimationFrame(frame.current)
      setZoom(1)
      element?.scrollTo({ left: 0, top: 0, behavior: prefersStill() ? 'instant' : 'smooth' })
    },
  }
}

export type StageView = ReturnType<typeof useStageView>
