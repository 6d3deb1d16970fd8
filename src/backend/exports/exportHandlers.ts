/*
 * Connects the export requests of the workbench to the code that does the work. A save dialog is
 * proposed first and its path comes back to the caller, who sends it along with the run request. A
 * run finds the connection's source, lets `exportResults` write the file, and then may ask the
 * desktop to open it.
 */
import type { ReadableSource, RouteConnection } from '@/backend/data/routeConnection'
import type { RequestTable } from '@/bridge/requestTable'
import type { FileFilter } from '@/bridge/shell'
import type { Desktop } from '@/desktop/desktop'
import { getExportPreview } from './exportPreview'
import { exportResults } from './exportResults'
import { fetchFullQuery } from './fetchFullQuery'
import { exportInsightImage } from './insights/exportInsightImage'

const NAMES: Partial<Record<string, string>> = {
  xlsx: 'Excel Workbook',
  csv: 'CSV (Comma-Separated Values)',
  json: 'JSON File',
  sql: 'SQL Script',
}

/** Empty for a format that results can't have. */
export const getExportDialogFilters = (format: string): FileFilter[] => {
  const name = NAMES[format]
  return name ? [{ name: `${name} (*.${format})`, extensions: [format] }] : []
}

/**
 * Call this once the request table, the desktop and the routing exist; the handlers keep hold of
 * all three.
 */
export const registerExportHandlers = (
  requests: RequestTable,
  desktop: Desktop,
  routeConnection: RouteConnection<ReadableSource>,
): void => {
  requests.handle('insights', { exportImage: (request) => exportInsightImage(request, desktop) })
  requests.handle('export', {
    preview: getExportPreview,
    // 'report' becomes 'report.csv' for a CSV file, and 'report.csv' stays as it is.
    pickSavePath: (defaultFilename, format) => {
      const extension = `.${format}`
      return desktop.pickSavePath({
        title: 'Export results',
        defaultPath: defaultFilename.endsWith(extension) ? defaultFilename : defaultFilename + extension,
        filters: getExportDialogFilters(format),
      })
    },
    run: async (request) => {
      const source = routeConnection(request.connectionId)
      // The rows at hand can be written even when their connection is gone.
      const dialect = await source.getDialect(request.connectionId).catch(() => undefined)
      const result = await exportResults(request, {
        // Passed as a function, so the query runs again only if `exportResults` decides that the
        // full result is wanted.
        runFullQuery: (query) => fetchFullQuery(source, query),
        dialect,
      })
      // The file is written, whether or not the system has a program that opens it.
      if (result.ok && request.openAfterExport) desktop.openPath(result.filePath).catch(() => {})
      return result
    },
  })
}
