/*
 * Builds the tooltip markup of a scatter chart in two steps: the outer call fixes the chart's data
 * and number formatters, and the function it returns turns each hovered mark into rows.
 */
import type { ScatterDataResult } from '@/shared/insights/engine/chart/scatterData'
import { cellLabel } from '@/shared/insights/engine/values/cells'
import { type HoveredMark, TOOLTIP_DIVIDER, tooltipDetail, tooltipHeader, tooltipRow } from './tooltipMarkup'

interface ScatterNumbers {
  x: (value: number) => string
  y: (value: number) => string
  size: (value: number) => string
}

export const scatterTooltip =
  ({ series, xLabel, yLabel, sizeLabel }: ScatterDataResult, write: ScatterNumbers, fallbackColor: string) =>
  (params: HoveredMark | HoveredMark[]): string => {
    // An empty array falls back to index -1, which finds no point and so gives an empty tooltip.
    // Without a seriesIndex the first series is taken.
    const { seriesIndex = 0, dataIndex, color } = [params].flat()[0] ?? { dataIndex: -1 }
    const group = series[seriesIndex]
    const point = group?.points[dataIndex]
    if (!point) return ''
    const lines = [
      tooltipRow({ label: xLabel, value: write.x(point.x) }),
      tooltipRow({ label: yLabel, value: write.y(point.y) }),
    ]
    if (series.length > 1) {
      lines.unshift(tooltipHeader(group.name, typeof color === 'string' ? color : fallbackColor))
    }
    // Compared with undefined, so that a size of 0 still gets its row.
    if (sizeLabel && point.size !== undefined) {
      lines.push(tooltipRow({ label: sizeLabel, value: write.size(point.size) }))
    }
    if (point.tooltipValues?.size) {
      lines.push(TOOLTIP_DIVIDER)
      for (const [label, value] of point.tooltipValues) lines.push(tooltipDetail(label, cellLabel(value)))
    }
    return `<div class="min-w-40">${lines.join('')}</div>`
  }
