/*
 * Declares the requests that list, save, rename and delete saved queries.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { SavedQuery, SavedQueryInput } from '@/shared/queries/savedQuery'

/**
 * `delete` takes one id or an array of them; the array is still a single argument, hence the count
 * of 1.
 */
export const savedQueries = {
  list: request<(connectionId: string) => SavedQuery[]>(IPC_CHANNELS.SAVED_QUERIES_LIST, 1),
  save: request<(input: SavedQueryInput) => SavedQuery>(IPC_CHANNELS.SAVED_QUERIES_SAVE, 1),
  rename: request<(id: string, name: string) => SavedQuery | null>(IPC_CHANNELS.SAVED_QUERIES_RENAME, 2),
  delete: request<(ids: string | string[]) => { ok: boolean }>(IPC_CHANNELS.SAVED_QUERIES_DELETE, 1),
}
