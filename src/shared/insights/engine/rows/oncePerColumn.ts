import type { RowValues } from '@/shared/data/cellValue'
import { getOrMake } from '@/shared/getOrMake'

/** For what takes a look at every cell: many tiles and metrics ask it of the same rows, which never change. */
export const oncePerColumn = <Found>(find: (rows: RowValues[], field: string) => Found): typeof find => {
  const known = new WeakMap<RowValues[], Map<string, { found: Found }>>()
  return (rows, field) => {
    const columns = getOrMake(known, rows, () => new Map<string, { found: Found }>())
    return getOrMake(columns, field, () => ({ found: find(rows, field) })).found
  }
}
