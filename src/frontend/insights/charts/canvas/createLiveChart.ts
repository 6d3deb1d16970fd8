import type { ECElementEvent, EChartsCoreOption, EChartsType } from 'echarts/core'
import { pageZoom } from '@/frontend/ui/pageZoom'
import { prefersStill } from '@/frontend/ui/prefersStill'
import { CHART_PARTS, init } from './chartLibrary'
import { fitCategoryLabels } from './fitCategoryLabels'
import { type GeoView, readGeoView } from './geoView'
import { keepZoomedRange } from './keepZoomedRange'
import { planDrawing, type Reveal, type Revealed } from './planDrawing'
import { unzoomPointer } from './unzoomPointer'
import { withSuppressedAnimation } from './withSuppressedAnimation'

interface ChartDrawing extends Reveal {
  option: EChartsCoreOption
  /** Replace all that is drawn, instead of adding to it. */
  notMerge: boolean
}

interface ChartEvents {
  onClick: (mark: ECElementEvent) => void
  onGeoRoam: (view: GeoView) => void
}

export interface LiveChart {
  getInstance: () => EChartsType
  draw: (drawing: ChartDrawing) => void
  snapToFinalFrame: () => void
  dispose: () => void
}

/** The pixels of the screen for one of the page, which the View menu zooms. */
const getPixelRatio = () => window.devicePixelRatio * pageZoom()

/** A chart on its element, as sharp as the screen and always of the element's size. */
export const createLiveChart = (element: HTMLElement, events: ChartEvents, epoch?: number): LiveChart => {
  let pixelRatio = getPixelRatio()
  let latest: ChartDrawing | undefined
  let shown: ChartDrawing | undefined
  let revealed: Revealed = { epoch, isDrawn: false }

  const create = (): EChartsType => {
    const created = init(element, null, { devicePixelRatio: pixelRatio })
    created.on('click', events.onClick)
    created.on('georoam', () => events.onGeoRoam(readGeoView(created)))
    return created
  }
  let chart = create()
  unzoomPointer(element)

  const set = ({ option, notMerge }: ChartDrawing, isStill: boolean) => {
    const fitted = fitCategoryLabels(keepZoomedRange(option, shown?.option), chart.getWidth())
    // Parts with the same id go on: marks move to their new values, a zoomed range and a series that is switched
    // off stay so. All others are made anew.
    chart.setOption(
      isStill ? withSuppressedAnimation(fitted) : fitted,
      notMerge ? { replaceMerge: CHART_PARTS } : {},
    )
  }

  /** After an option that it can't draw, the library's chart is stuck: a new one shows what was there. */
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

  const snap = () => {
    if (!latest) return
    apply(latest, true, 'Failed to snap chart to final frame:')
    revealed.isDrawn = true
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
    // The library settles the ratio when a chart is made.
    pixelRatio = ratio
    recreate()
  }
  // The first watches the size in the page, the second that on the screen, which changes with the screen too.
  const observers = [new ResizeObserver(fit), new ResizeObserver(fit)]
  observers[0]?.observe(element)
  observers[1]?.observe(element, { box: 'device-pixel-content-box' })

  return {
    getInstance: () => chart,
    draw: (drawing) => {
      latest = drawing
      const plan = planDrawing(drawing, revealed)
      revealed = plan.revealed
      if (plan.isClearedFirst) {
        chart.clear()
        shown = undefined
      }
      if (plan.drawing === 'still') apply(drawing, true, 'Failed to apply static chart option:')
      if (plan.drawing === 'animated') apply(drawing, prefersStill(), 'Failed to apply chart option:')
    },
    snapToFinalFrame: snap,
    dispose: () => {
      for (const observer of observers) observer.disconnect()
      chart.dispose()
    },
  }
}
