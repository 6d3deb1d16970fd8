import type { ReactNode } from 'react'
import { cx } from './cx'

interface CaptionProps {
  as?: 'span' | 'h3'
  className?: string
  children: ReactNode
}

/** A few words in small capitals, over or beside the controls that they name. */
export const Caption = ({ as: Element = 'span', className, children }: CaptionProps) => (
  <Element
    className={cx(
      'flex items-center gap-1.5 whitespace-nowrap font-semibold text-2xs text-muted uppercase tracking-[0.06em]',
      className,
    )}
  >
    {children}
  </Element>
)
