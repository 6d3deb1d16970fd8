import type { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import type { ProviderRegistry } from '@/providers/registry/providerRegistry'
import { getExportDialogFilters } from './exportDialogFilters'
import { getExportPreview } from './exportPreview'
import { exportResults } from './exportResults'
import { fetchFullQuery } from './fetchFullQuery'

export const registerExportHandlers = (
  requests: RequestTable,
  desktop: Desktop,
  registry: ProviderRegistry,
): void =>
  requests.handle('export', {
    preview: getExportPreview,
    pickSavePath: (defaultFilename, format) => {
      const extension = `.${format}`
      return desktop.pickSavePath({
        title: 'Export results',
        defaultPath: defaultFilename.endsWith(extension) ? defaultFilename : defaultFilename + extension,
        filters: getExportDialogFilters(format),
      })
    },
    run: async (request) => {
      const result = await exportResults(request, (query) => fetchFullQuery(registry, query))
      // The file is written, whether or not the system has a program that opens it.
      if (result.ok && request.openAfterExport) desktop.openPath(result.filePath).catch(() => {})
      return result
    },
  })
