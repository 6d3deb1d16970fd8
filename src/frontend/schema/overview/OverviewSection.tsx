import type { ReactNode } from 'react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import type { Icon } from '@/frontend/ui/icon'
import { Truncate } from '@/frontend/ui/Truncate'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { type Tone, toneLook } from '@/frontend/ui/tone'
import type { LibraryViewCategory } from '@/shared/library/libraryCategory'

interface OverviewSectionProps {
  icon: Icon
  title: string
  badge?: ReactNode
  note: string
  /** The library category that lists all items of this section. */
  viewAll?: LibraryViewCategory | false
  action?: ReactNode
  children: ReactNode
}

/** A card with a few of the database's things. */
export const OverviewSection = ({
  icon: Icon,
  title,
  badge,
  note,
  viewAll,
  action,
  children,
}: OverviewSectionProps) => {
  const openLibraryTab = useWorkbenchStore((state) => state.openLibraryTab)
  return (
    <section aria-label={title} className="overflow-hidden rounded-xl border border-line shadow-low">
      <header className="flex h-9 items-center gap-2 border-line border-b bg-subtle px-3.5">
        <span className="text-muted">
          <Icon />
        </span>
        <h2 className="min-w-0 font-semibold">
          <Truncate>{title}</Truncate>
        </h2>
        {badge}
        <Truncate className="ml-auto shrink-99 text-muted text-sm tabular-nums">{note}</Truncate>
        <span className="-mr-2 flex gap-0.5 empty:hidden">
          {viewAll && (
            <Button size="small" variant="quiet" onClick={() => openLibraryTab(viewAll)}>
              View all →
            </Button>
          )}
          {action}
        </span>
      </header>
      {children}
    </section>
  )
}

/** The rows of a section, or what it says without any. */
export const OverviewList = ({ empty, children }: { empty?: ReactNode; children: ReactNode[] }) =>
  children.length > 0 ? (
    <ul className="divide-y divide-line">{children}</ul>
  ) : (
    <div className="grid grid-cols-1 justify-items-center gap-3 text-pretty px-3.5 py-6 text-center text-muted wrap-anywhere">
      {empty}
    </div>
  )

interface OverviewRowProps {
  name: string
  isCode?: boolean
  /** Below the name. */
  detail?: ReactNode
  onOpen: () => void
  /** Figures, pills and buttons at its end. */
  children?: ReactNode
}

/** Opens its thing wherever it is pressed, but for the buttons that it holds. */
export const OverviewRow = ({ name, isCode, detail, onOpen, children }: OverviewRowProps) => (
  <li className="relative flex min-h-10 items-center gap-1.5 px-3.5 py-2 transition-colors hover:bg-hover">
    <div className="mr-2 min-w-0 flex-1">
      <button
        type="button"
        onClick={onOpen}
        className="block max-w-full cover text-left after:-outline-offset-2"
      >
        {isCode ? (
          <Truncate className="relative z-1 font-mono text-sm leading-5">{name}</Truncate>
        ) : (
          <TruncateMiddle className="relative z-1 font-medium">{name}</TruncateMiddle>
        )}
      </button>
      {detail && <div className="truncate text-muted text-xs tabular-nums">{detail}</div>}
    </div>
    {children}
  </li>
)

/** A figure or two at the end of a row. */
export const FigurePill = ({ tone = 'neutral', children }: { tone?: Tone; children: ReactNode }) => (
  <span className={cx('shrink-0 rounded-full px-2 py-0.5 font-medium text-xs tabular-nums', toneLook[tone])}>
    {children}
  </span>
)

interface RowButtonProps {
  /** The row's name: several rows have the same button. */
  of: string
  onClick: () => void
  children: string
}

export const RowButton = ({ of, onClick, children }: RowButtonProps) => (
  <Button size="small" aria-label={`${children}: ${of}`} onClick={onClick}>
    {children}
  </Button>
)
