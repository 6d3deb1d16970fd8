import { createContext, useContext, useMemo } from 'react'
import { useThemeStore } from '@/frontend/appearance/themeStore'
import { useThemeTokens } from '@/frontend/appearance/useThemeTokens'
import { type ChartTheme, toChartTheme } from './chartTheme'

/** Given, all below it is drawn in these colours, whatever those of the window. */
export const ChartThemeContext = createContext<ChartTheme | undefined>(undefined)

/** A new record after every repaint, and only then: what is computed from it can be kept. */
export const useChartTheme = (): ChartTheme => {
  const tokens = useThemeTokens()
  const resolvedMode = useThemeStore((state) => state.resolvedMode)
  const own = useMemo(() => toChartTheme(tokens, resolvedMode), [tokens, resolvedMode])
  return useContext(ChartThemeContext) ?? own
}
