import { useMemo } from 'react'
import { useThemeStore } from '@/frontend/appearance/themeStore'
import { useThemeTokens } from '@/frontend/appearance/useThemeTokens'
import { type ChartTheme, toChartTheme } from './chartTheme'

/** A new record after every repaint, and only then: what is computed from it can be kept. */
export const useChartTheme = (): ChartTheme => {
  const tokens = useThemeTokens()
  const resolvedMode = useThemeStore((state) => state.resolvedMode)
  return useMemo(() => toChartTheme(tokens, resolvedMode), [tokens, resolvedMode])
}
