import type { ShelfItem } from '@/shared/insights/shelfItem'

/** For data without a figure of their own. */
export const countRows = (field: string): ShelfItem => ({ field, aggregation: 'COUNT', alias: 'Count' })

/** Other counts are of the cells that hold something. */
export const isRowCount = ({ field, aggregation, alias, countsRows }: ShelfItem): boolean =>
  aggregation === 'COUNT' && (alias === 'Count' || field === '__rows__' || countsRows === true)

/** What counts rows does so under any name. */
export const renameItem = (item: ShelfItem, alias: string | undefined): ShelfItem => ({
  ...item,
  alias,
  ...(isRowCount(item) && { countsRows: true }),
})
