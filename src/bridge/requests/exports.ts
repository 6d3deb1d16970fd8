/*
 * Declares the requests for exporting results: a preview, the choice of a save path, and the
 * export itself.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type {
  ResultsExportFormat,
  ResultsExportPreview,
  ResultsExportPreviewRequest,
  ResultsExportRequest,
  ResultsExportResult,
} from '@/shared/exports/resultsExport'

/**
 * `pickSavePath` may answer null, which a caller has to handle before it uses the path.
 */
export const exports = {
  preview: request<(request: ResultsExportPreviewRequest) => ResultsExportPreview>(
    IPC_CHANNELS.EXPORT_PREVIEW,
    1,
  ),
  pickSavePath: request<(defaultFilename: string, format: ResultsExportFormat) => string | null>(
    IPC_CHANNELS.EXPORT_PICK_SAVE_PATH,
    2,
  ),
  run: request<(request: ResultsExportRequest) => ResultsExportResult>(IPC_CHANNELS.EXPORT_RUN, 1),
}
