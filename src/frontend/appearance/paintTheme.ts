/*
 * Resolves the chosen mode to light or dark, marks the page with it and passes the resulting text
 * colour to the window's title bar.
 */
import { workbench } from '@/frontend/shell/workbench'

export type ThemeMode = 'light' | 'dark' | 'system'
export type ResolvedMode = Exclude<ThemeMode, 'system'>

/**
 * Undefined where matchMedia is missing; 'system' then means light.
 */
const systemDark = globalThis.matchMedia?.('(prefers-color-scheme: dark)')

export const resolveMode = (mode: ThemeMode): ResolvedMode =>
  mode === 'system' ? (systemDark?.matches ? 'dark' : 'light') : mode

export const onSystemModeChange = (listener: () => void) => systemDark?.addEventListener('change', listener)

/** Shows the mode in the page, and tells the window the colour of its controls. */
export const paintTheme = (mode: ThemeMode): ResolvedMode => {
  const resolved = resolveMode(mode)
  const root = document.documentElement
  // Must precede the style read below, which would otherwise return the previous mode's text
  // colour.
  root.dataset.theme = resolved
  const textColor = getComputedStyle(root).getPropertyValue('--text-primary').trim()
  workbench.app.setTitleBarOverlay(textColor).catch(() => {})
  return resolved
}
