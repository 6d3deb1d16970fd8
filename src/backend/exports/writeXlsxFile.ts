import type { RowValues } from '@/shared/data/cellValue'
import type { ResultsExportRequest } from '@/shared/exports/resultsExport'
import { cellReader } from '@/shared/grid/rows/cellText'
import { fitColumnWidths } from './fitColumnWidths'
import { replaceFile } from './replaceFile'
import { describeWorkbook } from './workbook/describeWorkbook'
import { writeZip } from './workbook/writeZip'

type SheetOptions = Pick<
  ResultsExportRequest,
  'sheetName' | 'includeHeaders' | 'autoFitColumns' | 'freezeHeaderRow'
>

/** One sheet, each value of its own kind. */
export const writeXlsxFile = async (
  filePath: string,
  columns: readonly string[],
  rows: RowValues[],
  { sheetName, includeHeaders, autoFitColumns, freezeHeaderRow }: SheetOptions,
): Promise<number> => {
  const hasHeader = includeHeaders !== false
  const columnWidths =
    autoFitColumns !== false
      ? await fitColumnWidths(columns, rows)
      : columns.map((name) => (hasHeader ? Math.max(12, Math.min(48, name.length + 4)) : 16))

  const listCells = function* () {
    if (hasHeader) yield columns
    const readers = columns.map(cellReader)
    for (const row of rows) yield readers.map((read) => read(row))
  }
  const sheet = {
    name: (sheetName || 'QueryResults').replace(/[\\/*?:[\]]/g, '_').slice(0, 31),
    columnWidths,
    rows: listCells(),
    hasBoldHeader: hasHeader,
    isHeaderFrozen: hasHeader && freezeHeaderRow !== false,
  }
  const workbook = describeWorkbook([sheet], { creator: 'Vorlund', created: new Date().toISOString() })
  return replaceFile(filePath, (file) => writeZip(file, workbook))
}
