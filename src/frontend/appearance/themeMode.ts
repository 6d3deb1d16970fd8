/**
 * Turns the chosen mode into light or dark, asking the operating system when the choice is
 * `system`, and watches for a change of its answer.
 */
export type ThemeMode = 'light' | 'dark' | 'system'
export type ResolvedMode = Exclude<ThemeMode, 'system'>

export const isThemeMode = (value: unknown): value is ThemeMode =>
  value === 'light' || value === 'dark' || value === 'system'

const querySystemDark = (): MediaQueryList | undefined =>
  globalThis.matchMedia?.('(prefers-color-scheme: dark)')

/** Light, unless the operating system says that it prefers dark. */
const getSystemMode = (): ResolvedMode => (querySystemDark()?.matches ? 'dark' : 'light')

export const resolveMode = (mode: ThemeMode): ResolvedMode => (mode === 'system' ? getSystemMode() : mode)

/** Returns what ends the watch. */
export const watchSystemMode = (onChange: () => void): (() => void) => {
  // One query object serves both calls, as a listener has to come off the object it was put on.
  const query = querySystemDark()
  query?.addEventListener('change', onChange)
  return () => query?.removeEventListener('change', onChange)
}
