import { create } from 'zustand'
import { readPreference, writePreference } from '@/frontend/state/preferences'
import { onSystemModeChange, paintTheme, type ResolvedMode, type ThemeMode } from './paintTheme'

interface ThemeState {
  themeMode: ThemeMode
  resolvedMode: ResolvedMode
  setThemeMode: (themeMode: ThemeMode) => void
  toggleDarkLight: () => void
}

export const useThemeStore = create<ThemeState>((set, get) => ({
  themeMode: 'system',
  resolvedMode: 'light',
  setThemeMode: (themeMode) => {
    writePreference('theme', { paletteId: 'default', themeMode })
    set({ themeMode, resolvedMode: paintTheme(themeMode) })
  },
  toggleDarkLight: () => get().setThemeMode(get().resolvedMode === 'dark' ? 'light' : 'dark'),
}))

const loadThemeMode = (): ThemeMode => {
  const stored = readPreference('theme')
  const mode = stored && typeof stored === 'object' && 'themeMode' in stored ? stored.themeMode : null
  return mode === 'light' || mode === 'dark' ? mode : 'system'
}

/** Called before the first frame, so that the window never shows another theme first. */
export const startTheme = () => {
  const show = (themeMode: ThemeMode) =>
    useThemeStore.setState({ themeMode, resolvedMode: paintTheme(themeMode) })
  show(loadThemeMode())
  onSystemModeChange(() => show(useThemeStore.getState().themeMode))
}
