import type { DateBucket } from '@/shared/insights/dateBucket'
import { getEffectiveXLevels } from '@/shared/insights/engine/shelf/effectiveLevels'
import { formatShelfLabel } from '@/shared/insights/engine/shelf/formatShelfLabel'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { isPieOrDonut } from '@/shared/insights/visualType'

const PERIODS: Record<Exclude<DateBucket, 'raw'>, string> = {
  year: 'year',
  quarter: 'quarter',
  month: 'month',
  iso_month: 'month',
  week: 'week',
  day: 'day',
  iso_day: 'day',
}

const nameGroup = ({ field, alias, dateBucket = 'raw' }: ShelfItem): string => {
  const name = alias?.trim() || field
  const saysPeriod = dateBucket === 'raw' || name.toLowerCase().includes(PERIODS[dateBucket])
  return saysPeriod ? name : `${name} (${PERIODS[dateBucket]})`
}

/** What a chart shows, in words: "SUM(Total) by OrderDate (month) and Status". */
export const describeShelves = ({ visualType, encoding }: Pick<InsightRecord, 'visualType' | 'encoding'>) => {
  const { x, y, color } = encoding
  if (visualType === 'scatter') {
    const [across, up = across] = x ? [x, y[0]] : y
    // Each row is a point: nothing is summed up.
    const axes = [up, across].map((item) => item && nameGroup(item))
    return `${axes.join(' against ')}${color ? ` by ${nameGroup(color)}` : ''}`
  }
  const isShares = isPieOrDonut(visualType)
  // Slices and colours show the first measure alone.
  const shown = isShares || color ? y.slice(0, 1) : y
  const measures = shown.map((item) => formatShelfLabel(item, 'SUM')).join(', ') || 'Count'
  const groups = [...getEffectiveXLevels(encoding), ...(color && !isShares ? [color] : [])]
  return groups.length > 0 ? `${measures} by ${groups.map(nameGroup).join(' and ')}` : measures
}

/** Fewer groups can be counted at a glance. */
const MANY_GROUPS = 24

/** How many groups there are: "35 months", "1,600 groups". Empty where that is plain to see. */
export const describeExtent = ({ x, xLevels = [] }: InsightEncoding, groupCount = 0): string => {
  const [level = x, ...inner] = xLevels
  const bucket = level?.dateBucket ?? 'raw'
  const isTimeline = bucket !== 'raw' && inner.length === 0 && groupCount > 1
  if (!isTimeline && groupCount <= MANY_GROUPS) return ''
  return `${groupCount.toLocaleString()} ${isTimeline ? PERIODS[bucket] : 'group'}s`
}
