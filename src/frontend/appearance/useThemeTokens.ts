import { useMemo } from 'react'
import type { ThemeTokens } from '@/shared/appearance/themeTokens'
import { readThemeTokens } from './readThemeTokens'
import { useThemeStore } from './themeStore'

/** The colours on the screen for charts, maps and canvases: a new record after every repaint. */
export const useThemeTokens = (): ThemeTokens => {
  const revision = useThemeStore((state) => state.themeRevision)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new revision means other colours in the document.
  return useMemo(readThemeTokens, [revision])
}
