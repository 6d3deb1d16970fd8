import { ChevronDown } from 'lucide-react'
import { rowLimitChoices } from '@/frontend/common/rowLimitChoices'
import { Menu } from '@/frontend/ui/overlay/Menu'
import { Tag } from '@/frontend/ui/Tag'
import type { ResultSet } from '@/shared/data/queryResult'
import { type RowSummary, summarizeRows } from './summarizeRows'

interface RowLimitIndicatorProps extends RowSummary, Pick<ResultSet, 'leftOut'> {
  /** Absent when no rows were loaded, and while others are on their way. */
  executionTimeMs: number | undefined
  /** 0: all rows. */
  activeLimit?: number
  /** What a choice does. */
  helperNote?: string
  disabled?: boolean
  onSelectLimit: (limit: number) => void
}

/** How many rows came back and how long that took; opens the choice of how many may come. */
export const RowLimitIndicator = ({
  executionTimeMs,
  activeLimit,
  helperNote,
  disabled,
  leftOut,
  onSelectLimit,
  ...rows
}: RowLimitIndicatorProps) => (
  <>
    {leftOut && <Tag tone="amber">{leftOut}</Tag>}
    <Menu
      trigger={
        <button
          type="button"
          disabled={disabled}
          title="Click to change row limit (5,000, 10,000, 50,000, 100,000, or All)"
          className="inline-flex h-5.5 shrink-0 items-center gap-1 whitespace-nowrap rounded-full bg-mint px-2.5 font-medium text-mint-fg text-xs tabular-nums transition-[filter] enabled:hover:brightness-95 disabled:opacity-60 dark:enabled:hover:brightness-115"
        >
          {executionTimeMs === undefined ? 'Row Limit' : `${summarizeRows(rows)} · ${executionTimeMs} ms`}
          <ChevronDown className="-mr-0.5 size-3" />
        </button>
      }
      entries={[
        { kind: 'heading', label: 'Row Limit', note: helperNote },
        ...rowLimitChoices(activeLimit, onSelectLimit),
      ]}
    />
  </>
)
