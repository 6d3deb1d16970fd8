/*
 * Keeps the draft of one brand kit and carries it to and from the kit store, which owns the list
 * and the active kit. While the studio is open, `followProfiles` watches that list and replaces a
 * draft whose kit has left it. Uploads, saves and deletions run inside `report`, which turns their
 * outcome into the banner.
 */
import { create } from 'zustand'
import { useBrandKitStore } from '@/frontend/appearance/brandKitStore'
import type { BrandKitProfile } from '@/shared/appearance/brandKit'
import { extractErrorMessage } from '@/shared/errorMessage'
import { type BrandKitDraft, draftFromProfile, EMPTY_DRAFT, isColor } from './brandKitDraft'

interface StudioState {
  draft: BrandKitDraft
  banner: { kind: 'error' | 'success'; text: string } | null
  saving: boolean
  uploadingLogo: boolean
  /** For as long as the studio is open. Returns what ends it. */
  followProfiles: () => () => void
  /**
   * Merges one level deep, so a changed colour must come whole, with both text and hex.
   */
  edit: (change: Partial<BrandKitDraft>) => void
  selectProfile: (profile: BrandKitProfile) => void
  startNewProfile: () => void
  handlePickLogo: () => Promise<void>
  handleSave: () => Promise<void>
  handleDeleteProfile: (profile: BrandKitProfile) => Promise<void>
}

/** What the brand kit studio holds. It outlives the dialog: closing loses no edit. */
export const useStudioStore = create<StudioState>((set, get) => {
  // Called anew at each use, since state read before an `await` may be stale after it.
  const kits = useBrandKitStore.getState

  /** Shows the text that the work returns, if any, or the error that it throws. */
  const report = async (work: () => Promise<string | undefined>) => {
    set({ banner: null })
    try {
      const text = await work()
      if (text) set({ banner: { kind: 'success', text } })
    } catch (error) {
      set({ banner: { kind: 'error', text: extractErrorMessage(error) } })
    }
  }

  const show = (profile: BrandKitProfile | null | undefined) =>
    set({ draft: profile ? draftFromProfile(profile) : EMPTY_DRAFT })

  /** A listed kit stays in the editor, and so does a new one that somebody has begun. */
  const settleSelection = () => {
    const { id, name, logoAssetId } = get().draft
    // For a kit without an id only a name or a logo counts as begun; other changed fields don't
    // hold it.
    const stays = id ? kits().profiles.some((profile) => profile.id === id) : name.trim() || logoAssetId
    if (!stays) show(kits().getEffectiveActiveProfile() ?? kits().profiles[0])
  }

  return {
    draft: EMPTY_DRAFT,
    banner: null,
    saving: false,
    uploadingLogo: false,

    followProfiles: () => {
      set({ banner: null })
      // Settles on the kits already known; the subscription settles again once the load brings a
      // new list.
      settleSelection()
      void kits().loadProfiles()
      // The list is compared by reference, so a fetched logo or a new active id leaves the draft
      // alone.
      return useBrandKitStore.subscribe(
        ({ profiles }, before) => profiles !== before.profiles && settleSelection(),
      )
    },

    edit: (change) => set(({ draft }) => ({ draft: { ...draft, ...change } })),
    selectProfile: (profile) => set({ draft: draftFromProfile(profile), banner: null }),
    startNewProfile: () => set({ draft: EMPTY_DRAFT, banner: null }),

    handlePickLogo: async () => {
      set({ uploadingLogo: true })
      await report(async () => {
        const reply = await kits().pickLogo()
        // Without a text `report` shows no banner, so a cancelled pick passes silently.
        if ('canceled' in reply) return undefined
        if (!reply.ok) throw new Error(reply.error || 'Could not import logo file.')
        get().edit({ logoAssetId: reply.assetId })
        return 'Logo uploaded and verified locally.'
      })
      set({ uploadingLogo: false })
    },

    handleSave: async () => {
      set({ saving: true })
      await report(async () => {
        const { primary, accent, ...rest } = get().draft
        // Without this check the last good hex would be saved in place of what the user sees
        // typed.
        if (!isColor(primary) || !isColor(accent)) {
          throw new Error('Please enter valid 6-digit hex color codes for Primary and Accent.')
        }
        const saved = await kits().saveProfile({ ...rest, primaryHex: primary.hex, accentHex: accent.hex })
        // Gives a new kit its id in the draft, so that the next save names the same kit.
        show(saved)
        kits().setActiveProfileId(saved.id)
        return `Saved and applied "${saved.name}".`
      })
      // Reached after a failure too, because `report` catches what the work throws.
      set({ saving: false })
    },

    handleDeleteProfile: ({ id, name }) =>
      report(async () => {
        // Must be read before the deletion: the shorter list makes the subscription replace the
        // draft, and the ids would no longer match.
        const wasEdited = get().draft.id === id
        if (!(await kits().deleteProfile(id))) throw new Error('Could not delete Brand Kit.')
        // Overrides the active kit, which the subscription may just have put in the editor.
        if (wasEdited) show(kits().profiles[0])
        return `Deleted "${name}".`
      }),
  }
})
