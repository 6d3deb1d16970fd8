/*
 * Declares the requests for previewing and saving a project file, and for picking, inspecting and
 * importing one. Files are passed between the requests as path strings: the pickers answer with
 * one, and `inspectFile` and `revealInFolder` take one.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { DataSourceType } from '@/shared/data/dataSourceType'
import type { Outcome } from '@/shared/outcome'
import type {
  ProjectExportPreview,
  ProjectExportPreviewRequest,
  ProjectSaveResult,
  SaveProjectRequest,
} from '@/shared/projects/projectExport'
import type { ProjectImportRequest, ProjectImportResult } from '@/shared/projects/projectImport'
import type { ProjectInspection } from '@/shared/projects/projectInspection'

/**
 * The pickers may answer null, which `inspectFile` does not accept, so a caller has to stop there.
 * `pickOpenProjectFile` and `consumePendingOpenFile` have a count of 0: whatever they are called
 * with, such as the event of a click handler, is not sent.
 */
export const project = {
  exportPreview: request<(request: ProjectExportPreviewRequest) => ProjectExportPreview>(
    IPC_CHANNELS.PROJECT_EXPORT_PREVIEW,
    1,
  ),
  pickSavePath: request<(defaultFileName: string) => string | null>(IPC_CHANNELS.PROJECT_PICK_SAVE_PATH, 1),
  saveProjectAs: request<(request: SaveProjectRequest) => ProjectSaveResult>(IPC_CHANNELS.PROJECT_SAVE_AS, 1),
  pickOpenProjectFile: request<() => string | null>(IPC_CHANNELS.PROJECT_PICK_OPEN_FILE, 0),
  inspectFile: request<(filePath: string) => ProjectInspection>(IPC_CHANNELS.PROJECT_INSPECT_FILE, 1),
  importProject: request<(request: ProjectImportRequest) => ProjectImportResult>(
    IPC_CHANNELS.PROJECT_IMPORT,
    1,
  ),
  pickRelinkFile: request<(sourceType: DataSourceType) => string | null>(
    IPC_CHANNELS.PROJECT_PICK_RELINK_FILE,
    1,
  ),
  revealInFolder: request<(filePath: string) => Outcome>(IPC_CHANNELS.PROJECT_REVEAL_IN_FOLDER, 1),
  /** Takes the queued project file, if there is one. */
  consumePendingOpenFile: request<() => string | null>(IPC_CHANNELS.PROJECT_CONSUME_PENDING_OPEN_FILE, 0),
}
