import type { EChartsCoreOption } from 'echarts/core'
import { isRecord } from '@/shared/isRecord'

/** Where a zoom of the same id is drawn already, the range it was given first is not given again: the user may have moved it. */
export const keepZoomedRange = (
  option: EChartsCoreOption,
  drawn: EChartsCoreOption = {},
): EChartsCoreOption => {
  const ids = zoomsOf(drawn).map(({ id }) => id)
  const dataZoom = zoomsOf(option).map((zoom) => {
    const { startValue, endValue, ...kept } = zoom
    return ids.includes(zoom.id) ? kept : zoom
  })
  return dataZoom.length > 0 ? { ...option, dataZoom } : option
}

const zoomsOf = ({ dataZoom }: EChartsCoreOption): Record<string, unknown>[] =>
  [dataZoom].flat().filter(isRecord)
