/*
 * Ties a chart that lives outside React to the life of one element. One layout effect creates and
 * disposes it, and another merges the legend's choice into the option and hands over the result
 * whenever an input changes. The chart is kept in a ref, not in state, and the drawing effect, the
 * mark list and the export handle share it. What the user does on the canvas comes back through
 * effect events to the props.
 */
import type { ECElementEvent, EChartsCoreOption } from 'echarts/core'
import { type Ref, useEffectEvent, useImperativeHandle, useLayoutEffect, useRef } from 'react'
import {
  applyLegendChoice,
  type ChosenLegend,
  type LegendChoice,
} from '@/frontend/insights/charts/legendChoice'
import { readChartThemeColors } from '@/frontend/insights/charts/theme/readChartThemeColors'
import type { VisualExportHandle } from '@/frontend/insights/charts/visualExportHandle'
import { createLiveChart, type LiveChart } from './createLiveChart'
import type { GeoView } from './geoView'
import { MarkList, type MarkListProps } from './MarkList'
import type { Reveal } from './planDrawing'
import { takeChartPicture } from './takeChartPicture'

export interface DrawnChartProps extends Partial<Reveal> {
  /** Pass the same object from render to render: a new one draws the chart again. */
  option: EChartsCoreOption
  legend: ChosenLegend
  onChartClick?: (mark: ECElementEvent) => void
  /** What can be reached by key, too. */
  marks?: Omit<MarkListProps, 'onPoint'>
  /** After the user panned or zoomed a map. */
  onGeoRoam?: (view: GeoView) => void
  ref?: Ref<VisualExportHandle>
}

export const DrawnChart = ({
  option,
  legend,
  revealReady = true,
  animationEpoch,
  suppressAnimation = false,
  onChartClick,
  onGeoRoam,
  marks,
  ref,
}: DrawnChartProps) => {
  const element = useRef<HTMLDivElement>(null)
  const live = useRef<LiveChart>(null)
  // The chart keeps the listeners it got when it was created. Effect events let them call the
  // handlers of the latest render, without creating the chart again when a handler changes.
  const reportClick = useEffectEvent((mark: ECElementEvent) => onChartClick?.(mark))
  const reportRoam = useEffectEvent((view: GeoView) => onGeoRoam?.(view))
  const reportLegend = useEffectEvent((choice: LegendChoice) => legend.onChoose(choice))
  const firstEpoch = useRef(animationEpoch)

  // Has to stand before the drawing effect: React runs effects in their order, so on mount the
  // chart exists when the first draw is called.
  useLayoutEffect(() => {
    if (!element.current) return
    const chart = createLiveChart(
      element.current,
      {
        onClick: (mark) => reportClick(mark),
        onGeoRoam: (view) => reportRoam(view),
        onLegendChoice: (choice) => reportLegend(choice),
      },
      firstEpoch.current,
    )
    live.current = chart
    return () => {
      live.current = null
      chart.dispose()
    }
  }, [])

  useLayoutEffect(() => {
    const chosen = applyLegendChoice(option, legend.choice)
    live.current?.draw({ option: chosen, revealReady, animationEpoch, suppressAnimation })
  }, [option, legend.choice, revealReady, animationEpoch, suppressAnimation])

  useImperativeHandle(
    ref,
    () => ({
      // The default background is read at each call, so it follows the theme of that moment.
      // Taking the instance first carries out a waiting resize or drawing. Without a live chart
      // the result is null.
      getDataURL: (background = readChartThemeColors().workspaceBg) =>
        live.current && takeChartPicture(live.current.getInstance(), background),
    }),
    [],
  )

  return (
    <>
      <div ref={element} className="absolute inset-0" />
      {marks && <MarkList {...marks} onPoint={(at) => live.current?.pointAt(at)} />}
    </>
  )
}
