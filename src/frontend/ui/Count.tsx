import { formatCount } from '@/shared/counts'
/** How many there are, behind a heading. */
export const Count = ({ value }: { value: number }) => (
  <span className="inline-block h-4.5 min-w-4.5 shrink-0 rounded-full bg-sky px-1.75 text-center font-medium text-sky-fg text-xs leading-4.5 tabular-nums">
    {formatCount(value)}
  </span>
)
