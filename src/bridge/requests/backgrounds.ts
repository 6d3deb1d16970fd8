/*
 * Declares the requests for listing, importing, deleting and reading background images.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { BackgroundAsset } from '@/shared/appearance/background'
import type {
  BackgroundDataUrlResult,
  BackgroundImportResult,
  BackgroundRuntimeContext,
  BackgroundUploadInput,
  BackgroundUploadResult,
} from '@/shared/appearance/backgroundRequests'

/**
 * There are two ways to import: `importFromBuffer` takes its input from the page, while
 * `pickAndImport` sends no arguments and leaves the choice to the back end. The other members that
 * take an argument refer to an image by its id.
 */
export const backgrounds = {
  getRuntimeContext: request<() => BackgroundRuntimeContext>(IPC_CHANNELS.BACKGROUNDS_GET_RUNTIME_CONTEXT, 0),
  listCustom: request<() => BackgroundAsset[]>(IPC_CHANNELS.BACKGROUNDS_LIST_CUSTOM, 0),
  pickAndImport: request<() => BackgroundImportResult>(IPC_CHANNELS.BACKGROUNDS_PICK_AND_IMPORT, 0),
  importFromBuffer: request<(input: BackgroundUploadInput) => BackgroundUploadResult>(
    IPC_CHANNELS.BACKGROUNDS_IMPORT_FROM_BUFFER,
    1,
  ),
  deleteCustom: request<(id: string) => { ok: boolean }>(IPC_CHANNELS.BACKGROUNDS_DELETE_CUSTOM, 1),
  readDataUrl: request<(id: string) => BackgroundDataUrlResult>(IPC_CHANNELS.BACKGROUNDS_READ_DATA_URL, 1),
}
