import { create } from 'zustand'
import { workbench } from '@/frontend/shell/workbench'
import { type AppIconVariant, isValidAppIconVariant } from '@/shared/app/iconVariant'
import type { BrandKitProfile } from '@/shared/appearance/brandKit'
import { applyThemeToDocument } from './applyTheme'
import { resolvePaletteId } from './findPalette'
import { DEFAULT_PALETTE_ID } from './palettes'
import { loadStoredIconVariant, loadStoredTheme, persistIconVariant, persistTheme } from './storedTheme'
import { type ResolvedMode, type ThemeMode, watchSystemMode } from './themeMode'

interface ThemeState {
  paletteId: string
  /** What is written down; always equal to `paletteId`. */
  savedPaletteId: string
  themeMode: ThemeMode
  /** What is on the screen: "system" has become light or dark. */
  resolvedMode: ResolvedMode
  iconVariant: AppIconVariant
  /** What the views show; always equal to `iconVariant`. */
  effectiveIconVariant: AppIconVariant
  /** While set, its colours are shown in place of the palette's. */
  brandOverride: BrandKitProfile | null
  /** Rises with every repaint: what copies colours from the document reads them again. */
  themeRevision: number
  setPalette: (rawPaletteId: unknown) => void
  setThemeMode: (themeMode: ThemeMode) => void
  toggleDarkLight: () => void
  setIconVariant: (variant: unknown) => void
  setBrandOverride: (profile: BrandKitProfile | null) => void
  /** Back to the default palette; everything else stays. */
  resetToDefault: () => void
  /** Called once by the root view; returns what ends the watch on the operating system's mode. */
  initTheme: () => () => void
}

const isSameProfile = (a: BrandKitProfile | null, b: BrandKitProfile | null): boolean =>
  a?.id === b?.id &&
  a?.primaryHex === b?.primaryHex &&
  a?.accentHex === b?.accentHex &&
  a?.updatedAt === b?.updatedAt

const applyAppIconVariant = (variant: AppIconVariant): void => {
  workbench.app.setIconVariant(variant).catch(() => {})
}

const stored = loadStoredTheme()
const storedVariant = loadStoredIconVariant()

// Painted while the modules load, so that the first frame has the user's colours.
const firstMode = applyThemeToDocument(stored.paletteId, stored.themeMode)

export const useThemeStore = create<ThemeState>((set, get) => {
  const repaint = (change: Partial<Pick<ThemeState, 'paletteId' | 'themeMode' | 'brandOverride'>> = {}) => {
    const { paletteId, themeMode, brandOverride, themeRevision } = { ...get(), ...change }
    set({
      ...change,
      savedPaletteId: paletteId,
      resolvedMode: applyThemeToDocument(paletteId, themeMode, brandOverride),
      themeRevision: themeRevision + 1,
    })
  }

  const choose = (choice: Partial<Pick<ThemeState, 'paletteId' | 'themeMode'>>) => {
    repaint(choice)
    persistTheme(get().savedPaletteId, get().themeMode)
  }

  return {
    paletteId: stored.paletteId,
    savedPaletteId: stored.paletteId,
    themeMode: stored.themeMode,
    resolvedMode: firstMode,
    iconVariant: storedVariant,
    effectiveIconVariant: storedVariant,
    brandOverride: null,
    themeRevision: 0,

    setPalette: (rawPaletteId) => choose({ paletteId: resolvePaletteId(rawPaletteId) }),
    setThemeMode: (themeMode) => choose({ themeMode }),
    toggleDarkLight: () => get().setThemeMode(get().resolvedMode === 'dark' ? 'light' : 'dark'),
    resetToDefault: () => choose({ paletteId: DEFAULT_PALETTE_ID }),

    setIconVariant: (variant) => {
      if (!isValidAppIconVariant(variant)) return
      persistIconVariant(variant)
      applyAppIconVariant(variant)
      set({ iconVariant: variant, effectiveIconVariant: variant })
    },

    setBrandOverride: (profile) => {
      if (!isSameProfile(get().brandOverride, profile)) repaint({ brandOverride: profile })
    },

    initTheme: () => {
      repaint()
      applyAppIconVariant(get().effectiveIconVariant)
      return watchSystemMode(() => {
        if (get().themeMode === 'system') repaint()
      })
    },
  }
})
