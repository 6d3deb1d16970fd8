import { useMemo } from 'react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Callout } from '@/frontend/ui/Callout'
import { DataTable } from '@/frontend/ui/DataTable'
import { Truncate } from '@/frontend/ui/Truncate'
import type { RowValues } from '@/shared/data/cellValue'
import { MAX_EXPORT_ROWS } from '@/shared/exports/resultsExport'
import { cellReader, formatCellRawText } from '@/shared/grid/rows/cellText'
import { PREVIEW_ROWS, useExportDialog } from './exportDialogStore'
import { describeUnexportedColumns, findUnexportedColumns, ROW_CAP_NOTE } from './exportGaps'
import { formatByteEstimate } from './formatByteEstimate'

const PREVIEW_COLUMNS = 5

/** For as long as the back end has not told better. */
const BYTES_PER_ROW = 96

interface PreviewRow {
  key: string
  row: RowValues
}

/** What the file will lack. */
const Gaps = () => {
  const { columns, rows, sql, totalRowCount } = useWorkbenchStore((state) => state.exportModal)
  const format = useExportDialog((state) => state.format)
  const runsAgain = useExportDialog((state) => state.scope === 'full_query') && Boolean(sql)
  const hasMoreRows = runsAgain && totalRowCount > rows.length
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

/** How the file begins, and how long it gets. */
export const ExportPreview = () => {
  const { columns, rows } = useWorkbenchStore((state) => state.exportModal)
  const filename = useExportDialog((state) => state.filename)
  const preview = useExportDialog((state) => state.preview)
  const { rowCount, estimatedBytes, previewRows } = preview ?? {
    rowCount: rows.length,
    estimatedBytes: rows.length * BYTES_PER_ROW,
    previewRows: rows,
  }
  return (
    <section aria-label="Preview" className="flex flex-col gap-1.5">
      <div className="flex items-baseline gap-3 text-sm">
        <Truncate className="flex-1 font-mono text-secondary">{filename}</Truncate>
        <span className="shrink-0 text-muted tabular-nums">
          {`${rowCount.toLocaleString()} rows · ${columns.length} cols · ${formatByteEstimate(estimatedBytes)}`}
        </span>
      </div>
      <Gaps />
      <DataTable
        aria-label="First rows"
        className="[&>table]:table-fixed [&_th]:truncate"
        columns={columns.slice(0, PREVIEW_COLUMNS).map(({ name }) => {
          const read = cellReader(name)
          return {
            title: name,
            cell: ({ row }: PreviewRow) => (
              <Truncate className="font-mono text-sm">{formatCellRawText(read(row))}</Truncate>
            ),
          }
        })}
        rows={previewRows.slice(0, PREVIEW_ROWS).map((row, index) => ({ row, key: String(index) }))}
        rowKey={({ key }) => key}
      />
    </section>
  )
}
