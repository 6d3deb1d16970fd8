/*
 * Draws the column titles above the file list as buttons that report which column was pressed. It
 * holds no order itself: `sort` comes from the caller, and `onSort` passes on only the column, so
 * the choice of direction is made elsewhere. The grid is the one the rows use.
 */
import { ArrowDown, ArrowUp } from 'lucide-react'
import { cx } from '@/frontend/ui/cx'
import { columns } from './FileRow'
import type { Sort, SortColumn } from './folderRows'

/**
 * In the order of the cells in `FileRow`; both fill the same grid from left to right, so they have
 * to change together.
 */
const heads: { column: SortColumn; title: string }[] = [
  { column: 'name', title: 'Name' },
  { column: 'size', title: 'Size' },
  { column: 'changed', title: 'Changed' },
]

export const FileListHead = ({ sort, onSort }: { sort: Sort; onSort: (column: SortColumn) => void }) => (
  // The gutter is that of the list below, so that the columns stand in line.
  <div className="overflow-hidden border-line border-y bg-subtle px-1.5 [scrollbar-gutter:stable]">
    <div className={cx(columns, 'h-7 text-secondary text-sm')}>
      {heads.map(({ column, title }) => {
        // Decides the pressed state, the spoken label and whether the arrow can be seen.
        const isSorted = sort.column === column
        // Each head has an arrow, but it is transparent on the columns not sorted by, so the
        // titles don't shift when the order changes.
        const Arrow = sort.descending ? ArrowDown : ArrowUp
        return (
          <button
            key={column}
            type="button"
            aria-pressed={isSorted}
            aria-label={
              isSorted
                ? `${title}, sorted ${sort.descending ? 'downwards' : 'upwards'}`
                : `Sort by ${title.toLowerCase()}`
            }
            onClick={() => onSort(column)}
            className={cx(
              'group/head flex h-6 items-center gap-1 rounded-sm font-semibold transition-colors hover:text-strong',
              column !== 'name' && 'flex-row-reverse',
              isSorted && 'text-strong',
            )}
          >
            {title}
            <Arrow className={cx('size-3', !isSorted && 'opacity-0')} />
          </button>
        )
      })}
    </div>
  </div>
)
