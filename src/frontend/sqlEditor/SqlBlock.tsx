import { cx } from '@/frontend/ui/cx'

interface SqlBlockProps {
  label: string
  sql: string
  /** Long lines go on below instead of beyond the edge. */
  wraps?: boolean
}

/** A statement to read before it runs. The keyboard scrolls it, too. */
export const SqlBlock = ({ label, sql, wraps }: SqlBlockProps) => (
  <section
    // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be within reach of the keyboard
    tabIndex={0}
    aria-label={label}
    className="max-h-36 select-text overflow-auto rounded-lg border border-line bg-subtle px-3 py-2"
  >
    <pre
      className={cx('font-mono text-sm leading-5', wraps && 'whitespace-pre-wrap [overflow-wrap:anywhere]')}
    >
      {sql}
    </pre>
  </section>
)
