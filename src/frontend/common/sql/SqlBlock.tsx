import type { ReactNode } from 'react'
import { cx } from '@/frontend/ui/cx'

const heights = { short: 'max-h-36', medium: 'max-h-64', whole: '' }

/** Whole lines where they are short enough. */
const PART = /.{1,5000}(?<=\n|$)|.{1,5000}/gsu

/**
 * Only what is in sight is laid out: a script can be megabytes long, and so can a line. The parts are inline, since a
 * copy would have a line break behind each block.
 */
const PlainText = ({ text }: { text: string }) =>
  text.match(PART)?.map((part, index) => (
    <span
      // biome-ignore lint/suspicious/noArrayIndexKey: the text is replaced as a whole
      key={index}
      className="inline-block w-full align-top [contain-intrinsic-height:auto_2000px] [content-visibility:auto]"
    >
      {part}
    </span>
  ))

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
      {typeof children === 'string' ? <PlainText text={children} /> : children}
    </pre>
  </figure>
)
