import type { ReactNode } from 'react'
import { cx } from '@/frontend/ui/cx'
import { PlainSql } from './PlainSql'

const heights = { short: 'max-h-36', medium: 'max-h-64', whole: '' }

interface SqlBlockProps {
  label: string
  height?: keyof typeof heights
  /** Plain text, or a `SqlText`. */
  children: ReactNode
}

/** A statement to read before it runs. The keyboard scrolls it, too. */
export const SqlBlock = ({ label, height = 'short', children }: SqlBlockProps) => (
  <figure
    // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be within reach of the keyboard
    tabIndex={0}
    aria-label={label}
    className={cx(
      'select-text overflow-auto rounded-lg border border-line bg-subtle px-3 py-2',
      heights[height],
    )}
  >
    <pre className="whitespace-pre-wrap font-mono text-sm leading-5 [overflow-wrap:anywhere]">
      {typeof children === 'string' ? <PlainSql sql={children} /> : children}
    </pre>
  </figure>
)
