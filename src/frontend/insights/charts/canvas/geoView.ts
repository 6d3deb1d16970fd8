import type { EChartsCoreOption, EChartsType } from 'echarts/core'
import { firstPart } from '@/shared/insights/engine/chart/optionParts'
import { isRecord } from '@/shared/isRecord'

/** How a map is panned and zoomed, in the coordinates of its outline. */
export interface GeoView {
  zoom?: number
  center?: [x: number, y: number]
}

export const readGeoView = (chart: EChartsType): GeoView => {
  const { zoom, center } = firstPart(chart.getOption().geo)
  const [x, y]: unknown[] = Array.isArray(center) ? center : []
  return {
    ...(typeof zoom === 'number' && { zoom }),
    ...(typeof x === 'number' && typeof y === 'number' && { center: [x, y] }),
  }
}

/** Where the user has moved the map with this id. */
export interface Roamed {
  id: unknown
  view: GeoView
}

export const geoIdOf = ({ geo }: EChartsCoreOption = {}): unknown => (isRecord(geo) ? geo.id : undefined)

/** A map stays where the user moved it, whatever is drawn on it, until a map with another id replaces it. */
export const keepGeoView = (option: EChartsCoreOption, roamed: Roamed | undefined): EChartsCoreOption =>
  roamed && isRecord(option.geo) && option.geo.id === roamed.id
    ? { ...option, geo: { ...option.geo, ...roamed.view } }
    : option
