import type { RowValues } from '@/shared/data/cellValue'
import type { ExportColumn } from '@/shared/exports/resultsExport'

/** The fields, in their order: the given ones, or else those of the first row, whose types nobody knows. */
export const resolveColumns = (
  columns: readonly ExportColumn[] | undefined,
  rows: readonly RowValues[],
): readonly ExportColumn[] =>
  columns?.length ? columns : Object.keys(rows[0] ?? {}).map((name) => ({ name, dataType: '' }))
