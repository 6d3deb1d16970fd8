/*
 * Connects the "project" requests of the bridge with the functions that carry them out, and hands
 * each the desktop or the services it needs. Apart from the turns of the import, it holds no state
 * or logic of its own.
 */
import type { Services } from '@/backend/services'
import type { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { createTurns } from '@/shared/turns'
import { readExistingLibrarySnapshot } from './import/conflicts'
import { importProject } from './import/importProject'
import { pickOpenProjectFile, pickRelinkFile, pickSaveProjectPath, revealInFolder } from './projectDialogs'
import { consumePendingOpenProjectFile } from './projectOpenQueue'
import { getExportPreview } from './save/exportPreview'
import { saveProjectAs } from './save/saveProject'

export const registerProjectHandlers = (requests: RequestTable, desktop: Desktop, services: Services): void =>
  requests.handle('project', {
    exportPreview: (request) => getExportPreview(services, request),
    pickSavePath: (name) => pickSaveProjectPath(desktop, name),
    saveProjectAs: (request) => saveProjectAs(desktop, services, request),
    pickOpenProjectFile: () => pickOpenProjectFile(desktop),
    // The snapshot of the library is read anew for each inspection, and before it, so that the
    // file is compared with what is stored now. If the snapshot fails, the inspection never
    // starts.
    inspectFile: async (filePath) =>
      services.worksheetStore.inspectProject(filePath, await readExistingLibrarySnapshot(services)),
    // They wait for each other: the end of one notes down that none is unfinished.
    importProject: createTurns()((request) => importProject(services, request)),
    pickRelinkFile: (sourceType) => pickRelinkFile(desktop, sourceType),
    revealInFolder: (filePath) => revealInFolder(desktop, filePath),
    consumePendingOpenFile: consumePendingOpenProjectFile,
  })
