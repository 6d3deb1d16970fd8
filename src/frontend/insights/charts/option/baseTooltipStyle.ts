import type { TooltipComponentOption } from 'echarts/components'
import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { FONT_FAMILY } from './fontFamilies'

/** The box that every chart shows its details in. */
export const baseTooltipStyle = (theme: ChartTheme): TooltipComponentOption => ({
  backgroundColor: theme.workspaceBg,
  borderColor: theme.borderHairline,
  borderWidth: 1,
  padding: [10, 12],
  textStyle: { color: theme.textPrimary, fontSize: 12, fontFamily: FONT_FAMILY },
  extraCssText: 'max-width: 100%; border-radius: 10px; box-shadow: 0 8px 24px rgba(0, 0, 0, 0.14);',
  // A box beside the chart would be cut off by tiles and hidden by dialogs.
  confine: true,
})
