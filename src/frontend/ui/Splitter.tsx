import { useRef } from 'react'
import { cx } from './cx'
import { pageZoom } from './pageZoom'
import { keyedPane, movedPane, type PaneLimits, type PaneSide } from './paneSize'

interface SplitterProps extends PaneLimits {
  /** What is resized, such as "Sidebar width". */
  'aria-label': string
  title?: string
  /** The direction it moves in. */
  axis: 'x' | 'y'
  /** The side of the pane whose size this is. */
  pane: PaneSide
  size: number
  /** A double click goes back to this. */
  initial: number
  onResize: (size: number) => void
  /** After the last `onResize` of a drag, a key or a double click: the size to remember. */
  onResized?: (size: number) => void
  /** Draws no line, for panes that look separate without one. */
  bare?: boolean
}

/** The line between two panes: drag it, or focus it and use the arrow keys. */
export const Splitter = ({
  axis,
  pane,
  size,
  min,
  max,
  initial,
  onResize,
  onResized,
  bare,
  ...rest
}: SplitterProps) => {
  const grip = useRef({ at: 0, size })
  const limits = { min, max }
  const settleAt = (next: number) => {
    onResize(next)
    onResized?.(next)
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a rule can't be moved
    <div
      role="separator"
      tabIndex={0}
      aria-orientation={axis === 'x' ? 'vertical' : 'horizontal'}
      aria-valuenow={size}
      aria-valuemin={min}
      aria-valuemax={max}
      onPointerDown={(event) => {
        if (event.button !== 0) return
        event.currentTarget.setPointerCapture(event.pointerId)
        grip.current = { at: axis === 'x' ? event.clientX : event.clientY, size }
      }}
      onPointerMove={(event) => {
        if (!event.currentTarget.hasPointerCapture(event.pointerId)) return
        const moved = (axis === 'x' ? event.clientX : event.clientY) - grip.current.at
        onResize(movedPane(grip.current.size, moved / pageZoom(), pane, limits))
      }}
      onLostPointerCapture={() => onResized?.(size)}
      onKeyDown={(event) => {
        const next = keyedPane(event.key, size, pane, limits)
        if (next === undefined) return
        event.preventDefault()
        settleAt(next)
      }}
      onDoubleClick={() => settleAt(initial)}
      className={cx(
        'group relative z-1 shrink-0 touch-none outline-none',
        !bare && 'bg-line',
        // The area that takes the pointer is wider than the line.
        'before:absolute after:absolute after:rounded-full after:bg-accent after:opacity-0 after:transition-opacity hover:after:opacity-60 hover:after:delay-100 focus-visible:after:opacity-100 active:after:opacity-100',
        axis === 'x'
          ? 'w-px cursor-col-resize before:inset-x-[-4px] before:inset-y-0 after:inset-x-[-1px] after:inset-y-0'
          : 'h-px cursor-row-resize before:inset-x-0 before:inset-y-[-4px] after:inset-x-0 after:inset-y-[-1px]',
      )}
      {...rest}
    />
  )
}
