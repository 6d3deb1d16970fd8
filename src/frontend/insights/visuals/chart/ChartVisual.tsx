/*
 * Turns rows and an encoding into a chart. The rows and shelves become content, and the content
 * becomes both the option that the canvas draws and the colours that are reported to the editor.
 * Presses on a mark come back through `select`, which makes a cross filter of the category's name.
 * What appears in the end depends on whether the chart is being edited and on how many marks it
 * has: the bare canvas, a short message, a hint to drop fields, or a figure with a caption.
 */
import { ChartColumn } from 'lucide-react'
import { useMemo } from 'react'
import { buildChartOption, colorChart } from '@/frontend/insights/charts/buildChartOption'
import { ChartCanvas } from '@/frontend/insights/charts/ChartCanvas'
import { buildChartContent, type ChartContent } from '@/frontend/insights/charts/chartContent'
import { describeCategory, describeChart } from '@/frontend/insights/charts/option/describeChart'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import { useDataEncoding } from '@/frontend/insights/visuals/useDataEncoding'
import { useReport } from '@/frontend/insights/visuals/useReport'
import type { VisualProps } from '@/frontend/insights/visuals/visual'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { Truncate } from '@/frontend/ui/Truncate'
import { selectCategory } from '@/shared/insights/dashboard/crossFilters'
import { isPieOrDonut } from '@/shared/insights/visualType'
import { describeExtent, describeShelves } from './describeShelves'

/** The pixels that the lowest tile of a dashboard has for its chart. */
const LOWEST_TILE = 96

/** The categories, but for a pie's without a slice. Points are too many to go through one by one. */
const listMarks = (content: ChartContent, colorNames: string[]) =>
  content.visualType === 'scatter'
    ? undefined
    : {
        label: describeChart(content),
        names: isPieOrDonut(content.visualType) ? colorNames : content.chartData.categories,
        describe: (name: string) => describeCategory(content.chartData, name),
      }

/** Bars, lines, areas, slices and points. */
export const ChartVisual = (props: VisualProps) => {
  const { settings, rows, filters, title, legend, transparentBackground, motion } = props
  const { crossFiltering, editing, ref } = props
  const { visualType, encoding } = settings
  const theme = useChartTheme()
  const shelves = useDataEncoding(encoding)
  // Keyed on `shelves` and not on `encoding`: as long as the shelves stay the same object, a
  // change of style redoes the option and the colours but not the content.
  const content = useMemo(
    () => buildChartContent(visualType, rows, shelves, filters),
    [visualType, rows, shelves, filters],
  )
  // Taken out as plain values to be dependencies of the option. A new `motion` object with the
  // same values then does not build the option again.
  const { animate: enabled, delayMs } = motion ?? {}
  const option = useMemo(() => {
    const animationConfig = { enabled, delayMs }
    return buildChartOption({ ...content, encoding, theme, transparentBackground, animationConfig })
  }, [content, encoding, theme, transparentBackground, enabled, delayMs])
  // Kept apart from the option, so that a change of background or animation does not yield new
  // colours to report.
  const colors = useMemo(() => colorChart(content, encoding, theme), [content, encoding, theme])
  useReport(editing, colors)

  const marks = listMarks(content, colors.colorNames)

  const select = (name = '') => {
    // Only a tile that is a source of cross filters goes on. The test for scatter also narrows the
    // type, as only the other contents have the `chartData` used below.
    if (!crossFiltering?.isSource || content.visualType === 'scatter') return
    const selection = selectCategory(crossFiltering.sourceTileId, encoding, content.chartData, name)
    if (selection) crossFiltering.onCrossFilter(selection)
  }
  const canvas = (
    <ChartCanvas
      ref={ref}
      style={{ minHeight: LOWEST_TILE }}
      option={option}
      legend={legend}
      revealReady={motion?.revealReady}
      animationEpoch={motion?.epoch}
      suppressAnimation={motion && !motion.animate}
      onChartClick={({ name }) => select(name)}
      marks={marks && { ...marks, onPress: select }}
    />
  )
  const isScatter = content.visualType === 'scatter'
  // Scatter content counts points, the others count categories.
  const markCount = isScatter ? content.scatterData.pointCount : content.chartData.categories.length
  const explain = (text: string) => (
    <p className="grid h-full place-content-center text-secondary text-sm">{text}</p>
  )
  // Only a pie or donut can end here: it has categories, but none of them has a slice. For other
  // charts the names are the categories themselves, so both counts are zero together, and scatter
  // has no marks at all. This has to come before the next line, which would return the canvas.
  if (markCount > 0 && marks?.names.length === 0) return explain('No values above zero')
  if (!editing) return markCount > 0 ? canvas : explain('No matching rows')
  if (markCount === 0) {
    return (
      <EmptyState icon={ChartColumn} title="Drop Fields onto the Shelves Above">
        Drag a Dimension or Date to X-Axis and a Measure to Y-Axis, or double-click any field on the left.
      </EmptyState>
    )
  }
  // Left empty for points and for categories cut to the top ones, where the count would tell only
  // what the cut has left.
  const extent = isScatter || content.chartData.truncatedToTopN ? '' : describeExtent(encoding, markCount)
  return (
    <figure className="flex h-full flex-col gap-2 p-4 @max-lg:p-2.5">
      <figcaption className="px-1">
        <Truncate className="font-semibold text-[16px] leading-5.5 tracking-tight @max-lg:hidden">
          {title}
        </Truncate>
        <span className="flex gap-1 text-muted text-sm">
          <Truncate>{describeShelves(settings)}</Truncate>
          {extent && <span className="shrink-0">· {extent}</span>}
        </span>
      </figcaption>
      <div className="min-h-0 flex-1">{canvas}</div>
    </figure>
  )
}
