import { create } from 'zustand'
import { advancePlaylistIndex, type WallboardPlaylistItem } from './playlist'

/** An interval of 0 is off. */
export interface WallboardKioskConfig {
  playlist: WallboardPlaylistItem[]
  slideIntervalSec: number
  refreshIntervalSec: number
  fullscreen: boolean
}

interface WallboardRun {
  kioskActive: boolean
  currentIndex: number
  paused: boolean
  /** Present mode was on before the run, and stays on after it. */
  enteredFromPresentMode: boolean
  slideCycleStartedAt: number
  /** The error of a failed refresh of the item on screen. A failed load is shown by the item itself. */
  lastError: string | null
}

const AT_REST: WallboardRun = {
  kioskActive: false,
  currentIndex: 0,
  paused: false,
  enteredFromPresentMode: false,
  slideCycleStartedAt: 0,
  lastError: null,
}

interface WallboardStore extends WallboardKioskConfig, WallboardRun {
  setupModalOpen: boolean
  openSetupModal: () => void
  closeSetupModal: () => void
  startKiosk: (config: WallboardKioskConfig, options: { enteredFromPresentMode: boolean }) => void
  /** The settings stay, for the next run. */
  stopKiosk: () => void
  togglePause: () => void
  nextSlide: () => void
  prevSlide: () => void
  setRefreshState: (patch: Pick<WallboardRun, 'lastError'>) => void
}

export const useWallboardStore = create<WallboardStore>((set) => {
  const advance = (delta: number) =>
    set(({ currentIndex, playlist }) => ({
      currentIndex: advancePlaylistIndex(currentIndex, playlist.length, delta),
      slideCycleStartedAt: Date.now(),
      lastError: null,
    }))
  return {
    ...AT_REST,
    setupModalOpen: false,
    playlist: [],
    slideIntervalSec: 30,
    refreshIntervalSec: 300,
    fullscreen: true,
    openSetupModal: () => set({ setupModalOpen: true }),
    closeSetupModal: () => set({ setupModalOpen: false }),
    startKiosk: (config, options) => {
      if (config.playlist.length === 0) return
      const running = { kioskActive: true, setupModalOpen: false, slideCycleStartedAt: Date.now() }
      set({ ...AT_REST, ...config, ...options, ...running })
    },
    stopKiosk: () => set(AT_REST),
    togglePause: () =>
      set(({ paused }) => (paused ? { paused: false, slideCycleStartedAt: Date.now() } : { paused: true })),
    nextSlide: () => advance(1),
    prevSlide: () => advance(-1),
    setRefreshState: (patch) => set(patch),
  }
})

/** Whether the slides change by themselves. */
export const isCycling = ({ kioskActive, paused, slideIntervalSec, playlist }: WallboardStore): boolean =>
  kioskActive && !paused && slideIntervalSec > 0 && playlist.length > 1
