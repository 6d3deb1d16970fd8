import { Fragment, type ReactNode } from 'react'
import { cx } from './cx'
import { roving } from './roving'

export interface DataColumn<Row> {
  title: string
  /** Needed where titles may repeat. */
  key?: string
  cell: (row: Row) => ReactNode
  /** Figures stand on the right in digits of one width. */
  numeric?: boolean
}

interface DataTableProps<Row> {
  'aria-label': string
  columns: readonly DataColumn<Row>[]
  rows: readonly Row[]
  rowKey: (row: Row) => string
  /** The key of the selected row. */
  selected?: string
  /** Makes the rows selectable, with the arrow keys too. */
  onSelect?: (row: Row) => void
  /** Opens under a row, over the whole width. */
  below?: (row: Row) => ReactNode
  /** Said when there are no rows. */
  empty?: string
  className?: string
}

/** A small list in columns. The head stays while the rows scroll. */
export const DataTable = <Row,>({
  columns,
  rows,
  rowKey,
  selected,
  onSelect,
  below,
  empty,
  className,
  ...rest
}: DataTableProps<Row>) => (
  <div className={cx('overflow-auto rounded-lg border border-line', className)}>
    <table className="w-full border-separate border-spacing-0" role={onSelect && 'grid'} {...rest}>
      <thead className="sticky top-0 z-1 bg-subtle text-secondary text-sm">
        <tr>
          {columns.map(({ title, key = title, numeric }) => (
            <th
              key={key}
              scope="col"
              className={cx(
                'h-7 whitespace-nowrap border-hairline border-b px-3 font-semibold',
                numeric ? 'text-right' : 'text-left',
              )}
            >
              {title}
            </th>
          ))}
        </tr>
      </thead>
      <tbody {...(onSelect && roving('vertical'))}>
        {rows.map((row) => {
          const key = rowKey(row)
          const opened = below?.(row)
          return (
            <Fragment key={key}>
              <tr
                data-roving={onSelect && 0}
                aria-selected={onSelect && key === selected}
                onClick={() => onSelect?.(row)}
                onKeyDown={(event) => {
                  // Buttons within the row handle these keys themselves.
                  if (event.target !== event.currentTarget) return
                  if (event.key !== 'Enter' && event.key !== ' ') return
                  event.preventDefault()
                  onSelect?.(row)
                }}
                className={cx(
                  'transition-colors -outline-offset-2 *:border-line not-last:*:border-b',
                  onSelect && (key === selected ? 'bg-pick' : 'hover:bg-hover'),
                )}
              >
                {columns.map(({ title, key = title, cell, numeric }) => (
                  <td
                    key={key}
                    className={cx(
                      'h-7 max-w-80 truncate px-3',
                      numeric && 'text-right font-mono text-sm tabular-nums',
                    )}
                  >
                    {cell(row)}
                  </td>
                ))}
              </tr>
              {opened && (
                <tr>
                  <td colSpan={columns.length}>{opened}</td>
                </tr>
              )}
            </Fragment>
          )
        })}
        {rows.length === 0 && empty && (
          <tr>
            <td colSpan={columns.length} className="h-14 px-3 text-center text-muted">
              {empty}
            </td>
          </tr>
        )}
      </tbody>
    </table>
  </div>
)
