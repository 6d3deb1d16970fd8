import { Check } from 'lucide-react'
import { cx } from './cx'

/** Marks the chosen one among cards or pictures. */
export const CheckBadge = ({ className }: { className?: string }) => (
  <span
    className={cx('grid size-4 shrink-0 place-items-center rounded-full bg-accent text-accent-fg', className)}
  >
    <Check className="size-2.5 stroke-[3.5]" />
  </span>
)
