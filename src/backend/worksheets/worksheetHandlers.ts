/*
 * Answers the worksheet requests of the page. Most go straight to the worksheet store; the others
 * add what the store doesn't do, such as dialogs, the clipboard, fetching from sources and opening
 * an exported file.
 */
import { getExportDialogFilters } from '@/backend/exports/exportHandlers'
import type { Services } from '@/backend/services'
import type { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { extractErrorMessage } from '@/shared/errorMessage'
import { trimmed } from '@/shared/storedValues'
import { fetchWorksheetSource } from './fetchWorksheetSource'
import { hasAppleNumbersInstalled, openExportedFile } from './openExportedFile'
import { writtenList } from './readWritten'

export const registerWorksheetHandlers = (
  requests: RequestTable,
  desktop: Desktop,
  services: Services,
): void => {
  const { worksheetStore, libraryStore } = services
  requests.handle('worksheets', {
    list: (connectionId) => worksheetStore.list(connectionId),
    listDrafts: (connectionId) => worksheetStore.listDrafts(connectionId),
    findUnsavedEdits: (id) => worksheetStore.findUnsavedEdits(id),
    // The list looks empty here and yields its members only when it is turned into JSON, so it
    // must be returned as it is: a copy would lose them.
    open: async (id, isDraft) => writtenList(await worksheetStore.open(id, isDraft)),
    save: (doc, id) => worksheetStore.save(doc, id),
    saveDraft: (doc, id) => worksheetStore.saveDraft(doc, id),
    rename: (id, name) => worksheetStore.rename(id, name),
    duplicate: (id) => worksheetStore.duplicate(id),
    delete: async (id, isDraft) => {
      // Has to be asked before the deletion, while there is still a workbook to ask about.
      const connectionId = await worksheetStore.getConnectionId(id, isDraft)
      const ok = await worksheetStore.delete(id, isDraft)
      // An omitted isDraft counts as a saved workbook. Deleting a draft leaves the library entry
      // alone.
      if (ok && isDraft !== true) libraryStore.forgetItems(connectionId, 'worksheets', [id])
      return { ok }
    },
    fetchSource: (request, maxRows) => fetchWorksheetSource(services, request, maxRows),
    pickExportPath: (defaultFilename, format) => {
      // A blank name becomes "worksheet". The ending is added unless it is there in any case: for
      // csv, Report.CSV stays and a.xlsx becomes a.xlsx.csv.
      const name = trimmed(defaultFilename) || 'worksheet'
      return desktop.pickSavePath({
        title: 'Export workbook',
        defaultPath: name.toLowerCase().endsWith(`.${format}`) ? name : `${name}.${format}`,
        filters: getExportDialogFilters(format),
      })
    },
    export: async (doc, request) =>
      openExportedFile(desktop, request, await worksheetStore.export(doc, request)),
    // A refused write becomes a reply with ok false, so the page gets no rejection from it.
    copyClipboard: ({ html, tsv }) =>
      desktop.writeClipboard({ html: html ?? '', text: tsv ?? '' }).then(
        () => ({ ok: true }),
        (error) => ({ ok: false, error: extractErrorMessage(error) }),
      ),
    getEcosystemInfo: () => ({ platform: process.platform, hasAppleNumbers: hasAppleNumbersInstalled() }),
  })
}
