import { Pin, X } from 'lucide-react'
import { type ComponentProps, useEffect, useRef } from 'react'
import { cx } from './cx'
import type { Icon } from './icon'
import { Tooltip } from './overlay/Tooltip'
import { shortcutText } from './shortcut'
import { TruncateMiddle } from './TruncateMiddle'

/** How many pixels of the neighbouring tabs stay in sight beside the tab. */
const PEEK = 28

/**
 * Scrolls the strip just far enough to show a tab, now and whenever a width changes. `scrollIntoView` would
 * move the page around the strip too. Returns a function that stops this.
 */
const keepInSight = (tab: HTMLElement) => {
  const strip = tab.parentElement
  if (!strip) return
  const observer = new ResizeObserver(() => {
    const { offsetLeft: start, offsetWidth: width } = tab
    const least = start + width + PEEK - strip.clientWidth
    strip.scrollLeft = Math.min(start - PEEK, Math.max(strip.scrollLeft, least))
  })
  for (const element of [strip, ...strip.children]) observer.observe(element)
  return () => observer.disconnect()
}

interface TabProps extends Omit<ComponentProps<'div'>, 'onClick' | 'ref' | 'title'> {
  icon?: Icon
  title: string
  /** Its accessible name, where that says more than the title. */
  label?: string
  tooltip: string
  selected: boolean
  /** A preview: the next one takes its place. */
  preview?: boolean
  /** Holds changes that are not saved. */
  unsaved?: boolean
  onClick: () => void
  /** The cross, the middle button and Delete. */
  onClose?: () => void
  /** For a pinned tab, in place of the cross. */
  onUnpin?: () => void
}

interface EndButtonProps extends ComponentProps<'button'> {
  icon: Icon
  tooltip: string
}

/** For the pointer alone: a tab list may hold only tabs, and the keys have Delete and the tab's menu. */
const EndButton = ({ icon: Icon, tooltip, className, ...rest }: EndButtonProps) => (
  <Tooltip text={tooltip} side="bottom">
    <button
      type="button"
      aria-hidden
      tabIndex={-1}
      onMouseDown={(event) => event.preventDefault()}
      className={cx(
        'relative ml-0.5 grid size-4 shrink-0 place-items-center rounded-sm text-secondary transition hover:bg-pick hover:text-strong',
        className,
      )}
      {...rest}
    >
      <Icon className="size-3.5" />
    </button>
  </Tooltip>
)

/** One open thing in a `TabStrip`. */
export const Tab = ({
  icon: Icon,
  title,
  label,
  tooltip,
  selected,
  preview,
  unsaved,
  onClick,
  onClose,
  onUnpin,
  className,
  ...rest
}: TabProps) => {
  const tab = useRef<HTMLDivElement>(null)
  useEffect(() => (selected && tab.current ? keepInSight(tab.current) : undefined), [selected])
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the button in it takes the keys
    <div
      ref={tab}
      role="presentation"
      onMouseDown={(event) => {
        // The middle button would start to scroll the strip.
        if (event.button === 1) event.preventDefault()
      }}
      onAuxClick={(event) => event.button === 1 && onClose?.()}
      className={cx(
        'group relative flex max-w-54.5 shrink-0 items-center border-x pb-px pl-2.75 transition-colors',
        onClose || onUnpin ? 'pr-1' : 'pr-2.75',
        selected
          ? 'border-line bg-surface font-medium text-strong before:absolute before:-inset-x-px before:top-0 before:h-0.5 before:bg-accent in-data-[edge=bottom]:before:top-auto in-data-[edge=bottom]:before:bottom-0'
          : 'border-transparent text-secondary hover:text-strong',
        className,
      )}
      {...rest}
    >
      <Tooltip text={tooltip} side="bottom">
        <button
          type="button"
          role="tab"
          data-roving="0"
          aria-label={label}
          aria-selected={selected}
          aria-keyshortcuts={onClose && 'Delete'}
          onClick={onClick}
          onKeyDown={(event) => event.key === 'Delete' && onClose?.()}
          className="flex h-full min-w-0 items-center gap-1.75 cover rounded-sm after:-outline-offset-3"
        >
          {Icon && <Icon />}
          <span
            data-title={title}
            className={cx(
              // As wide as when it is selected, so that its neighbours stay where they are.
              'grid min-w-0 after:invisible after:h-0 after:overflow-hidden after:font-medium after:content-[attr(data-title)]',
              preview && 'italic',
            )}
          >
            <TruncateMiddle>{title}</TruncateMiddle>
          </span>
          {unsaved && <span className="sr-only">, unsaved</span>}
        </button>
      </Tooltip>
      {unsaved && (
        <Tooltip text="Unsaved changes" side="bottom">
          <span className="relative ml-1 grid size-3 shrink-0 place-items-center">
            <span className="size-1.5 rounded-full bg-warm" />
          </span>
        </Tooltip>
      )}
      {onUnpin ? (
        <EndButton icon={Pin} tooltip="Unpin tab" onClick={onUnpin} />
      ) : (
        onClose && (
          <EndButton
            icon={X}
            data-series="close-tab"
            tooltip={`Close tab (${shortcutText('CmdOrCtrl+W')})`}
            onClick={onClose}
            className={selected ? undefined : 'opacity-0 group-hover:opacity-100'}
          />
        )
      )}
    </div>
  )
}
