/*
 * Holds the brand kits, the active kit's id and the logos fetched so far, and passes requests on
 * to the workbench. The active id is mirrored in a preference, from which it is read when the
 * store is created. Lists that may lack the active kit go through `setProfiles`, which then clears
 * the id in both places. Saving and activating are separate steps, so a caller that wants both
 * must do both.
 */
import { create } from 'zustand'
import { readPreferenceText, removePreference, writePreferenceText } from '@/frontend/shell/preferences'
import { reportFailedList } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { BrandKitProfile, BrandKitProfileInput } from '@/shared/appearance/brandKit'
import type { BrandLogoPickResult } from '@/shared/appearance/brandLogo'

interface BrandKitState {
  /** The last saved first. */
  profiles: BrandKitProfile[]
  /** Until the kits are listed, it may name none of them. */
  activeProfileId: string | null
  /** The logos fetched so far, by their asset ids. */
  logoDataUrls: Record<string, string>
  studioModalOpen: boolean
  /** Never rejects: without an answer the list stays as it is. */
  loadProfiles: () => Promise<void>
  /** Doesn't make the kit the active one. */
  saveProfile: (input: BrandKitProfileInput) => Promise<BrandKitProfile>
  /**
   * False when the deletion was refused; rejects when the request itself fails.
   */
  deleteProfile: (id: string) => Promise<boolean>
  pickLogo: () => Promise<BrandLogoPickResult>
  /** Never rejects: null for a logo that can't be had. */
  ensureLogoDataUrl: (assetId: string | null) => Promise<string | null>
  setActiveProfileId: (id: string | null) => void
  getEffectiveActiveProfile: () => BrandKitProfile | null
  openStudioModal: () => void
  closeStudioModal: () => void
}

const PREFERENCE = 'activeBrandKit'

/**
 * Null as well when the id names no listed kit, as before the first load.
 */
export const selectActiveBrandKit = ({ profiles, activeProfileId }: BrandKitState): BrandKitProfile | null =>
  profiles.find(({ id }) => id === activeProfileId) ?? null

export const useBrandKitStore = create<BrandKitState>((set, get) => {
  const setProfiles = (profiles: BrandKitProfile[]) => {
    // Also true when no kit is active; clearing again then changes nothing.
    const isActiveGone = !profiles.some(({ id }) => id === get().activeProfileId)
    if (isActiveGone) removePreference(PREFERENCE)
    // List and id change in one step, so no subscriber sees an active id that the new list lacks.
    set({ profiles, ...(isActiveGone && { activeProfileId: null }) })
  }

  // Builds on the state at that moment, so logos that arrive close together don't overwrite each
  // other.
  const keepLogo = (assetId: string, dataUrl: string) =>
    set(({ logoDataUrls }) => ({ logoDataUrls: { ...logoDataUrls, [assetId]: dataUrl } }))

  return {
    profiles: [],
    activeProfileId: readPreferenceText(PREFERENCE)?.trim() || null,
    logoDataUrls: {},
    studioModalOpen: false,

    // A failed request never reaches `setProfiles`; an empty list in its place would make the
    // store forget the active kit.
    loadProfiles: () =>
      workbench.brandKit.list().then(setProfiles, reportFailedList('brand kits', undefined)),

    saveProfile: async (input) => {
      const saved = await workbench.brandKit.save(input)
      // Saving "middle" of newest, middle, oldest gives middle, newest, oldest.
      set(({ profiles }) => ({ profiles: [saved, ...profiles.filter(({ id }) => id !== saved.id)] }))
      return saved
    },

    deleteProfile: async (id) => {
      const { ok } = await workbench.brandKit.delete(id)
      if (ok) setProfiles(get().profiles.filter((profile) => profile.id !== id))
      return ok
    },

    pickLogo: async () => {
      const reply = await workbench.brandKit.pickLogo()
      // The picked logo comes with its data, so `ensureLogoDataUrl` needn't fetch it again.
      if (reply.ok) keepLogo(reply.assetId, reply.dataUrl)
      return reply
    },

    ensureLogoDataUrl: async (assetId) => {
      if (!assetId) return null
      const kept = get().logoDataUrls[assetId]
      if (kept) return kept
      const reply = await workbench.brandKit.readLogoDataUrl(assetId).catch(() => null)
      // Nothing is kept for a failure, so the next call asks again.
      if (!reply?.ok) return null
      keepLogo(assetId, reply.dataUrl)
      return reply.dataUrl
    },

    setActiveProfileId: (id) => {
      // A blank id counts as none. The id isn't checked against the list here; the next
      // `setProfiles` drops one that isn't listed.
      const activeProfileId = id?.trim() || null
      if (activeProfileId) writePreferenceText(PREFERENCE, activeProfileId)
      else removePreference(PREFERENCE)
      set({ activeProfileId })
    },

    getEffectiveActiveProfile: () => selectActiveBrandKit(get()),
    openStudioModal: () => set({ studioModalOpen: true }),
    closeStudioModal: () => set({ studioModalOpen: false }),
  }
})
