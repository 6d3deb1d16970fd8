import { create } from 'zustand'
import { workbench } from '@/frontend/shell/workbench'
import { readPreference, writePreference } from '@/frontend/state/preferences'

export type ThemeMode = 'light' | 'dark' | 'system'

interface ThemeState {
  themeMode: ThemeMode
  resolvedMode: 'light' | 'dark'
  setThemeMode: (themeMode: ThemeMode) => void
  toggleDarkLight: () => void
}

const systemDark = matchMedia('(prefers-color-scheme: dark)')

const resolveMode = (mode: ThemeMode) => (mode === 'system' ? (systemDark.matches ? 'dark' : 'light') : mode)

const loadThemeMode = (): ThemeMode => {
  const stored = readPreference('theme')
  const mode = stored && typeof stored === 'object' && 'themeMode' in stored ? stored.themeMode : null
  return mode === 'light' || mode === 'dark' ? mode : 'system'
}

const paint = (mode: ThemeMode): 'light' | 'dark' => {
  const root = document.documentElement
  const resolved = resolveMode(mode)
  root.dataset.theme = resolved
  const textColor = getComputedStyle(root).getPropertyValue('--text-primary').trim()
  workbench.app.setTitleBarOverlay(textColor).catch(() => {})
  return resolved
}

export const useThemeStore = create<ThemeState>((set, get) => {
  const themeMode = loadThemeMode()
  return {
    themeMode,
    resolvedMode: paint(themeMode),
    setThemeMode: (themeMode) => {
      writePreference('theme', { paletteId: 'default', themeMode })
      set({ themeMode, resolvedMode: paint(themeMode) })
    },
    toggleDarkLight: () => get().setThemeMode(get().resolvedMode === 'dark' ? 'light' : 'dark'),
  }
})

systemDark.addEventListener('change', () => {
  const { themeMode } = useThemeStore.getState()
  if (themeMode === 'system') useThemeStore.setState({ resolvedMode: paint(themeMode) })
})
