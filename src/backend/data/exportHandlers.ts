/*
 * Answers the request for a place to save an export by opening the desktop's save dialog. It only
 * hands back the dialog's answer and writes no file itself.
 */
import type { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { getExportDialogFilters } from './exportDialogFilters'

export const registerExportHandlers = (requests: RequestTable, desktop: Desktop): void =>
  requests.handle('export', {
    pickSavePath: (defaultFilename, format) => {
      const extension = `.${format}`
      return desktop.pickSavePath({
        title: 'Export results',
        defaultPath: defaultFilename.endsWith(extension) ? defaultFilename : defaultFilename + extension,
        filters: getExportDialogFilters(format),
      })
    },
  })
