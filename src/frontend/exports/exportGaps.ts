/*
 * Finds the columns whose content an export leaves out, and words the notes on what else a file
 * may lack: the end of long texts and the rows past the cap.
 */
import { countOf } from '@/shared/counts'
import type { RowValues } from '@/shared/data/cellValue'
import { isPlaceholder } from '@/shared/data/placeholders'
import { type ExportColumn, MAX_EXPORT_ROWS, type ResultsExportFormat } from '@/shared/exports/resultsExport'
import { cellReader } from '@/shared/grid/rows/cellText'
import { MAX_EXCEL_CELL_LENGTH } from '@/shared/worksheets/limits'

/**
 * The word boundary lets `varbinary(50)` and `long raw` match but not `binary_float`, where an
 * underscore follows.
 */
const BINARY_TYPE = /^(?:bytea|(?:tiny|medium|long)?blob|(?:var)?binary|image|(?:long )?raw)\b/i

/** The columns whose content can't be exported. For rows that aren't loaded, only the type can tell. */
export const findUnexportedColumns = (
  columns: readonly ExportColumn[],
  rows: readonly RowValues[],
  hasMoreRows: boolean,
): string[] =>
  columns
    .filter(({ name, dataType }) => {
      const read = cellReader(name)
      // One placeholder among the loaded rows is enough. The type counts only while rows are
      // missing, so a `blob` column that is fully loaded and holds only nulls isn't listed.
      return (hasMoreRows && BINARY_TYPE.test(dataType)) || rows.some((row) => isPlaceholder(read(row)))
    })
    .map(({ name }) => name)

export const describeUnexportedColumns = (names: readonly string[], format: ResultsExportFormat): string =>
  `The content of ${countOf(names.length, 'column')} isn't exported: ${names.join(', ')}. ` +
  `The file holds ${format === 'sql' ? 'NULL' : 'a placeholder'} in its place.`

export const describeShortenedCells = (count: number): string =>
  `A workbook's cell holds ${MAX_EXCEL_CELL_LENGTH.toLocaleString()} characters: the end of ${countOf(count, 'longer text')} is missing.`

export const ROW_CAP_NOTE = `An export holds at most the first ${MAX_EXPORT_ROWS.toLocaleString()} rows of a query.`
