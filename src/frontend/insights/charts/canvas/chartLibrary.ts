import { BarChart, LineChart, PieChart, ScatterChart } from 'echarts/charts'
import {
  AriaComponent,
  DataZoomInsideComponent,
  DataZoomSliderComponent,
  GridComponent,
  LegendScrollComponent,
  TitleComponent,
  TooltipComponent,
} from 'echarts/components'
import { setPlatformAPI, use } from 'echarts/core'
import { LabelLayout } from 'echarts/features'
import { CanvasRenderer } from 'echarts/renderers'
import LRU from 'zrender/lib/core/LRU.js'
import { platformApi } from 'zrender/lib/core/platform.js'

use([
  BarChart,
  LineChart,
  PieChart,
  ScatterChart,
  AriaComponent,
  DataZoomInsideComponent,
  DataZoomSliderComponent,
  GridComponent,
  LegendScrollComponent,
  TitleComponent,
  TooltipComponent,
  LabelLayout,
  CanvasRenderer,
])

// The library caches each text it measures by the text itself, in a plain object. For a category named "__proto__" or
// "constructor" it would find, and change, what all objects of the page inherit.
const { get, put } = LRU.prototype
LRU.prototype.get = function (key) {
  return get.call(this, `:${key}`)
}
LRU.prototype.put = function (key, value) {
  return put.call(this, `:${key}`, value)
}

// The library takes a line to be as high as this letter is wide. Where no font has it, lines would run into each other.
const SQUARE = '国'
const { measureText } = platformApi
setPlatformAPI({
  measureText: (text, font = '') => {
    const [size] = /[\d.]+(?=px)/.exec(text === SQUARE ? font : '') ?? []
    return size ? { width: Number(size) } : measureText(text, font)
  },
})

/** What an option consists of. Maps, when they are loaded, add their own parts here and to the library. */
export const CHART_PARTS = ['series', 'grid', 'xAxis', 'yAxis', 'dataZoom', 'legend', 'title', 'tooltip']

export { init } from 'echarts/core'
