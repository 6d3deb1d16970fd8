import type { ReactNode } from 'react'
import { cx } from './cx'
import type { Icon } from './icon'
import { type Tone, toneLook } from './tone'

const writings = {
  capitals: 'font-semibold text-2xs uppercase tracking-[0.04em]',
  /** A figure or a few words. */
  words: 'font-medium text-xs tabular-nums',
  /** The name of a database object. */
  code: 'font-mono text-xs',
}

/** A small uppercase label for what something is: LOCAL, PRODUCTION, BETA. */
export const Tag = ({
  tone = 'neutral',
  icon: Icon,
  writing = 'capitals',
  children,
}: {
  tone?: Tone
  icon?: Icon
  writing?: keyof typeof writings
  children: ReactNode
}) => (
  <span
    className={cx(
      'inline-block max-w-full shrink-0 truncate rounded-sm px-1.5 align-middle',
      writings[writing],
      toneLook[tone],
    )}
  >
    {Icon && <Icon className="mr-1 -ml-px inline size-2.5 align-[-1.5px]" />}
    {children}
  </span>
)
