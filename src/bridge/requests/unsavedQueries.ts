import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { UnsavedQuery } from '@/shared/queries/unsavedQuery'

export const unsavedQueries = {
  /** What has become different in the window since the last time, and the ids of what it no longer has. */
  keep: request<(windowId: string, changed: UnsavedQuery[], gone: string[]) => void>(
    IPC_CHANNELS.UNSAVED_QUERIES_KEEP,
    3,
  ),
  /** The queries of windows that are gone. */
  listLeft: request<() => UnsavedQuery[]>(IPC_CHANNELS.UNSAVED_QUERIES_LIST_LEFT, 0),
  forget: request<(ids: string[]) => void>(IPC_CHANNELS.UNSAVED_QUERIES_FORGET, 1),
}
