/*
 * Draws the export dialog from two stores. The workbench store holds what is exported, namely the
 * rows, their count and their connection, while the dialog store holds how: format, scope, names
 * and options. Inputs write back through change or selectFormat, and the submit button starts
 * handleExport. The fields on show depend on the format, and the preview at the bottom reads the
 * same stores by itself.
 */
import { CodeXml, Download, FileBracesCorner, FileSpreadsheet, FileText } from 'lucide-react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { Field } from '@/frontend/ui/Field'
import type { Icon } from '@/frontend/ui/icon'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { Spinner } from '@/frontend/ui/Spinner'
import { TextField } from '@/frontend/ui/TextField'
import { TilePicker } from '@/frontend/ui/TilePicker'
import type { ResultsExportFormat } from '@/shared/exports/resultsExport'
import { keysOf } from '@/shared/keysOf'
import { ExportPreview } from './ExportPreview'
import { useExportDialog } from './exportDialogStore'

/**
 * Typing this as a Record over the format type makes the compiler ask for a label and an icon when
 * a format is added.
 */
const FORMATS: Record<ResultsExportFormat, { label: string; icon: Icon }> = {
  xlsx: { label: 'Excel Workbook', icon: FileSpreadsheet },
  csv: { label: 'Comma-Separated', icon: FileText },
  json: { label: 'JSON Array', icon: FileBracesCorner },
  sql: { label: 'SQL INSERT', icon: CodeXml },
}

/**
 * The order of the keys above is meant to be the order of the tiles. The extension is made from
 * the key itself, so "xlsx" is shown with the detail ".xlsx".
 */
const FORMAT_CARDS = keysOf(FORMATS).map((value) => ({ value, detail: `.${value}`, ...FORMATS[value] }))

/**
 * Subscribes to the format alone, so typing a file name gives this component no new state of its
 * own.
 */
const FormatCards = () => {
  const format = useExportDialog((state) => state.format)
  const selectFormat = useExportDialog((state) => state.selectFormat)
  return (
    <TilePicker
      aria-label="Format"
      options={FORMAT_CARDS}
      value={format}
      onChange={selectFormat}
      columns={4}
      className="[&_input:checked+span]:text-accent"
    />
  )
}

/** The database that the rows come from, as far as the window knows it. */
const useDatabaseName = () =>
  useWorkbenchStore(({ exportModal: { connectionId }, catalog, connections }) =>
    catalog?.connectionId === connectionId
      ? catalog.databaseName
      : connections.find(({ id }) => id === connectionId)?.name,
  )

/** Where rows become a file. */
export const ExportModal = () => {
  // These rows are the ones already loaded, and their number labels the first scope. The second
  // scope shows the total, with a plus sign when there are uncounted rows: 1,234 becomes "1,234+"
  // in an English locale.
  const { tableName, rows, totalRowCount, hasUncountedRows } = useWorkbenchStore((state) => state.exportModal)
  const close = useWorkbenchStore((state) => state.closeExportModal)
  // Without a selector this takes the whole store, so the dialog renders on each change in it,
  // including each letter typed into a name.
  const dialog = useExportDialog()
  // While exporting is set, the submit button changes its label, shows the spinner and is marked
  // busy.
  const { format, scope, exporting, change } = dialog
  // Decides on the sheet name, the column widths and the frozen header, which are offered for a
  // workbook alone. The formula option is tied to CSV in the same way.
  const isWorkbook = format === 'xlsx'
  // An empty table name falls back to "Query Result", as a missing one does. useDatabaseName is a
  // hook called inside the description, so that expression has to run on each render and can't
  // move behind a condition.
  return (
    <Dialog
      icon={Download}
      title="Export Data"
      description={`${tableName || 'Query Result'} · ${useDatabaseName() || 'Workspace'}`}
      staysOnEscape
      onClose={close}
      submit={{
        label: exporting ? 'Exporting…' : 'Export to…',
        icon: exporting ? Spinner : undefined,
        busy: exporting,
        run: dialog.handleExport,
      }}
      footer={
        <Checkbox
          checked={dialog.openAfterExport}
          onChange={(openAfterExport) => change({ openAfterExport })}
        >
          Open file after export
        </Checkbox>
      }
    >
      <div className="flex flex-col gap-4">
        <FormatCards />
        <Field label="Rows to Export">
          <SegmentedControl
            options={[
              { value: 'current_page', label: `Current ${rows.length.toLocaleString()} rows` },
              {
                value: 'full_query',
                label: `Full query result (${totalRowCount.toLocaleString()}${hasUncountedRows ? '+' : ''} rows)`,
              },
            ]}
            value={scope}
            onChange={(scope) => change({ scope })}
          />
        </Field>
        <div className="flex gap-3">
          {isWorkbook && (
            <Field label="Sheet Name" className="flex-1">
              <TextField value={dialog.sheetName} onChange={(sheetName) => change({ sheetName })} />
            </Field>
          )}
          <Field label="Filename" className="flex-1">
            <TextField
              value={dialog.filename}
              onChange={(filename) => change({ filename })}
              className="font-mono text-sm"
            />
          </Field>
        </div>
        <div className="flex flex-wrap gap-x-5 gap-y-1.5">
          <Checkbox checked={dialog.includeHeaders} onChange={(includeHeaders) => change({ includeHeaders })}>
            Include column headers
          </Checkbox>
          {format === 'csv' && (
            <Checkbox
              checked={dialog.sanitizeCsvFormulas}
              onChange={(sanitizeCsvFormulas) => change({ sanitizeCsvFormulas })}
            >
              Sanitize CSV formula injection (prefix untrusted =, +, @ strings)
            </Checkbox>
          )}
          {isWorkbook && (
            <>
              <Checkbox
                checked={dialog.autoFitColumns}
                onChange={(autoFitColumns) => change({ autoFitColumns })}
              >
                Auto-fit widths
              </Checkbox>
              <Checkbox
                checked={dialog.freezeHeaderRow}
                onChange={(freezeHeaderRow) => change({ freezeHeaderRow })}
              >
                Freeze header row
              </Checkbox>
            </>
          )}
        </div>
        <ExportPreview />
      </div>
    </Dialog>
  )
}
