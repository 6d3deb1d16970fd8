import { FileCode2 } from 'lucide-react'
import { toggleActiveQuery } from '@/frontend/ai/conversationStore'
import type { WorkAtHand } from '@/frontend/ai/workAtHand'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { countOf } from '@/shared/counts'

/** Says what is sent besides the schema. */
export const ActiveQueryStrip = ({ work: { sql, title, error, isIncluded } }: { work: WorkAtHand }) => (
  <section
    aria-label="Active query"
    className={cx(
      'shrink-0 border-b py-1 pr-2 pl-3 text-sm',
      error ? 'border-rose-fg/50 bg-rose/50' : 'border-line',
    )}
  >
    <div className="flex items-center gap-1.5">
      <FileCode2 className={isIncluded ? 'text-accent' : 'text-muted'} />
      <Truncate className={isIncluded ? 'font-medium' : 'text-muted'}>
        {isIncluded ? `Reading ${title}` : `${title} excluded`}
      </Truncate>
      <span className="shrink-0 text-muted">· {countOf(sql.split('\n').length, 'line')}</span>
      {error && (
        <Tag tone="rose" writing="words">
          + error
        </Tag>
      )}
      <Button size="small" variant="muted" className="ml-auto" onClick={() => void toggleActiveQuery()}>
        {isIncluded ? 'Exclude' : 'Include'}
      </Button>
    </div>
    {error && (
      <p className="pb-0.5 pl-5 text-rose-fg text-xs">The error text may quote values from your data.</p>
    )}
  </section>
)
