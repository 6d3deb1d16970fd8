import { cloneElement, type ReactNode, useState } from 'react'
import { cx } from '@/frontend/ui/cx'
import { Floating } from './Floating'
import { pressOn } from './layers'
import type { Align, Side } from './place'
import { both, type Trigger } from './trigger'

interface PanelProps {
  /** The accessible name. */
  label: string
  side?: Side
  align?: Align
  /** Width and padding; 12 px of padding when left out. */
  className?: string
}

interface PopoverPanelProps extends PanelProps {
  /** For the `aria-controls` of the opening button, so that a press on it isn't a press elsewhere. */
  id?: string
  anchor: Element
  onClose: () => void
  children: ReactNode
}

/** The panel alone, open while it is mounted: for panels that don't open only by a press on their anchor. */
export const PopoverPanel = ({ label, className = 'p-3', onClose, ...rest }: PopoverPanelProps) => (
  <Floating
    role="dialog"
    aria-label={label}
    className={cx('max-w-[min(576px,100%-16px)]', className)}
    onDismiss={onClose}
    // Tab leads out of it and on through the page.
    onBlur={(event) => event.relatedTarget && pressOn(event.relatedTarget)}
    {...rest}
  />
)

interface PopoverProps extends PanelProps {
  trigger: Trigger
  children: ReactNode | ((close: () => void) => ReactNode)
}

/** A small panel beside its trigger, for settings and details that need no dialog. */
export const Popover = ({ trigger, children, ...panel }: PopoverProps) => {
  const [anchor, setAnchor] = useState<Element | null>(null)
  const close = () => setAnchor(null)
  return (
    <>
      {cloneElement(trigger, {
        'aria-haspopup': 'dialog',
        'aria-expanded': anchor !== null,
        onClick: both(trigger.props.onClick, (event) => setAnchor(anchor ? null : event.currentTarget)),
      })}
      {anchor && (
        <PopoverPanel anchor={anchor} onClose={close} {...panel}>
          {typeof children === 'function' ? children(close) : children}
        </PopoverPanel>
      )}
    </>
  )
}
