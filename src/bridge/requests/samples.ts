/*
 * Declares the requests that list the sample library and open or reset one of its packs.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { SampleLibraryListing } from '@/shared/samples/sampleLibraryListing'
import type { SamplePackOpenResult } from '@/shared/samples/samplePackOpenResult'

/**
 * The count of 1 for `list` covers its optional argument; a call without it sends an empty list.
 */
export const samples = {
  list: request<(activeConnectionId?: string) => SampleLibraryListing>(IPC_CHANNELS.SAMPLES_LIST, 1),
  open: request<(packId: string) => SamplePackOpenResult>(IPC_CHANNELS.SAMPLES_OPEN, 1),
  reset: request<(packId: string) => SamplePackOpenResult>(IPC_CHANNELS.SAMPLES_RESET, 1),
}
