/*
 * Shows its children in a manual popover with the dialog role and hands it to useLayer as a layer
 * of kind panel. Presses elsewhere therefore don't close it, and Escape asks it to close only when
 * pressed inside it.
 */
import { type ReactNode, useRef } from 'react'
import { cx } from '@/frontend/ui/cx'
import type { SheetProps } from './Sheet'
import { surface } from './surface'
import { layerEvents, useLayer } from './useLayer'

interface PanelSurfaceProps extends Pick<SheetProps, 'busy' | 'onClose'> {
  /** Its heading is `${id}-title`. */
  id: string
  className: string
  children: ReactNode
}

/** A panel above the window that leaves the window in use, and the focus where it is. */
export const PanelSurface = ({ id, busy = false, onClose, className, children }: PanelSurfaceProps) => {
  const ref = useRef<HTMLDivElement>(null)
  useLayer(ref, {
    kind: 'panel',
    // While busy this returns false, which tells the caller that the panel stays, and onClose
    // isn't run.
    dismiss: () => {
      if (!busy) onClose()
      return !busy
    },
    // The focus moves only to content marked data-autofocus; without any, the optional call does
    // nothing.
    show: (element) => {
      if (!element.matches(':popover-open')) element.showPopover()
      element.querySelector<HTMLElement>('[data-autofocus]')?.focus()
    },
  })
  return (
    <div
      ref={ref}
      popover="manual"
      role="dialog"
      tabIndex={-1}
      aria-labelledby={`${id}-title`}
      aria-busy={busy}
      className={cx(
        surface,
        'flex-col overflow-hidden transition-[opacity,translate] duration-160 open:flex starting:open:opacity-0',
        className,
      )}
      {...layerEvents}
    >
      {children}
    </div>
  )
}
