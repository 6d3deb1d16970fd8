import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { KeptPreferences, PreferenceChanges } from '@/shared/app/keptPreferences'

/** A storage is that of one browser at one address. */
export const preferences = {
  read: request<() => KeptPreferences | null>(IPC_CHANNELS.PREFERENCES_READ, 0),
  /** Reports that this storage now has exactly the kept preferences. */
  adopt: request<(storageId: string) => void>(IPC_CHANNELS.PREFERENCES_ADOPT, 1),
  change: request<(storageId: string, changes: PreferenceChanges) => void>(
    IPC_CHANNELS.PREFERENCES_CHANGE,
    2,
  ),
}
