import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { DataTable } from '@/frontend/ui/DataTable'
import { Truncate } from '@/frontend/ui/Truncate'
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader, formatCellRawText } from '@/shared/grid/rows/cellText'
import { PREVIEW_ROWS, useExportDialog } from './exportDialogStore'
import { formatByteEstimate } from './formatByteEstimate'

const PREVIEW_COLUMNS = 5

/** For as long as the back end has not told better. */
const BYTES_PER_ROW = 96

interface PreviewRow {
  key: string
  row: RowValues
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
