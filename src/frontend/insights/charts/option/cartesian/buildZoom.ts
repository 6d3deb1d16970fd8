import type { DataZoomComponentOption } from 'echarts/components'
import { colorWithAlpha } from '@/frontend/insights/charts/theme/colorWithAlpha'
import { SHOWN_BARS } from '@/shared/insights/engine/chart/fitCategoryLabels'
import { ascendInTime, type CartesianPlan } from './cartesianPlan'

const THICKNESS = 16
const EDGE = 8
/** Pixels that the slider takes from its edge of the chart. */
export const ZOOM_ROOM = EDGE + THICKNESS + 4

/** Zooming with the wheel, and with a slider along the categories. */
export const buildZoom = (
  { data, theme, isHorizontal, isLineLike }: CartesianPlan,
  axisCount: number,
): DataZoomComponentOption[] => {
  const axes = Array.from({ length: axisCount }, (_, index) => index)
  const { categories, categoryPaths } = data
  const count = categories.length
  // Over time the latest bars show at first.
  const outermost = categoryPaths?.map(([label = '']) => label) ?? categories
  const startValue = ascendInTime(outermost) ? count - SHOWN_BARS : 0
  const range = !isLineLike && count > SHOWN_BARS && { startValue, endValue: startValue + SHOWN_BARS - 1 }
  const place = `${isHorizontal ? 'y' : 'x'} ${count} ${range && startValue}`
  const accent = (alpha: number) => colorWithAlpha(theme.primaryAccent, alpha)
  return [
    // The ids contain what the first range depends on: the user's own stays until that changes.
    {
      id: `wheel ${place}`,
      type: 'inside',
      ...range,
      ...(isHorizontal ? { yAxisIndex: axes } : { xAxisIndex: axes }),
    },
    {
      id: `slider ${place}`,
      type: 'slider',
      ...range,
      ...(isHorizontal
        ? { yAxisIndex: axes, width: THICKNESS, right: EDGE, showDataShadow: false }
        : { xAxisIndex: axes, height: THICKNESS, bottom: EDGE }),
      borderColor: theme.borderSubtle,
      borderRadius: 3,
      fillerColor: accent(0.16),
      handleStyle: { color: theme.primaryAccent, borderColor: theme.primaryAccent },
      moveHandleSize: 0,
      brushSelect: false,
      dataBackground: {
        lineStyle: { color: theme.borderHairline },
        areaStyle: { color: theme.borderSubtle, opacity: 1 },
      },
      selectedDataBackground: {
        lineStyle: { color: accent(0.5) },
        areaStyle: { color: accent(0.2), opacity: 1 },
      },
      textStyle: { color: theme.textMuted, fontSize: 10 },
    },
  ]
}
