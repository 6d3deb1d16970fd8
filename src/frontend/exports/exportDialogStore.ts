/*
 * Holds what is chosen in the export dialog, fetches a preview for it and runs the export. When
 * the workbench store's export modal opens, `start` sets fresh names and asks for a preview; later
 * edits go through `change`, which asks again if the preview depends on them. `handleExport` then
 * asks for a path, runs the export and reports the outcome in a toast. The rows and the query stay
 * in the workbench store, the choices live here, and each request reads both at the moment it
 * starts.
 */
import { create } from 'zustand'
import { nameOf } from '@/frontend/shell/fileDialog/paths'
import { reportFailure, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { ExportPayload } from '@/frontend/state/workbench/workbenchState'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import {
  type InsertTarget,
  MAX_EXPORT_ROWS,
  type ResultsExportFormat,
  type ResultsExportPreview,
  type ResultsExportScope,
} from '@/shared/exports/resultsExport'
import { createLatestRequest } from '@/shared/latestRequest'
import { describeShortenedCells, ROW_CAP_NOTE } from './exportGaps'

/** Leaves room for the suffix within the 31 characters that a sheet name may have. */
const SHEET_NAME_LENGTH = 24

/** What the sheet and the file are called until the user names them. */
export const defaultExportNames = (
  tableName: string | undefined,
  format: ResultsExportFormat,
  now = new Date(),
) => {
  // Each character outside ASCII letters, digits and the underscore becomes one underscore, so
  // `order items-2` turns into `order_items_2`.
  const cleanName = (tableName ?? 'query_result').replace(/[^A-Za-z0-9_]/g, '_')
  // A name of 30 characters is cut to 24, and `_Export` adds 7, which makes exactly 31. The
  // filename isn't cut. Its date is the day in UTC, which can differ from the local one around
  // midnight.
  return {
    sheetName: `${cleanName.slice(0, SHEET_NAME_LENGTH)}_Export`,
    filename: `${cleanName}_${now.toISOString().slice(0, 10)}.${format}`,
  }
}

/**
 * Spread into both the preview and the run, so that the two describe the same target. Without
 * `table`, the schema and the facts about columns stay undefined and the name falls back to
 * `tableName`.
 */
const insertTarget = ({ table, tableName }: ExportPayload): InsertTarget => ({
  tableSchema: table?.schema,
  tableName: table?.name ?? tableName,
  computedColumns: table?.columns.filter(({ isComputed }) => isComputed).map(({ name }) => name),
  hasAlwaysIdentity: table?.columns.some(({ isAlwaysIdentity }) => isAlwaysIdentity),
})

/** As many as a preview shows. */
export const PREVIEW_ROWS = 3

const EXPORT_FAILED = 'Export failed'

interface ExportChoices {
  format: ResultsExportFormat
  scope: ResultsExportScope
  sheetName: string
  filename: string
  includeHeaders: boolean
  sanitizeCsvFormulas: boolean
  autoFitColumns: boolean
  freezeHeaderRow: boolean
  openAfterExport: boolean
}

interface ExportDialogState extends ExportChoices {
  preview: ResultsExportPreview | null
  exporting: boolean
}

interface ExportDialogActions {
  start: () => void
  change: (choices: Partial<ExportChoices>) => void
  selectFormat: (format: ResultsExportFormat) => void
  handleExport: () => Promise<void>
}

/** What is chosen in the export dialog. All but the names stays for the next time. */
export const useExportDialog = create<ExportDialogState & ExportDialogActions>((set, get) => {
  // Kept apart from `previews`: a change of format during an export asks for a new preview but is
  // still the same opening, so the dialog may close afterwards.
  const openings = createLatestRequest()
  const previews = createLatestRequest()

  // Reads the choices from the store, so callers have to `set` theirs first. A failed request
  // leaves the preview as it was, which is null right after `start`.
  const refreshPreview = async () => {
    const isLatest = previews.begin()
    const { exportModal } = useWorkbenchStore.getState()
    const { columns, rows, totalRowCount } = exportModal
    const { format, scope, filename } = get()
    try {
      // For the full query the larger count wins, then the cap applies: with 50 rows loaded and a
      // `totalRowCount` of 0, the preview is told 50. For the other scope only the loaded rows
      // count.
      const preview = await workbench.export.preview({
        // The other rows may be many, and the preview needs only their count.
        rows: rows.slice(0, PREVIEW_ROWS),
        columns,
        format,
        totalRowCount:
          scope === 'full_query'
            ? Math.min(Math.max(totalRowCount, rows.length), MAX_EXPORT_ROWS)
            : rows.length,
        filename,
        ...insertTarget(exportModal),
      })
      // Drops an answer that a newer request has overtaken, or that arrives after the dialog was
      // closed.
      if (isLatest() && useWorkbenchStore.getState().exportModal.open) set({ preview })
    } catch {
      // The rows at hand are shown instead.
    }
  }

  return {
    format: 'xlsx',
    scope: 'current_page',
    sheetName: '',
    filename: '',
    includeHeaders: true,
    sanitizeCsvFormulas: false,
    autoFitColumns: true,
    freezeHeaderRow: true,
    openAfterExport: true,
    preview: null,
    exporting: false,

    // Begins a new opening, so that an export still running from the last one won't close this
    // one. The old preview is cleared at once, since it may show other rows.
    start: () => {
      const { tableName } = useWorkbenchStore.getState().exportModal
      openings.begin()
      set({ preview: null, ...defaultExportNames(tableName, get().format) })
      void refreshPreview()
    },

    // Sets first, because the preview reads the choices back from the store. The other options
    // aren't part of the preview request, so changing them doesn't send one.
    change: (choices) => {
      set(choices)
      if ('format' in choices || 'scope' in choices || 'filename' in choices) void refreshPreview()
    },

    // Replaces both names, even those the user typed, so that the file's ending follows the
    // format. Passing everything in one change asks for one preview.
    selectFormat: (format) => {
      const { tableName } = useWorkbenchStore.getState().exportModal
      get().change({ format, ...defaultExportNames(tableName, format) })
    },

    handleExport: async () => {
      const { exportModal, closeExportModal } = useWorkbenchStore.getState()
      const { connectionId, sql, resultSetIndex, ownSession, rows, columns } = exportModal
      const { exporting, filename, format, scope, sheetName } = get()
      const { includeHeaders, sanitizeCsvFormulas, autoFitColumns, freezeHeaderRow, openAfterExport } = get()
      // Stands before the `try`, so that a second call can't reach the `finally` and clear the
      // flag of the export still running.
      if (exporting) return
      const isSameOpening = openings.watch()
      set({ exporting: true })
      try {
        const filePath = await workbench.export.pickSavePath(filename, format)
        // Without a path nothing is exported; the dialog stays open and `finally` frees the
        // button.
        if (!filePath) return
        const result = await workbench.export.run({
          connectionId,
          sql,
          resultSetIndex,
          ownSession,
          rows,
          columns,
          ...insertTarget(exportModal),
          filePath,
          format,
          scope,
          sheetName,
          includeHeaders,
          sanitizeCsvFormulas,
          autoFitColumns,
          freezeHeaderRow,
          openAfterExport,
        })
        // The dialog stays open after a failure, so the choices are still there for another
        // attempt.
        if (!result.ok) return showToast(result.error || EXPORT_FAILED, 'error')
        const done = `Exported ${result.rowsExported.toLocaleString()} rows to ${nameOf(result.filePath)}`
        // A flag that isn't set or a count of 0 is falsy and drops out, so an empty list means a
        // complete file.
        const gaps = [
          result.isIncomplete && ROW_CAP_NOTE,
          result.shortenedCells && describeShortenedCells(result.shortenedCells),
        ].filter(Boolean)
        if (gaps.length > 0) showToast(`${done}, which is incomplete\n${gaps.join(' ')}`)
        else showToast(done, 'success')
        // It may have been closed meanwhile, and opened on other rows.
        if (isSameOpening()) closeExportModal()
      } catch (error) {
        reportFailure(error, EXPORT_FAILED)
      } finally {
        set({ exporting: false })
      }
    },
  }
})

// The listener runs on every change of the workbench store. Comparing the `exportModal` objects
// lets only a replaced one through, so unrelated changes don't reset the names.
useWorkbenchStore.subscribe(({ exportModal: now }, { exportModal: before }) => {
  if (now.open && now !== before) useExportDialog.getState().start()
})
// This module loads when the dialog first opens, so it misses that change of the store.
if (useWorkbenchStore.getState().exportModal.open) useExportDialog.getState().start()
