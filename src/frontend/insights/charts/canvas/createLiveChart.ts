import type { ECElementEvent, EChartsCoreOption, EChartsType } from 'echarts/core'
import type { LegendChoice } from '@/frontend/insights/charts/legendChoice'
import { STILL } from '@/frontend/insights/charts/option/buildAnimationOptionFields'
import { pageZoom } from '@/frontend/ui/pageZoom'
import { prefersStill } from '@/frontend/ui/prefersStill'
import { clamp } from '@/shared/clamp'
import { readMark } from '@/shared/insights/engine/chart/measureLabel'
import { firstPart, listParts } from '@/shared/insights/engine/chart/optionParts'
import { CHART_PARTS, init } from './chartLibrary'
import { drawInTurn, drawNow, dropDrawing } from './drawInTurn'
import { fitToSize } from './fitToSize'
import { type GeoView, geoIdOf, keepGeoView, type Roamed, readGeoView } from './geoView'
import { planDrawing, type Reveal, type Revealed } from './planDrawing'

const withSuppressedAnimation = <Option extends object>(option: Option): Option => ({
  ...option,
  ...STILL,
})

const POINTER_EVENTS = [
  'mousemove',
  'mousedown',
  'mouseup',
  'mouseout',
  'click',
  'dblclick',
  'wheel',
  'contextmenu',
] as const

const unzoom = (event: MouseEvent) => {
  const zoom = pageZoom()
  if (zoom === 1) return
  const { offsetX, offsetY } = event
  Object.defineProperties(event, { offsetX: { value: offsetX / zoom }, offsetY: { value: offsetY / zoom } })
}

/** Corrects the pointer's position for the View menu's zoom, which the chart library doesn't know. */
const unzoomPointer = (element: HTMLElement): void => {
  for (const type of POINTER_EVENTS) element.addEventListener(type, unzoom, { capture: true, passive: true })
}

/** Keeps the range of a zoom that is already drawn: the user may have moved it. */
const keepZoomedRange = (option: EChartsCoreOption, drawn: EChartsCoreOption = {}): EChartsCoreOption => {
  const ids = listParts(drawn.dataZoom).map(({ id }) => id)
  const dataZoom = listParts(option.dataZoom).map((zoom) => {
    const { startValue, endValue, ...kept } = zoom
    return ids.includes(zoom.id) ? kept : zoom
  })
  return dataZoom.length > 0 ? { ...option, dataZoom } : option
}

/** Moves a zoomed range just so far that this place in the data is in it. */
const scrollTo = (chart: EChartsType, dataIndex: number): void => {
  const { startValue, endValue } = firstPart(chart.getOption().dataZoom)
  if (typeof startValue !== 'number' || typeof endValue !== 'number') return
  const step = dataIndex - clamp(dataIndex, startValue, endValue)
  if (step !== 0)
    chart.dispatchAction({ type: 'dataZoom', startValue: startValue + step, endValue: endValue + step })
}

/** The first series with a mark at this place in the data. A tip can't stand at one that isn't drawn. */
const findMarkedSeries = ({ legend, series }: EChartsCoreOption, dataIndex: number): number => {
  const selected = firstPart(firstPart(legend).selected)
  return listParts(series).findIndex(
    ({ name, data }) =>
      Array.isArray(data) && selected[String(name)] !== false && (readMark(data[dataIndex]) ?? null) !== null,
  )
}

interface ChartDrawing extends Reveal {
  option: EChartsCoreOption
}

interface ChartEvents {
  onClick: (mark: ECElementEvent) => void
  onGeoRoam: (view: GeoView) => void
  onLegendChoice: (choice: LegendChoice) => void
}

export interface LiveChart {
  getInstance: () => EChartsType
  draw: (drawing: ChartDrawing) => void
  /** Shows what is drawn of this place in the data as if the pointer was there, or nothing. */
  pointAt: (dataIndex: number | undefined) => void
  dispose: () => void
}

/** Screen pixels for each page pixel, including the zoom of the View menu. */
const getPixelRatio = () => window.devicePixelRatio * pageZoom()

/** A chart on its element, as sharp as the screen and always of the element's size. */
export const createLiveChart = (element: HTMLElement, events: ChartEvents, epoch?: number): LiveChart => {
  let pixelRatio = getPixelRatio()
  let wanted: ChartDrawing | undefined
  let shown: ChartDrawing | undefined
  let revealed: Revealed = { epoch, isDrawn: false }
  let roamed: Roamed | undefined

  const create = (): EChartsType => {
    const created = init(element, null, { devicePixelRatio: pixelRatio })
    created.on('click', events.onClick)
    created.on('georoam', () => {
      roamed = { id: geoIdOf(shown?.option), view: readGeoView(created) }
      events.onGeoRoam(roamed.view)
    })
    created.on('legendselectchanged', (change) =>
      events.onLegendChoice((change as { selected: LegendChoice }).selected),
    )
    return created
  }
  let chart = create()
  unzoomPointer(element)

  const set = ({ option }: ChartDrawing, isStill: boolean) => {
    const kept = keepGeoView(keepZoomedRange(option, shown?.option), roamed)
    const fitted = fitToSize(kept, { width: chart.getWidth(), height: chart.getHeight() })
    // Parts with the same id are updated: marks move to their new values, and a zoomed range or a hidden
    // series stays. All others are created anew.
    chart.setOption(isStill ? withSuppressedAnimation(fitted) : fitted, { replaceMerge: CHART_PARTS })
  }

  /** An option that can't be drawn leaves the chart unusable. A new chart shows the last good option. */
  const recreate = () => {
    const drawing = shown
    shown = undefined
    chart.dispose()
    chart = create()
    if (drawing) set(drawing, true)
    shown = drawing
  }

  const apply = (drawing: ChartDrawing, isStill: boolean, failure: string) => {
    try {
      set(drawing, isStill)
      shown = drawing
    } catch (error) {
      console.warn(`[ChartCanvas] ${failure}`, error)
      recreate()
    }
  }

  const fit = () => {
    const { clientWidth, clientHeight } = element
    const ratio = getPixelRatio()
    const isFitting = clientWidth === chart.getWidth() && clientHeight === chart.getHeight()
    const isHidden = clientWidth === 0 || clientHeight === 0
    if (isHidden || (isFitting && ratio === pixelRatio)) return
    if (ratio === pixelRatio) {
      chart.getZr().resize()
      if (shown) set(shown, true)
      return
    }
    // The library takes a pixel ratio only when a chart is created.
    pixelRatio = ratio
    recreate()
  }
  // The first watches the size in page pixels, the second in screen pixels, which another screen changes.
  const observe = () => new ResizeObserver(() => drawInTurn(fit))
  const observers = [observe(), observe()]
  observers[0]?.observe(element)
  observers[1]?.observe(element, { box: 'device-pixel-content-box' })

  const paint = () => {
    if (!wanted) return
    const plan = planDrawing(wanted, revealed)
    revealed = plan.revealed
    if (plan.isClearedFirst) {
      chart.clear()
      shown = undefined
    }
    if (plan.drawing === 'still') apply(wanted, true, 'Failed to apply static chart option:')
    if (plan.drawing === 'animated') apply(wanted, prefersStill(), 'Failed to apply chart option:')
  }

  return {
    getInstance: () => {
      drawNow(fit)
      drawNow(paint)
      return chart
    },
    draw: (drawing) => {
      wanted = drawing
      drawInTurn(paint)
    },
    pointAt: (dataIndex) => {
      chart.dispatchAction({ type: 'downplay' })
      // A mark that is switched off in the legend has no tip to take the place of the last one.
      chart.dispatchAction({ type: 'hideTip' })
      if (dataIndex === undefined || !shown) return
      scrollTo(chart, dataIndex)
      chart.dispatchAction({ type: 'highlight', dataIndex })
      const seriesIndex = findMarkedSeries(shown.option, dataIndex)
      chart.dispatchAction({ type: 'showTip', seriesIndex, dataIndex })
    },
    dispose: () => {
      for (const observer of observers) observer.disconnect()
      dropDrawing(fit)
      dropDrawing(paint)
      chart.dispose()
    },
  }
}
