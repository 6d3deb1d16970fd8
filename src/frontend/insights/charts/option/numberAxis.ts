import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { MONO_FAMILY } from './fontFamilies'

/** What every axis of numbers has in common: dashed lines across the chart and no ticks. */
export const numberAxis = (theme: ChartTheme, formatter: (value: number) => string) =>
  ({
    type: 'value',
    axisTick: { show: false },
    splitLine: { lineStyle: { color: theme.borderSubtle, type: 'dashed' } },
    axisLabel: {
      color: theme.textMuted,
      fontSize: 11,
      fontFamily: MONO_FAMILY,
      hideOverlap: true,
      formatter,
    },
  }) as const
