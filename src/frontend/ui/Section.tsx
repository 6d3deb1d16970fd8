import { ChevronRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { cx } from './cx'
import { Truncate } from './Truncate'

type SectionProps = {
  title: string
  count?: number
  /** Small icon buttons in the head. */
  actions?: ReactNode
  className?: string
  children: ReactNode
} & ({ open: boolean; onToggle: (open: boolean) => void } | { open?: never; onToggle?: never })

const head = 'flex min-w-0 flex-1 items-center gap-1 font-semibold text-secondary text-xs'

/** A small heading with what belongs to it; with `open` and `onToggle` it folds. */
export const Section = ({ title, count, actions, open, onToggle, className, children }: SectionProps) => (
  <section className={className}>
    <header className="group relative flex h-6.5 items-center gap-1 pr-2 pl-1.5">
      {onToggle ? (
        <button
          type="button"
          data-roving="-1"
          aria-expanded={open}
          onClick={() => onToggle(!open)}
          onKeyDown={(event) => {
            const wanted = { ArrowRight: true, ArrowLeft: false }[event.key]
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
          <Truncate>{title}</Truncate>
        </button>
      ) : (
        <h3 className={head}>
          <Truncate>{title}</Truncate>
        </h3>
      )}
      {actions && (
        <span className="relative flex opacity-0 transition-opacity group-focus-within:opacity-100 group-hover:opacity-100">
          {actions}
        </span>
      )}
      {count !== undefined && (
        <span className="font-medium text-muted text-xs tabular-nums">{count.toLocaleString('en-US')}</span>
      )}
    </header>
    {open !== false && children}
  </section>
)
