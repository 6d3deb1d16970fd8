/*
 * Renders rows through column definitions: each column supplies a heading and a function that
 * turns a row into cell content. The wrapper scrolls while the head sticks to its top edge. A row
 * may be followed by a second, full-width table row with further content, and a table without rows
 * can show a sentence instead.
 */
import { Fragment, type ReactNode } from 'react'
import { cx } from './cx'

export interface DataColumn<Row> {
  /**
   * Doubles as the React key of the column's cells unless `key` is set, so two columns with the
   * same title need keys of their own.
   */
  title: string
  /** Needed where titles may repeat. */
  key?: string
  /**
   * Called for each row on each render. The result stays on one line and is cut off where it is
   * too wide.
   */
  cell: (row: Row) => ReactNode
  /** Figures stand on the right in digits of one width. */
  numeric?: boolean
}

interface DataTableProps<Row> {
  'aria-label': string
  columns: readonly DataColumn<Row>[]
  rows: readonly Row[]
  /**
   * Must be unique among the rows and stay with its row when the order changes, or React mixes up
   * the state of cells and opened panels.
   */
  rowKey: (row: Row) => string
  /** Opens under a row, over the whole width. */
  below?: (row: Row) => ReactNode
  /** Said when there are no rows. */
  empty?: string
  /**
   * Goes to the scrolling wrapper, while the label goes to the table itself.
   */
  className?: string
}

/** A small list in columns. The head stays while the rows scroll. */
export const DataTable = <Row,>({
  columns,
  rows,
  rowKey,
  below,
  empty,
  className,
  ...rest
}: DataTableProps<Row>) => (
  <div className={cx('overflow-auto rounded-lg border border-line', className)}>
    <table className="w-full border-separate border-spacing-0" {...rest}>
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
      <tbody>
        {rows.map((row) => {
          // The caller decides which rows are open: a falsy result adds no second row. With four
          // columns, an opened one spans all four.
          const opened = below?.(row)
          return (
            <Fragment key={rowKey(row)}>
              <tr className="*:border-line not-last:*:border-b">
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
