import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { UnsavedQuery } from '@/shared/queries/unsavedQuery'

export const unsavedQueries = {
  /** All that this window has, in place of what it had before. */
  keep: request<(windowId: string, queries: UnsavedQuery[]) => void>(IPC_CHANNELS.UNSAVED_QUERIES_KEEP, 2),
  /** Those of windows that are gone. */
  listLeft: request<() => UnsavedQuery[]>(IPC_CHANNELS.UNSAVED_QUERIES_LIST_LEFT, 0),
  forget: request<(ids: string[]) => void>(IPC_CHANNELS.UNSAVED_QUERIES_FORGET, 1),
}
