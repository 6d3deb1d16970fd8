/*
 * Sets up the legends of a chart: a shared look, two placements of it, and one that stays hidden.
 * The placements spread the shared fields first, so that their own fields win.
 */
import type { LegendComponentOption } from 'echarts/components'
import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { nameInLegend } from '@/shared/insights/engine/chart/nameInLegend'
import { switchedOffColor } from '@/shared/insights/engine/chart/switchedOffColor'
import { FONT_FAMILY } from './fontFamilies'

/** One line, with arrows when it is too long. */
export const baseLegend = (theme: ChartTheme) =>
  ({
    show: true,
    type: 'scroll',
    icon: 'circle',
    itemWidth: 9,
    itemHeight: 9,
    itemStyle: { borderWidth: 0 },
    inactiveColor: switchedOffColor(theme),
    inactiveBorderWidth: 0,
    textStyle: { color: theme.textSecondary, fontSize: 11, fontFamily: FONT_FAMILY },
    pageTextStyle: { color: theme.textMuted, fontSize: 11, fontFamily: FONT_FAMILY },
    pageIconSize: 10,
    pageIconColor: theme.primaryAccent,
    pageIconInactiveColor: theme.borderHairline,
  }) satisfies LegendComponentOption

/**
 * ECharts matches components by id when it merges options, so this id keeps the legend apart from
 * the one below.
 */
export const legendAbove = (theme: ChartTheme): LegendComponentOption => ({
  ...baseLegend(theme),
  id: 'above',
  top: 4,
  left: 8,
})

export const legendBelow = (theme: ChartTheme, names: string[]): LegendComponentOption => ({
  ...baseLegend(theme),
  id: 'below',
  ...nameInLegend(names),
  bottom: 8,
  left: 'center',
})

/**
 * States `show: false` outright, since a merge would keep an earlier legend that the new option
 * merely leaves out.
 */
export const HIDDEN_LEGEND: LegendComponentOption = { show: false }
