/*
 * Builds the chart option for a pie or donut from the first measure of the data. Categories with a
 * value above zero become slices, and that one list feeds the colours, legend, tooltip and series,
 * so an index means the same slice in each of them. The categories left out are counted for a note
 * in the corner, and a donut also shows a total in its middle. All numbers in the total and the
 * tooltip share one scale.
 */
import { resolveChartPalette, resolveItemColor } from '@/frontend/insights/charts/colors/resolveChartColors'
import { formatExportCountOf } from '@/shared/counts'
import type { ChartDataResult } from '@/shared/insights/engine/chart/chartData'
import { type DonutTotal, writeTotal } from '@/shared/insights/engine/chart/fitShownSlices'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import { fitNumberScale, measureExtent } from '@/shared/insights/numbers/numberScale'
import { writeNumber } from '@/shared/typedValues'
import { baseTooltipStyle } from './baseTooltipStyle'
import { buildAnimationOptionFields } from './buildAnimationOptionFields'
import type { ChartOption } from './chartOption'
import type { ChartSetting } from './chartSetting'
import { FONT_FAMILY, MONO_FAMILY } from './fontFamilies'
import { HIDDEN_LEGEND, legendBelow } from './legend'
import { type HoveredMark, tooltipHeader, tooltipRow } from './tooltipMarkup'

/** Five degrees, as a share of the circle. */
const THIN_SLICE = 5 / 360
/** In degrees, 2 %: the labels of many thinner slices would lie across the pie. */
const LEAST_LABELLED = 7.2

/** The categories without a slice. Those in a drawn "Other" slice have one. */
const countUndrawn = (data: ChartDataResult, slices: { name: string }[]): number => {
  // When "Other" is included it is the last category, and it stands for the removed ones. Take
  // five categories, one of them zero, plus "Other" for four removed. If "Other" is above zero
  // there are five slices, four of them own, which leaves 5 - 4 = 1 undrawn. If "Other" is zero,
  // its four count as well: 5 - 4 + 4 = 5.
  const { categories, removedCategoryCount, otherCategoryIncluded } = data
  const own = otherCategoryIncluded ? categories.slice(0, -1) : categories
  // Has to be the same test as the filter for slices, above zero in the first series, or `drawn`
  // would be off by one.
  const isOtherDrawn = otherCategoryIncluded && (data.series[0]?.values.at(-1) ?? 0) > 0
  const drawn = slices.length - (isOtherDrawn ? 1 : 0)
  return own.length - drawn + (isOtherDrawn ? 0 : removedCategoryCount)
}

/** A slice for each value of the first measure that is above zero. */
export const buildPieOrDonutOption = (
  visualType: 'pie' | 'donut',
  data: ChartDataResult,
  { encoding, theme, showLegend, showLabels, animationConfig }: ChartSetting,
): ChartOption => {
  const [measure] = data.series
  if (!measure || data.categories.length === 0) return {}
  // Missing values count as zero and drop out with the negative ones. Colours are given after the
  // filter, so that no palette place is spent on a category without a slice: for the values 5, 0,
  // 3 the third category gets the second colour.
  const slices = data.categories
    .map((name, index) => ({ name, value: measure.values[index] ?? 0 }))
    .filter(({ value }) => value > 0)
    .map((slice, index) => ({
      ...slice,
      itemStyle: { color: resolveItemColor(slice.name, index, theme, encoding.colorConfig) },
    }))
  // Sums and counts of the slices add up to a meaningful whole. Averages and the like don't, so
  // for them the total is the measure's overall value.
  const isAdditive = measure.aggregation === 'SUM' || measure.aggregation === 'COUNT'
  // Covers the drawn slices only. It is zero when there are none, but the gap between slices
  // divides by it only when there are at least two, each above zero.
  const circle = slices.reduce((sum, { value }) => sum + value, 0)
  const scale = fitNumberScale(measureExtent([measure.overall, ...measure.values]), measure.field)
  const undrawn = countUndrawn(data, slices)
  const total: DonutTotal = {
    value: isAdditive ? circle : measure.overall,
    isAdditive,
    format: measure.format,
    scale,
  }

  // Accepts one mark or a list and uses the first. Without a mark the index is -1, which finds no
  // slice and gives an empty box.
  const showDetails = (params: HoveredMark | HoveredMark[]): string => {
    const { dataIndex, percent } = [params].flat()[0] ?? { dataIndex: -1 }
    const slice = slices[dataIndex]
    if (!slice) return ''
    const row = {
      label: measure.name,
      value: formatInsightNumber(slice.value, measure.format, { scale }),
      share: percent === undefined ? '' : `${writeNumber(percent.toFixed(1))}%`,
    }
    return `<div class="min-w-35">${tooltipHeader(slice.name, slice.itemStyle.color)}${tooltipRow(row)}</div>`
  }

  // Slices are staggered only if the host enables the animation. Each then starts 45 ms after the
  // one before, up to 220 ms, so from the sixth slice on (5 × 45 = 225) they start together.
  return {
    ...buildAnimationOptionFields(animationConfig, {
      durationMs: animationConfig.enabled ? 640 : 340,
      staggerStepMs: 45,
      staggerCapMs: 220,
    }),
    color: resolveChartPalette(theme, encoding.colorConfig),
    tooltip: { ...baseTooltipStyle(theme), trigger: 'item', formatter: showDetails },
    legend: showLegend
      ? legendBelow(
          theme,
          slices.map(({ name }) => name),
        )
      : HIDDEN_LEGEND,
    title: [
      {
        id: 'undrawn',
        show: undrawn > 0,
        text: `${formatExportCountOf(undrawn, 'category', 'categories')} not drawn`,
        // The labels of the smallest slices are on the other side.
        right: 16,
        top: 4,
        padding: 0,
        textStyle: { color: theme.textMuted, fontSize: 11, fontWeight: 400, fontFamily: FONT_FAMILY },
      },
      {
        id: 'whole',
        show: visualType === 'donut',
        text: writeTotal(total),
        total,
        subtext: measure.name,
        left: 'center',
        // The middle of the figure; its caption stands a line below.
        top: '47%',
        textVerticalAlign: 'middle',
        padding: 0,
        itemGap: 0,
        textStyle: {
          color: theme.textPrimary,
          fontSize: 22,
          lineHeight: 20,
          fontWeight: 700,
          fontFamily: MONO_FAMILY,
        },
        subtextStyle: { color: theme.textMuted, fontSize: 11, fontFamily: FONT_FAMILY },
      },
    ],
    series: {
      id: 'slices',
      name: measure.name,
      type: 'pie',
      startAngle: 90,
      radius: visualType === 'donut' ? ['52%', '76%'] : ['0%', '74%'],
      bottom: 0,
      // A gap would hide a slice that is barely wider than the gap, and cut a notch into a full circle.
      padAngle: slices.length < 2 || slices.some(({ value }) => value / circle < THIN_SLICE) ? 0 : 1.5,
      avoidLabelOverlap: true,
      minShowLabelAngle: LEAST_LABELLED,
      animationType: 'expansion',
      emptyCircleStyle: { color: theme.workspaceSubtle },
      itemStyle: { borderRadius: 6, borderColor: theme.workspaceBg, borderWidth: 2 },
      label: {
        show: showLabels,
        color: theme.textSecondary,
        fontSize: 11,
        fontFamily: FONT_FAMILY,
        // By default the library measures a Chinese letter, which not every system has.
        lineHeight: 14,
        bleedMargin: 4,
        overflow: 'break',
        distanceToLabelLine: 3,
        // Whole percents keep the labels short, though they needn't add up to 100: three equal
        // slices read 33% each. The tooltip has one decimal.
        formatter: ({ name, percent = 0 }) => `${name} (${Math.round(percent)}%)`,
      },
      labelLine: { show: showLabels, length: 6, length2: 6, lineStyle: { color: theme.borderHairline } },
      data: slices,
    },
  }
}
