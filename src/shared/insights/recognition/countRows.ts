import type { ShelfItem } from '@/shared/insights/shelfItem'

/** For data without a figure of their own. */
export const countRows = (field: string): ShelfItem => ({ field, aggregation: 'COUNT', alias: 'Count' })
