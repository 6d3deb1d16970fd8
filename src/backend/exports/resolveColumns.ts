import type { RowValues } from '@/shared/data/cellValue'

/** The names of the fields, in their order: the given ones, or else those of the first row. */
export const resolveColumns = (
  columns: readonly { name: string }[] | undefined,
  rows: readonly RowValues[],
): string[] => (columns?.length ? columns.map(({ name }) => name) : Object.keys(rows[0] ?? {}))
