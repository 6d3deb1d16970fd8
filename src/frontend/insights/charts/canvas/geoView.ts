import type { EChartsType } from 'echarts/core'
import { isRecord } from '@/shared/isRecord'

/** How a map is panned and zoomed, in the coordinates of its outline. */
export interface GeoView {
  zoom?: number
  center?: [x: number, y: number]
}

export const readGeoView = (chart: EChartsType): GeoView => {
  const { geo } = chart.getOption()
  const first: unknown = Array.isArray(geo) ? geo[0] : undefined
  if (!isRecord(first)) return {}
  const { zoom, center } = first
  const [x, y]: unknown[] = Array.isArray(center) ? center : []
  return {
    ...(typeof zoom === 'number' && { zoom }),
    ...(typeof x === 'number' && typeof y === 'number' && { center: [x, y] }),
  }
}
