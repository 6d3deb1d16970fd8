/*
 * Turns a drag on the column's edge into new widths for the caller, which owns the width. Pressing
 * captures the pointer, moving reports widths, and losing the capture ends the drag, also when the
 * system cancels it.
 */
import { useRef } from 'react'
import { pageZoom } from '@/frontend/ui/pageZoom'

interface ColumnResizerProps {
  name: string
  width: number
  onResize: (width: number) => void
  /** At the end of a drag. */
  onRelease?: () => void
  onAutoFit: () => void
}

/** The right edge of a column's head. */
export const ColumnResizer = ({ name, width, onResize, onRelease, onAutoFit }: ColumnResizerProps) => {
  const grip = useRef({ x: 0, width })
  return (
    // biome-ignore lint/a11y/useSemanticElements: a rule can't be dragged
    <div
      role="separator"
      aria-orientation="vertical"
      aria-label={`Resize ${name} column`}
      title="Drag to resize · Double-click to auto-fit"
      onPointerDown={(event) => {
        if (event.button !== 0) return
        // With the capture, moves still arrive after the pointer has left the narrow strip.
        event.currentTarget.setPointerCapture(event.pointerId)
        grip.current = { x: event.clientX, width }
      }}
      onPointerMove={(event) => {
        if (!event.currentTarget.hasPointerCapture(event.pointerId)) return
        // Measured from the start of the drag, so rounding doesn't add up. From width 120, 60
        // pixels at a zoom of 1.5 give 160.
        onResize(grip.current.width + (event.clientX - grip.current.x) / pageZoom())
      }}
      onLostPointerCapture={onRelease}
      onDoubleClick={onAutoFit}
      className="absolute inset-y-0 -right-1 z-1 w-2 cursor-col-resize touch-none after:absolute after:inset-y-0 after:left-[3px] after:w-0.5 after:bg-accent after:opacity-0 after:transition-opacity hover:after:opacity-60 active:after:opacity-100"
    />
  )
}
