/*
 * Shows what the exported file will look like and warns of what it will lack. Figures and sample
 * rows come from the dialog store's preview once there is one, and until then from the rows
 * already loaded. The warnings are worked out separately, from the columns, the loaded rows and
 * the chosen scope.
 */
import { useMemo } from 'react'
import { FilePreview } from '@/frontend/common/FilePreview'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Callout } from '@/frontend/ui/Callout'
import { MAX_EXPORT_ROWS } from '@/shared/exports/resultsExport'
import { cellReader, formatCellRawText } from '@/shared/grid/rows/cellText'
import { PREVIEW_ROWS, useExportDialog } from './exportDialogStore'
import { describeUnexportedColumns, findUnexportedColumns, ROW_CAP_NOTE } from './exportGaps'

const PREVIEW_COLUMNS = 5

/** An estimate until the back end has measured the rows. */
const BYTES_PER_ROW = 96

/** What the file will lack. */
const Gaps = () => {
  const {
    columns,
    rows,
    sql,
    totalRowCount,
    hasUncountedRows = false,
  } = useWorkbenchStore((state) => state.exportModal)
  const format = useExportDialog((state) => state.format)
  // The full scope counts as a new run only if there is SQL to run; otherwise the warnings
  // consider just the loaded rows.
  const runsAgain = useExportDialog((state) => state.scope === 'full_query') && Boolean(sql)
  // With 4 rows loaded of 1,234, more will follow that can't be looked at here, so the search for
  // unexported columns is told so.
  const hasMoreRows = runsAgain && (hasUncountedRows || totalRowCount > rows.length)
  const unexported = useMemo(
    () => findUnexportedColumns(columns, rows, hasMoreRows),
    [columns, rows, hasMoreRows],
  )
  return (
    <>
      {runsAgain && totalRowCount > MAX_EXPORT_ROWS && (
        <Callout kind="warning" title="The file will be incomplete.">
          {ROW_CAP_NOTE}
        </Callout>
      )}
      {unexported.length > 0 && (
        <Callout kind="warning">{describeUnexportedColumns(unexported, format)}</Callout>
      )}
    </>
  )
}

export const ExportPreview = () => {
  const { columns, rows, hasUncountedRows } = useWorkbenchStore((state) => state.exportModal)
  const isOpenEnded = useExportDialog((state) => state.scope === 'full_query') && hasUncountedRows
  const filename = useExportDialog((state) => state.filename)
  const preview = useExportDialog((state) => state.preview)
  // Before the first preview, 4 loaded rows are put at 4 × 96 = 384 bytes.
  const { rowCount, estimatedBytes, previewRows } = preview ?? {
    rowCount: rows.length,
    estimatedBytes: rows.length * BYTES_PER_ROW,
    previewRows: rows,
  }
  // The sample is cut to five columns, while the fact line below still counts all of them.
  const titles = columns.slice(0, PREVIEW_COLUMNS).map(({ name }) => name)
  // map also passes the index and the array of titles to cellReader, which matters if its
  // parameters change.
  const readers = titles.map(cellReader)
  return (
    <FilePreview
      filename={filename}
      facts={[`${rowCount.toLocaleString()}${isOpenEnded ? '+' : ''} rows`, `${columns.length} cols`]}
      bytes={estimatedBytes}
      titles={titles}
      rows={previewRows
        .slice(0, PREVIEW_ROWS)
        .map((row) => readers.map((read) => formatCellRawText(read(row))))}
    >
      <Gaps />
    </FilePreview>
  )
}
