import type { RowValues } from '@/shared/data/cellValue'

/** For what takes a look at every cell: many tiles and metrics ask it of the same rows, which never change. */
export const oncePerColumn = <Found>(find: (rows: RowValues[], field: string) => Found): typeof find => {
  const known = new WeakMap<RowValues[], Map<string, { found: Found }>>()
  return (rows, field) => {
    const columns = known.get(rows) ?? new Map<string, { found: Found }>()
    const { found } = columns.get(field) ?? { found: find(rows, field) }
    known.set(rows, columns.set(field, { found }))
    return found
  }
}
