import { X } from 'lucide-react'
import { type ComponentProps, useEffect, useRef } from 'react'
import { cx } from './cx'
import type { Icon } from './icon'
import { Truncate } from './Truncate'

interface TabProps extends Omit<ComponentProps<'div'>, 'onClick' | 'ref'> {
  icon?: Icon
  selected: boolean
  /** Holds changes that are not saved. */
  unsaved?: boolean
  onClick: () => void
  /** The cross, the middle button and Delete. */
  onClose?: () => void
}

/** One open thing in a `TabStrip`. */
export const Tab = ({
  icon: Icon,
  selected,
  unsaved,
  onClick,
  onClose,
  className,
  children,
  ...rest
}: TabProps) => {
  const tab = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const strip = tab.current?.parentElement
    if (!selected || !tab.current || !strip) return
    // By hand, because `scrollIntoView` moves the page around the strip too.
    const { offsetLeft: start, offsetWidth: width } = tab.current
    strip.scrollLeft = Math.min(start, Math.max(strip.scrollLeft, start + width - strip.clientWidth))
  }, [selected])
  return (
    <div
      ref={tab}
      role="presentation"
      onAuxClick={(event) => event.button === 1 && onClose?.()}
      className={cx(
        'group relative flex max-w-56 shrink-0 items-center border-x pb-px pl-2.75 transition-colors',
        onClose ? 'pr-1' : 'pr-2.75',
        selected
          ? 'border-line bg-surface font-medium text-strong before:absolute before:-inset-x-px before:top-0 before:h-0.5 before:bg-accent'
          : 'border-transparent text-secondary hover:text-strong',
        className,
      )}
      {...rest}
    >
      <button
        type="button"
        role="tab"
        data-roving="0"
        aria-selected={selected}
        aria-keyshortcuts={onClose && 'Delete'}
        onClick={onClick}
        onKeyDown={(event) => event.key === 'Delete' && onClose?.()}
        className="flex h-full min-w-0 items-center gap-1.75 cover rounded-sm after:-outline-offset-3"
      >
        {Icon && <Icon />}
        <Truncate>{children}</Truncate>
        {unsaved && <span className="sr-only">, unsaved</span>}
      </button>
      {(unsaved || onClose) && (
        // The tab's own words and keys say the same.
        <span
          aria-hidden="true"
          className="relative ml-0.5 grid size-4.5 shrink-0 place-items-center *:col-start-1 *:row-start-1"
        >
          {unsaved && (
            <span
              className={cx(
                'size-1.5 rounded-full bg-warm transition-opacity',
                onClose && 'group-hover:opacity-0',
              )}
            />
          )}
          {onClose && (
            <button
              type="button"
              tabIndex={-1}
              title="Close"
              onMouseDown={(event) => event.preventDefault()}
              onClick={onClose}
              className={cx(
                'grid size-4.5 place-items-center rounded-sm text-secondary transition hover:bg-pick hover:text-strong group-hover:opacity-100',
                (unsaved || !selected) && 'opacity-0',
              )}
            >
              <X className="size-3.5" />
            </button>
          )}
        </span>
      )}
    </div>
  )
}
