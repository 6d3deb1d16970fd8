import type { ShelfItem } from '@/shared/insights/shelfItem'

/** Where there is no field either. */
export const ROW_COUNT = { field: '__rows__', aggregation: 'COUNT', alias: 'Row Count' } as const

/** For data without a figure of their own. */
export const countRows = (field: string): ShelfItem => ({ field, aggregation: 'COUNT', alias: 'Count' })

/** Other counts are of the cells that hold something. */
export const isRowCount = ({ field, aggregation, alias, countsRows }: ShelfItem): boolean =>
  aggregation === 'COUNT' && (alias === 'Count' || field === ROW_COUNT.field || countsRows === true)

/** What counts rows does so under any name. */
export const renameItem = (item: ShelfItem, alias: string | undefined): ShelfItem => ({
  ...item,
  alias,
  ...(isRowCount(item) && { countsRows: true }),
})
