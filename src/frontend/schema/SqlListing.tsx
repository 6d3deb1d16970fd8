import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { useInspectedSource } from '@/frontend/schema/useInspectedSource'
import { cx } from '@/frontend/ui/cx'

// The editor's grammar is large, and the text can be read without its colours.
const SqlText = lazyPart(() => import('@/frontend/common/sql/SqlText'), 'SqlText')

interface SqlListingProps {
  label: string
  sql: string
  className?: string
}

/** SQL of the active connection, to read and to select. The keyboard scrolls it, too. */
export const SqlListing = ({ label, sql, className }: SqlListingProps) => {
  const { dialect } = useInspectedSource()
  return (
    <section
      // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be within reach of the keyboard
      tabIndex={0}
      aria-label={label}
      className={cx('select-text overflow-auto -outline-offset-2', className)}
    >
      <pre className="whitespace-pre-wrap font-mono text-sm leading-5 [overflow-wrap:anywhere]">
        <AwaitParts fallback={sql}>
          <SqlText sql={sql} dialect={dialect} />
        </AwaitParts>
      </pre>
    </section>
  )
}
