import { createContext, useContext, useMemo } from 'react'
import { useThemeStore } from '@/frontend/appearance/themeStore'
import { useThemeTokens } from '@/frontend/appearance/useThemeTokens'
import { type ChartTheme, toChartTheme } from './chartTheme'

/** When provided, everything below is drawn in these colours instead of the window's. */
export const ChartThemeContext = createContext<ChartTheme | undefined>(undefined)

/** Returns a new record only when the colours change, so results computed from it can be cached. */
export const useChartTheme = (): ChartTheme => {
  const tokens = useThemeTokens()
  const resolvedMode = useThemeStore((state) => state.resolvedMode)
  const own = useMemo(() => toChartTheme(tokens, resolvedMode), [tokens, resolvedMode])
  return useContext(ChartThemeContext) ?? own
}
