import { type ReactNode, useRef } from 'react'
import { cx } from '@/frontend/ui/cx'
import { surface } from './surface'
import { usePlaced } from './usePlaced'

interface HoverCardProps {
  anchor: Element
  /** Its width. */
  className?: string
  children: ReactNode
}

/** A tooltip of several lines over a mark of a drawing, above everything. It shows while it is mounted. */
export const HoverCard = ({ anchor, className, children }: HoverCardProps) => {
  const ref = useRef<HTMLDivElement>(null)
  usePlaced(ref, anchor, { side: 'top', align: 'center', gap: 10 })
  return (
    <div
      ref={ref}
      popover="manual"
      role="tooltip"
      style={{ pointerEvents: 'none' }}
      className={cx(
        surface,
        'inset-auto overflow-hidden rounded-xl transition-opacity starting:opacity-0',
        className,
      )}
    >
      <div className="flex flex-col gap-1.5 px-3 py-2.5 text-sm">{children}</div>
    </div>
  )
}

/** One of its lines: a name at the left, what it comes to at the right. */
export const HoverFact = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="flex justify-between gap-4">
    <span className="truncate text-muted">{label}</span>
    <span className="max-w-2/3 shrink-0 truncate font-medium tabular-nums">{children}</span>
  </div>
)
