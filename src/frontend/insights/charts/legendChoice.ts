import type { EChartsCoreOption } from 'echarts/core'
import { isRecord } from '@/shared/isRecord'

/** By name: false for what the user has switched off in a legend, true for what is on again. The rest is on. */
export type LegendChoice = Record<string, boolean>

/** The host keeps the choice, so that whatever else draws the same chart can heed it. */
export interface ChosenLegend {
  choice: LegendChoice | undefined
  onChoose: (choice: LegendChoice) => void
}

/** Without a legend to click, everything is on: nobody could switch it on again. */
export const applyLegendChoice = (
  option: EChartsCoreOption,
  selected: LegendChoice | undefined,
): EChartsCoreOption =>
  selected && isRecord(option.legend) && option.legend.show !== false && option.legend.selectedMode !== false
    ? { ...option, legend: { ...option.legend, selected } }
    : option
