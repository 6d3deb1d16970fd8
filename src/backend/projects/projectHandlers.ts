import type { RequestTable } from '@/bridge/requestTable'
import type { Desktop } from '@/desktop/desktop'
import { pickOpenProjectFile, pickRelinkFile, pickSaveProjectPath, revealInFolder } from './projectDialogs'
import { consumePendingOpenProjectFile } from './projectOpenQueue'

export const registerProjectHandlers = (requests: RequestTable, desktop: Desktop): void =>
  requests.handle('project', {
    pickSavePath: (name) => pickSaveProjectPath(desktop, name),
    pickOpenProjectFile: () => pickOpenProjectFile(desktop),
    pickRelinkFile: (sourceType) => pickRelinkFile(desktop, sourceType),
    revealInFolder: (filePath) => revealInFolder(desktop, filePath),
    consumePendingOpenFile: consumePendingOpenProjectFile,
  })
