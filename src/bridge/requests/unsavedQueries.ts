import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { UnsavedQuery } from '@/shared/queries/unsavedQuery'

export const unsavedQueries = {
  /** Replaces what was kept for this window by all that it has now. */
  keep: request<(windowId: string, queries: UnsavedQuery[]) => void>(IPC_CHANNELS.UNSAVED_QUERIES_KEEP, 2),
  /** The queries of windows that are gone. */
  listLeft: request<() => UnsavedQuery[]>(IPC_CHANNELS.UNSAVED_QUERIES_LIST_LEFT, 0),
  forget: request<(ids: string[]) => void>(IPC_CHANNELS.UNSAVED_QUERIES_FORGET, 1),
}
