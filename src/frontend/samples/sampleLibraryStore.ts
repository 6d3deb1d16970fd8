import { create } from 'zustand'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { SampleQuickFile } from '@/shared/samples/sampleLibraryListing'
import type { SamplePackSummary } from '@/shared/samples/samplePackSummary'
import { NO_FILTER, type PackFilter } from './packFilter'

interface SampleLibraryState {
  /** The packs themselves are the workbench's `samplePacksCache`. */
  quickFiles: SampleQuickFile[]
  isLoading: boolean
  filter: PackFilter
  /** A pack's or a quick file's. */
  openingId: string | null
  confirmResetId: string | null
  resettingIds: string[]
}

/** Outlives the dialog, which opens again as it was left. */
export const useSampleLibraryStore = create<SampleLibraryState>(() => ({
  quickFiles: [],
  isLoading: true,
  filter: NO_FILTER,
  openingId: null,
  confirmResetId: null,
  resettingIds: [],
}))

const { setState: set } = useSampleLibraryStore

export const refreshListing = async () => {
  set({ isLoading: true })
  const { quickFiles } = await useWorkbenchStore.getState().loadSamplePacksCache()
  set({ quickFiles, isLoading: false })
}

export const changeFilter = (change: Partial<PackFilter>) =>
  set(({ filter }) => ({ filter: { ...filter, ...change } }))

export const askToReset = (packId: string | null) => set({ confirmResetId: packId })

export const launchSample = async (id: string) => {
  set({ openingId: id })
  await useWorkbenchStore.getState().launchSamplePack(id)
  set({ openingId: null })
}

export const openPack = ({ id, status, connectionId }: SamplePackSummary) => {
  const { activeConnectionId, closeSampleLibrary } = useWorkbenchStore.getState()
  if (status === 'active' && connectionId === activeConnectionId) closeSampleLibrary()
  else void launchSample(id)
}

export const resetPack = async (packId: string) => {
  set(({ resettingIds }) => ({ resettingIds: [...resettingIds, packId] }))
  await useWorkbenchStore.getState().resetSamplePack(packId)
  // The reply to the reset calls the pack active even when it isn't, so the list is read again.
  await refreshListing()
  set(({ resettingIds, confirmResetId }) => ({
    resettingIds: resettingIds.filter((id) => id !== packId),
    confirmResetId: confirmResetId === packId ? null : confirmResetId,
  }))
}
