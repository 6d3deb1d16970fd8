import type { CellValue } from '@/shared/data/cellValue'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { Failure } from '@/shared/outcome'
import { sameName } from '@/shared/sql/sameName'

export interface ColumnValueEntry {
  column: string
  value: CellValue
}

/** The columns and values that a statement will name, or why it can't be made. */
export type ResolvedEntries = { ok: true; entries: ColumnValueEntry[] } | Failure

/** Letter case and spaces around the name count only where a column is called exactly so. */
export const findColumn = (columns: readonly CatalogColumn[], name: string): CatalogColumn | undefined =>
  columns.find((column) => column.name === name) ??
  columns.find((column) => sameName(column.name, name.trim()))
