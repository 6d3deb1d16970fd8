/*
 * Shows a heading row with optional icon, buttons and count above some content, and can fold that
 * content away. The open state belongs to the caller: a click or an arrow key only reports the
 * wanted state through `onToggle`, and the new `open` has to come back as a prop. Without
 * `onToggle` the head is a plain `h3`, and the content shows because only an `open` of exactly
 * false hides it.
 */
import { ChevronRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatCount } from '@/shared/counts'
import { cx } from './cx'
import type { Icon } from './icon'
import { Tooltip } from './overlay/Tooltip'
import { Truncate } from './Truncate'

/**
 * The union at the end ties `open` and `onToggle` together: a caller passes both or neither, so a
 * section can't fold without someone holding its state.
 */
type SectionProps = {
  title: string
  icon?: Icon
  /**
   * Zero is shown too; only leaving it out hides the count.
   */
  count?: number
  /** Makes the count a button that opens the things it counts. */
  countAction?: { label: string; run: () => void }
  /** Small icon buttons in the head. */
  actions?: ReactNode
  className?: string
  /** Left out when a list draws the members as rows of its own. */
  children?: ReactNode
} & ({ open: boolean; onToggle: (open: boolean) => void } | { open?: never; onToggle?: never })

const head = 'flex min-w-0 flex-1 items-center gap-1 font-semibold text-secondary text-xs'

interface SectionCountProps {
  title: string
  count: number
  action: SectionProps['countAction']
}

const SectionCount = ({ title, count, action }: SectionCountProps) => {
  const look = 'font-medium text-muted text-xs tabular-nums'
  const text = formatCount(count)
  if (!action) return <span className={look}>{text}</span>
  // The label gives the bare figure its context: a text of 12 under the title "Files" is read as
  // "12 in Files".
  return (
    <Tooltip text={action.label}>
      <button
        type="button"
        aria-label={`${text} in ${title}`}
        onClick={action.run}
        className={cx(
          look,
          'relative -mx-1 rounded-sm px-1 transition-colors hover:bg-pick hover:text-strong',
        )}
      >
        {text}
      </button>
    </Tooltip>
  )
}

/** A small heading with what belongs to it; with `open` and `onToggle` it folds. */
export const Section = ({
  title,
  icon: Icon,
  count,
  countAction,
  actions,
  open,
  onToggle,
  className,
  children,
}: SectionProps) => (
  <section className={className}>
    <header className="group relative flex h-6.5 items-center gap-1 pr-2 pl-1.5">
      {onToggle ? (
        <button
          type="button"
          data-roving="-1"
          aria-expanded={open}
          onClick={() => onToggle(!open)}
          onKeyDown={(event) => {
            // Keys other than these two give undefined and are left alone.
            const wanted = { ArrowRight: true, ArrowLeft: false }[event.key]
            // An arrow that asks for the present state is not used up: ArrowRight on an open
            // section returns before `preventDefault`, so a handler further out still sees an
            // untouched event. ArrowLeft on it goes on and calls `onToggle(false)`.
            if (wanted === undefined || wanted === open) return
            event.preventDefault()
            onToggle(wanted)
          }}
          className={cx(
            head,
            'h-full cover rounded-md text-left transition-colors after:-outline-offset-2 hover:text-strong',
          )}
        >
          <ChevronRight className={cx('size-3.5 transition-transform', open && 'rotate-90')} />
          {Icon && <Icon className="size-3.5" />}
          <Truncate>{title}</Truncate>
        </button>
      ) : (
        <h3 className={head}>
          {Icon && <Icon className="size-3.5" />}
          <Truncate>{title}</Truncate>
        </h3>
      )}
      {actions && (
        <span className="relative flex opacity-0 transition-opacity group-focus-within:opacity-100 group-hover:opacity-100">
          {actions}
        </span>
      )}
      {count !== undefined && <SectionCount title={title} count={count} action={countAction} />}
    </header>
    {open !== false && children}
  </section>
)
