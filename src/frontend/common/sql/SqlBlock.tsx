import type { ReactNode } from 'react'
import { cx } from '@/frontend/ui/cx'

const heights = { short: 'max-h-36', medium: 'max-h-64', whole: '' }

const BLOCK_OF_LINES = /(?:.*\n){1,100}|.+/g

/** Only the lines in sight are laid out: a script can be megabytes long. */
const PlainText = ({ text }: { text: string }) =>
  text.match(BLOCK_OF_LINES)?.map((lines, index) => (
    <span
      // biome-ignore lint/suspicious/noArrayIndexKey: the text is replaced as a whole
      key={index}
      className="block [contain-intrinsic-height:auto_2000px] [content-visibility:auto]"
    >
      {lines}
    </span>
  ))

interface SqlBlockProps {
  label: string
  height?: keyof typeof heights
  /** Long lines go on below instead of beyond the edge. */
  wraps?: boolean
  /** Plain text, or a `SqlText`. */
  children: ReactNode
}

/** A statement to read before it runs. The keyboard scrolls it, too. */
export const SqlBlock = ({ label, height = 'short', wraps, children }: SqlBlockProps) => (
  <figure
    // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be within reach of the keyboard
    tabIndex={0}
    aria-label={label}
    className={cx(
      'select-text overflow-auto rounded-lg border border-line bg-subtle px-3 py-2',
      heights[height],
    )}
  >
    <pre
      className={cx('font-mono text-sm leading-5', wraps && 'whitespace-pre-wrap [overflow-wrap:anywhere]')}
    >
      {typeof children === 'string' ? <PlainText text={children} /> : children}
    </pre>
  </figure>
)
