import { getExportDialogFilters } from '@/backend/exports/exportHandlers'
import type { Services } from '@/backend/services'
import type { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { extractErrorMessage } from '@/shared/errorMessage'
import { trimmed } from '@/shared/storedValues'
import { splitWorkbook } from '@/shared/worksheets/workbookPieces'
import { exportWorksheet, hasAppleNumbersInstalled } from './exportWorksheet'
import { fetchWorksheetSource } from './fetchWorksheetSource'
import { assertWorkbookWithinCaps } from './worksheetStore'

export const registerWorksheetHandlers = (
  requests: RequestTable,
  desktop: Desktop,
  services: Services,
): void => {
  const { worksheetStore, libraryStore } = services
  worksheetStore.tidyUp()
  requests.handle('worksheets', {
    list: (connectionId) => worksheetStore.list(connectionId),
    listDrafts: (connectionId) => worksheetStore.listDrafts(connectionId),
    findUnsavedEdits: (id) => worksheetStore.findUnsavedEdits(id),
    get: (id, isDraft) => worksheetStore.get(id, isDraft),
    open: function* (id, isDraft) {
      const workbook = worksheetStore.get(id, isDraft)
      if (workbook) yield* splitWorkbook(workbook)
    },
    save: (doc) => {
      assertWorkbookWithinCaps(doc)
      return worksheetStore.save(doc)
    },
    saveDraft: (doc) => {
      assertWorkbookWithinCaps(doc)
      return worksheetStore.saveDraft(doc)
    },
    rename: (id, name) => worksheetStore.rename(id, name),
    duplicate: (id) => worksheetStore.duplicate(id),
    delete: (id, isDraft) => {
      const connectionId = worksheetStore.getConnectionId(id, isDraft)
      const ok = worksheetStore.delete(id, isDraft)
      if (ok && isDraft !== true) libraryStore.forgetItems(connectionId, 'worksheets', [id])
      return { ok }
    },
    fetchSource: (request, maxRows) => fetchWorksheetSource(services, request, maxRows),
    pickExportPath: (defaultFilename, format) => {
      const name = trimmed(defaultFilename) || 'worksheet'
      return desktop.pickSavePath({
        title: 'Export workbook',
        defaultPath: name.toLowerCase().endsWith(`.${format}`) ? name : `${name}.${format}`,
        filters: getExportDialogFilters(format),
      })
    },
    export: (request) => exportWorksheet(desktop, request),
    copyClipboard: ({ html, tsv }) =>
      desktop.writeClipboard({ html: html ?? '', text: tsv ?? '' }).then(
        () => ({ ok: true }),
        (error) => ({ ok: false, error: extractErrorMessage(error) }),
      ),
    getEcosystemInfo: () => ({ platform: process.platform, hasAppleNumbers: hasAppleNumbersInstalled() }),
  })
}
