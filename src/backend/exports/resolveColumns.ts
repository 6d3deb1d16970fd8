import type { RowValues } from '@/shared/data/cellValue'
import type { ExportColumn } from '@/shared/exports/resultsExport'

/** The given columns in their order, or else those of the first row, without types. */
export const resolveColumns = (
  columns: readonly ExportColumn[] | undefined,
  rows: readonly RowValues[],
): readonly ExportColumn[] =>
  columns?.length ? columns : Object.keys(rows[0] ?? {}).map((name) => ({ name, dataType: '' }))
