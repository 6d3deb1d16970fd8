/*
 * Draws the floating frame beside the rail and keeps it in place. The frame is a manual popover
 * that useLayer shows and dismisses; a ResizeObserver calls placeBubble, which writes left, top
 * and the --caret variable straight to the element's style, so moving it needs no render. The role
 * decides the rest: a dialog is a flyout that takes the pointer, a tooltip lets it through.
 */
import { type ComponentProps, useEffect, useLayoutEffect, useRef } from 'react'
import { cx } from '@/frontend/ui/cx'
import { surface } from '@/frontend/ui/overlay/surface'
import { useLayer } from '@/frontend/ui/overlay/useLayer'
import { pageZoom } from '@/frontend/ui/pageZoom'
import { clamp } from '@/shared/clamp'

const FLYOUT_GAP_PX = 8
const FLYOUT_RISE_PX = 10
const TOP_SAFE_MARGIN_PX = 56
const BOTTOM_SAFE_MARGIN_PX = 12
const CARET_MARGIN_PX = 12

/** Beside the rail and inside the window, with the caret pointing at the button. */
const placeBubble = (bubble: HTMLElement, button: Element, isFlyout: boolean) => {
  // Rects and innerHeight are divided by the zoom, while offsetHeight is used as it is; mixing the
  // two scales would shift the bubble unless the zoom is 1.
  const zoom = pageZoom()
  const box = button.getBoundingClientRect()
  const railRight = (button.closest('nav') ?? button).getBoundingClientRect().right / zoom
  const middle = (box.top + box.height / 2) / zoom
  const height = bubble.offsetHeight
  const wanted = isFlyout ? box.top / zoom - FLYOUT_RISE_PX : middle - height / 2
  // Math.max keeps the range from turning over when the bubble is taller than the room; top is
  // then 56. At zoom 1 in an 800px window, a 300px flyout may start at 488 at the lowest: for a
  // 32px button at 600 it wants 590, gets 488, and the caret goes to 616 - 488 = 128.
  const lowest = Math.max(TOP_SAFE_MARGIN_PX, window.innerHeight / zoom - height - BOTTOM_SAFE_MARGIN_PX)
  const top = Math.round(clamp(wanted, TOP_SAFE_MARGIN_PX, lowest))
  const caret = Math.round(clamp(middle - top, CARET_MARGIN_PX, height - CARET_MARGIN_PX))
  bubble.style.left = `${Math.round(railRight + FLYOUT_GAP_PX)}px`
  bubble.style.top = `${top}px`
  bubble.style.setProperty('--caret', `${caret}px`)
}

interface RailBubbleProps
  extends Pick<ComponentProps<'div'>, 'aria-label' | 'children' | 'onPointerEnter' | 'onPointerLeave'> {
  role: 'dialog' | 'tooltip'
  button: Element
  onDismiss: () => void
}

/** The frame of the rail's tooltips and flyouts. */
export const RailBubble = ({ button, onDismiss, children, ...rest }: RailBubbleProps) => {
  const ref = useRef<HTMLDivElement>(null)
  const isFlyout = rest.role === 'dialog'
  useLayer(ref, {
    kind: 'floating',
    anchor: button,
    show: (element) => element.togglePopover(true),
    dismiss: () => {
      onDismiss()
      return true
    },
  })
  useLayoutEffect(() => {
    const bubble = ref.current
    if (!bubble) return
    // Observing reports once at the start, which gives the first placement, and again when the
    // content changes size, as when a filter shortens the list.
    const sizes = new ResizeObserver(() => placeBubble(bubble, button, isFlyout))
    sizes.observe(bubble)
    return () => sizes.disconnect()
  }, [button, isFlyout])
  useEffect(() => {
    window.addEventListener('blur', onDismiss)
    return () => window.removeEventListener('blur', onDismiss)
  }, [onDismiss])
  return (
    <div
      ref={ref}
      popover="manual"
      className={cx(
        surface,
        'inset-auto origin-[0_var(--caret)] overflow-visible transition-[opacity,translate,scale] starting:-translate-x-1.5 starting:scale-98 starting:opacity-0',
        'after:absolute after:top-(--caret) after:-left-1.25 after:size-2 after:-translate-y-1/2 after:rotate-45 after:border-hairline after:border-b after:border-l after:bg-inherit',
        // The strip before a flyout carries the pointer over the gap.
        isFlyout
          ? 'w-67 rounded-xl before:absolute before:-inset-y-2 before:-left-3 before:w-3.5'
          : 'rounded-lg',
      )}
      style={isFlyout ? undefined : { pointerEvents: 'none' }}
      {...rest}
    >
      {children}
    </div>
  )
}
