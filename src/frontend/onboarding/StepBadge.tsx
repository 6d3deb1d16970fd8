/*
 * Draws the small round mark of a step: its number while the step is next or waiting, and a check
 * icon read out as "Done" once it is done.
 */
import { Check } from 'lucide-react'
import { cx } from '@/frontend/ui/cx'

const looks = {
  next: 'bg-accent text-accent-fg',
  waiting: 'bg-sky text-sky-fg',
  done: 'bg-mint text-mint-fg',
}

interface StepBadgeProps {
  number: number
  state: keyof typeof looks
  className?: string
}

export const StepBadge = ({ number, state, className }: StepBadgeProps) => (
  <span
    className={cx(
      'grid size-5 shrink-0 place-items-center rounded-full font-semibold text-xs',
      looks[state],
      className,
    )}
  >
    {state === 'done' ? <Check role="img" aria-label="Done" className="size-3 stroke-3" /> : number}
  </span>
)
