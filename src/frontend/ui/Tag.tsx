import type { ReactNode } from 'react'
import { cx } from './cx'
import { type Tone, toneLook } from './tone'

/** A small uppercase label for what something is: LOCAL, PRODUCTION, BETA. */
export const Tag = ({ tone = 'neutral', children }: { tone?: Tone; children: ReactNode }) => (
  <span
    className={cx(
      'inline-block max-w-full shrink-0 truncate rounded-sm px-1.5 align-middle font-semibold text-2xs uppercase tracking-[0.04em]',
      toneLook[tone],
    )}
  >
    {children}
  </span>
)
