import { type ComponentProps, useRef } from 'react'
import { cx } from '@/frontend/ui/cx'
import { focusFirst } from './focusFirst'
import type { Placement } from './place'
import { surface } from './surface'
import { both } from './trigger'
import { layerEvents, useLayer } from './useLayer'
import { type Anchor, usePlaced } from './usePlaced'

interface FloatingProps extends Omit<ComponentProps<'div'>, 'ref' | 'popover'>, Partial<Placement> {
  anchor: Anchor
  /** At least as wide as the anchor. */
  matchWidth?: boolean
  maxHeight?: number
  /** Leaves the focus where it is: for a list that is controlled from a field. */
  keepFocus?: boolean
  onDismiss: (cause: 'escape' | 'outside') => void
}

/** The surface under popovers, menus and lists: beside its anchor, above everything, closed by a press elsewhere. */
export const Floating = ({
  anchor,
  side = 'bottom',
  align = 'start',
  gap = 6,
  matchWidth,
  maxHeight,
  keepFocus,
  onDismiss,
  className,
  onKeyDown,
  ...rest
}: FloatingProps) => {
  const ref = useRef<HTMLDivElement>(null)
  usePlaced(ref, anchor, { side, align, gap }, { matchWidth, maxHeight })
  useLayer(ref, {
    kind: 'floating',
    anchor: anchor instanceof Element ? anchor : undefined,
    dismiss: (cause) => {
      onDismiss(cause)
      return true
    },
    show: (element) => {
      if (!keepFocus) focusFirst(element)
    },
  })
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: every user gives it a role
    <div
      ref={ref}
      popover="manual"
      tabIndex={-1}
      data-side={side}
      className={cx(
        surface,
        'inset-auto overflow-y-auto overscroll-contain rounded-xl',
        'transition-[opacity,translate] starting:opacity-0',
        'starting:data-[side=bottom]:-translate-y-1 starting:data-[side=top]:translate-y-1 starting:data-[side=left]:translate-x-1 starting:data-[side=right]:-translate-x-1',
        className,
      )}
      {...layerEvents}
      {...rest}
      onKeyDown={both(onKeyDown, (event) => layerEvents.onKeyDown?.(event))}
    />
  )
}
