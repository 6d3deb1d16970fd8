import { type RefObject, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useCornerRoom } from '@/frontend/ui/cornerRoom'
import { clamp } from '@/shared/clamp'
import { scrollScale } from './scrollScale'

interface ScrollView {
  /** How far the rows are scrolled, in their own pixels. */
  top: number
  left: number
  width: number
  /** The room for the rows, below the head. */
  height: number
}

const isSameView = (a: ScrollView, b: ScrollView) =>
  a.top === b.top && a.left === b.left && a.width === b.width && a.height === b.height

const LINE_HEIGHT = 40

/**
 * The part of the rows that is on screen. Rows taller than an element may be are scrolled on a smaller scale:
 * the scroll bar still reaches every row, and the wheel moves as far as usual.
 */
export const useScrollView = (
  scroller: RefObject<HTMLDivElement | null>,
  rowsHeight: number,
  headHeight: number,
) => {
  const [view, setView] = useState<ScrollView>({ top: 0, left: 0, width: 0, height: 0 })
  const { canvasHeight, ratio, lastTop } = scrollScale(rowsHeight + useCornerRoom(), view.height)
  const isScaled = ratio > 1
  /** The exact position, which may lie between two steps of the scroll bar. */
  const exact = useRef({ scrollTop: 0, top: 0 })

  const read = useEffectEvent(() => {
    const element = scroller.current
    if (!element) return
    const { scrollTop, scrollLeft: left, clientWidth: width, clientHeight } = element
    const top = isScaled && scrollTop === exact.current.scrollTop ? exact.current.top : scrollTop * ratio
    const next = { top, left, width, height: Math.max(0, clientHeight - headHeight) }
    setView((previous) => (isSameView(previous, next) ? previous : next))
  })

  const scrollTo = ({ top = view.top, left = view.left }: { top?: number; left?: number }) => {
    const element = scroller.current
    if (!element) return
    const target = clamp(top, 0, lastTop)
    element.scrollLeft = left
    element.scrollTop = target / ratio
    exact.current = { scrollTop: element.scrollTop, top: target }
    const { scrollTop, scrollLeft } = element
    // `view` may have a newer size than at the last drawing.
    setView((latest) => ({ ...latest, top: isScaled ? target : scrollTop, left: scrollLeft }))
  }
  const scrollBy = useEffectEvent((x: number, y: number) =>
    flushSync(() => scrollTo({ top: view.top + y, left: view.left + x })),
  )

  useLayoutEffect(() => {
    const element = scroller.current
    if (!element) return
    read()
    // The rows move in the same frame as the scroll bar.
    const follow = () => flushSync(read)
    const sizes = new ResizeObserver(follow)
    sizes.observe(element)
    element.addEventListener('scroll', follow, { passive: true })
    return () => {
      sizes.disconnect()
      element.removeEventListener('scroll', follow)
    }
  }, [scroller])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another head leaves another height for the rows
  useLayoutEffect(read, [headHeight])

  useLayoutEffect(() => {
    const element = scroller.current
    if (!element || !isScaled) return
    const onWheel = (event: WheelEvent) => {
      if (event.ctrlKey) return
      event.preventDefault()
      const unit = event.deltaMode === WheelEvent.DOM_DELTA_PIXEL ? 1 : LINE_HEIGHT
      scrollBy(event.deltaX * unit, event.deltaY * unit)
    }
    element.addEventListener('wheel', onWheel, { passive: false })
    return () => element.removeEventListener('wheel', onWheel)
  }, [scroller, isScaled])

  // Fewer rows than a moment ago: the scroll bar follows only after this frame.
  return { view: { ...view, top: Math.min(view.top, lastTop) }, canvasHeight, scrollTo }
}
