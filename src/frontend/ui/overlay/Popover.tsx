import { cloneElement, type ReactNode, useState } from 'react'
import { cx } from '@/frontend/ui/cx'
import { Floating } from './Floating'
import { pressOn } from './layers'
import type { Align, Side } from './place'
import { both, type Trigger } from './trigger'

interface PopoverProps {
  trigger: Trigger
  /** The accessible name. */
  label: string
  side?: Side
  align?: Align
  /** Width and padding; 12 px of padding when left out. */
  className?: string
  children: ReactNode | ((close: () => void) => ReactNode)
}

/** A small panel beside its trigger, for settings and details that need no dialog. */
export const Popover = ({ trigger, label, side, align, className = 'p-3', children }: PopoverProps) => {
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
        <Floating
          role="dialog"
          aria-label={label}
          anchor={anchor}
          side={side}
          align={align}
          className={cx('max-w-[min(560px,100%-16px)]', className)}
          onDismiss={() => {
            close()
            return true
          }}
          // Tab leads out of it and on through the page.
          onBlur={(event) => event.relatedTarget && pressOn(event.relatedTarget)}
        >
          {typeof children === 'function' ? children(close) : children}
        </Floating>
      )}
    </>
  )
}
