/*
 * Holds the home view's background preferences, the local date, the region and the user's imported
 * images. Preferences are read from storage as the store is created; hydrate then starts the date
 * watch and asks the back end for the rest. Changes to preferences go through changePrefs, which
 * stores them before it publishes them, and both kinds of import go through upload, which turns
 * failures into answers. The holiday itself is not kept: it is worked out from todayIso and
 * regionCode when needed.
 */
import { create } from 'zustand'
import { workbench } from '@/frontend/shell/workbench'
import {
  BACKGROUND_MAX_RAW_BYTES,
  type BackgroundAsset,
  type BackgroundConfig,
  getBackgroundStyle,
} from '@/shared/appearance/background'
import type { BackgroundImportResult } from '@/shared/appearance/backgroundRequests'
import { normalizeBackgroundConfig } from '@/shared/appearance/normalizeBackgroundConfig'
import { extractErrorMessage } from '@/shared/errorMessage'
import { getActiveAutoHoliday, getLocalTodayIso } from './backgrounds/holidayCalendar'
import {
  type HomeBackgroundPrefs,
  loadStoredHomePrefs,
  normalizeHomeBackgroundPrefs,
  persistHomePrefs,
  withHomeBackground,
} from './backgrounds/homePrefs'
import { readAsDataUrl } from './backgrounds/readAsDataUrl'

interface BackgroundState {
  homePrefs: HomeBackgroundPrefs
  /**
   * Null until the back end has answered, and still null if that request fails.
   */
  regionCode: string | null
  /** The local date, "YYYY-MM-DD". It moves on at midnight. */
  todayIso: string
  /** Newest first. */
  customAssets: BackgroundAsset[]
  uploading: boolean
  /**
   * True once both first requests have settled, even if they failed.
   */
  hydrated: boolean
  /** Asks for the region and the images, the first time only. Never rejects. */
  hydrate: () => Promise<void>
  /** Call this after adding images in another way. Never rejects. */
  refreshCustomAssets: () => Promise<void>
  setHomeBackground: (config: BackgroundConfig) => void
  /** Switching on brings a hidden holiday back. */
  setAutoSeasonalHolidays: (enabled: boolean) => void
  /**
   * Takes the key of one year's occurrence, such as "2026-scenic-holiday-christmas", so next
   * year's is not hidden.
   */
  dismissActiveHoliday: (occurrenceKey: string) => void
  pickAndUploadCustom: () => Promise<BackgroundImportResult>
  uploadCustomFile: (file: File) => Promise<BackgroundImportResult>
  /** Insights and dashboards that name the image keep the name, and show no background. */
  deleteCustomAsset: (assetId: string) => Promise<boolean>
}

/** A timer sleeps with the machine, so the date is also looked at when the user comes back. */
const installMidnightRefresh = (syncDate: () => void): void => {
  let midnightTimerId: ReturnType<typeof setTimeout> | undefined
  const check = () => {
    syncDate()
    // A focus event can come while a timer is pending. Without this each one would leave another
    // chain of timers running.
    clearTimeout(midnightTimerId)
    // Hour 24 rolls over to the next day, so this aims one second past local midnight: at 23:59:00
    // the wait is 61 seconds. Going through the local calendar keeps it right on days when the
    // clocks change.
    midnightTimerId = setTimeout(check, new Date().setHours(24, 0, 1) - Date.now())
  }
  globalThis.addEventListener?.('focus', check)
  check()
}

/**
 * Gives the message to show, or null if the file may be sent. It looks only at type, name and
 * size, so a refused file is never read into memory.
 */
const refuse = (file: File): string | null => {
  // The type can be empty or differ from the name, so either sign of an SVG is enough.
  if (file.type === 'image/svg+xml' || /\.svg$/i.test(file.name)) {
    return 'SVG files are not supported. Please choose a JPG, PNG, or WebP image.'
  }
  // A file of exactly the limit passes.
  return file.size > BACKGROUND_MAX_RAW_BYTES
    ? 'Image exceeds the 15 MB limit. Please choose a smaller file.'
    : null
}

/** The same picture imported again is the same asset: it moves to the front. */
const mergeCustomAsset = (list: BackgroundAsset[], asset: BackgroundAsset): BackgroundAsset[] => [
  asset,
  ...list.filter(({ id }) => id !== asset.id),
]

const sendFile = async (file: File): Promise<BackgroundImportResult> => {
  const dataUrl = await readAsDataUrl(file)
  // Drops the "data:image/png;base64," part up to and including the comma, as the request takes
  // the bare base64.
  const base64 = dataUrl.slice(dataUrl.indexOf(',') + 1)
  return workbench.backgrounds.importFromBuffer({ name: file.name || 'custom-background', base64 })
}

export const useBackgroundStore = create<BackgroundState>((set, get) => {
  // Kept outside the state, since no view needs to render on it.
  let hydrationPromise: Promise<void> | undefined

  const changePrefs = (change: Partial<HomeBackgroundPrefs>) => {
    // Fields that the change doesn't name keep their present value.
    const homePrefs = normalizeHomeBackgroundPrefs({ ...get().homePrefs, ...change })
    persistHomePrefs(homePrefs)
    set({ homePrefs })
  }

  const upload = async (send: () => Promise<BackgroundImportResult>, fallback: string) => {
    set({ uploading: true })
    // A rejection becomes a reply with ok: false, so the step below still runs and ends the
    // uploading state.
    const reply = await send().catch(
      (error): BackgroundImportResult => ({ ok: false, error: extractErrorMessage(error) || fallback }),
    )
    // Uses the list as it is when the reply arrives, so images added or deleted meanwhile are not
    // lost.
    set(({ customAssets }) => ({
      uploading: false,
      ...(reply.ok && {
        customAssets: mergeCustomAsset(customAssets, reply.asset),
      }),
    }))
    return reply
  }

  const load = async () => {
    installMidnightRefresh(() => set({ todayIso: getLocalTodayIso() }))
    // allSettled lets one request fail without holding back the other or the hydrated flag.
    await Promise.allSettled([
      workbench.backgrounds.getRuntimeContext().then(({ regionCode }) => set({ regionCode })),
      get().refreshCustomAssets(),
    ])
    set({ hydrated: true })
  }

  return {
    homePrefs: loadStoredHomePrefs(),
    regionCode: null,
    todayIso: getLocalTodayIso(),
    customAssets: [],
    uploading: false,
    hydrated: false,

    hydrate: () => {
      // Keeps the promise and not a flag, so callers that come during loading wait for the same
      // work. Requests that failed are not repeated by a later call.
      hydrationPromise ??= load()
      return hydrationPromise
    },

    // On failure the list stays as it was.
    refreshCustomAssets: () =>
      workbench.backgrounds.listCustom().then(
        (customAssets) => set({ customAssets }),
        () => {},
      ),

    setHomeBackground: (config) => {
      const { homePrefs, todayIso, regionCode } = get()
      // Has to be known before the change: withHomeBackground compares the old choice, the new one
      // and today's holiday to decide whether to dismiss it.
      const holiday = getActiveAutoHoliday(todayIso, regionCode)
      changePrefs(withHomeBackground(homePrefs, normalizeBackgroundConfig(config), holiday))
    },

    // Switching off leaves the hidden key in place; switching on clears it.
    setAutoSeasonalHolidays: (enabled) =>
      changePrefs({ autoSeasonalHolidays: enabled, ...(enabled && { dismissedHolidayKey: null }) }),

    dismissActiveHoliday: (occurrenceKey) => changePrefs({ dismissedHolidayKey: occurrenceKey }),

    pickAndUploadCustom: () =>
      upload(workbench.backgrounds.pickAndImport, 'Failed to import background image.'),

    uploadCustomFile: async (file) => {
      const error = refuse(file)
      return error ? { ok: false, error } : upload(() => sendFile(file), 'Failed to upload background image.')
    },

    deleteCustomAsset: async (assetId) => {
      // A request that rejects counts the same as a refusal.
      const reply = await workbench.backgrounds.deleteCustom(assetId).catch(() => null)
      if (!reply?.ok) return false
      // Read after the wait, because the user may have picked another background in the meantime.
      const { background } = get().homePrefs
      if (background.kind === 'custom' && background.customAssetId === assetId) {
        // Goes straight to changePrefs and not through setHomeBackground, which could dismiss
        // today's holiday.
        changePrefs({ background: { kind: 'none', ...getBackgroundStyle(background) } })
      }
      set(({ customAssets }) => ({ customAssets: customAssets.filter(({ id }) => id !== assetId) }))
      return true
    },
  }
})
