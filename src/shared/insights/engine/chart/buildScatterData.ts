import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { formatShelfLabel } from '@/shared/insights/engine/shelf/formatShelfLabel'
import { readFigure } from '@/shared/insights/engine/values/toFiniteNumber'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { colorReader } from './colorReader'
import type { ScatterDataResult, ScatterPoint, ScatterSeries } from './scatterData'

const nameOf = ({ alias, field }: ShelfItem): string => alias || field

const numberReader = ({ field }: ShelfItem) => {
  const read = cellReader(field)
  return (row: RowValues) => readFigure(read(row))
}

/** Without an x of its own, the first two measures are set against each other. */
const chooseAxes = ({ x, y: [first, second = first] }: InsightEncoding) =>
  x ? { x, y: first } : { x: first, y: second }

const groupReader = (y: ShelfItem, color: ShelfItem | undefined): ((row: RowValues) => string) => {
  const name = formatShelfLabel(y)
  return color ? colorReader(color) : () => name
}

/** Turns each row into a point: nothing is summed up. */
export const buildScatterData = (
  rows: RowValues[],
  encoding: InsightEncoding,
  filters: InsightFilter[] = [],
): ScatterDataResult => {
  const filtered = filterRows(rows, filters)
  const { size, color, tooltip = [] } = encoding
  const { x, y } = chooseAxes(encoding)
  const counts = { pointCount: 0, filteredRowCount: filtered.length }
  if (!x || !y) return { series: [], xLabel: x?.field ?? 'X', yLabel: y?.field ?? 'Y', ...counts }

  const readX = numberReader(x)
  const readY = numberReader(y)
  const readSize = size && numberReader(size)
  const readGroup = groupReader(y, color)
  const details = tooltip.map((item) => ({ label: nameOf(item), read: cellReader(item.field) }))
  const series = new Map<string, ScatterSeries>()
  let minSize = Number.POSITIVE_INFINITY
  let maxSize = Number.NEGATIVE_INFINITY

  for (const row of filtered) {
    const pointX = readX(row)
    const pointY = readY(row)
    if (pointX === null || pointY === null) continue
    const name = readGroup(row)
    const point: ScatterPoint = { x: pointX, y: pointY, colorGroup: name }
    const pointSize = readSize?.(row) ?? null
    if (pointSize !== null) {
      point.size = pointSize
      minSize = Math.min(minSize, pointSize)
      maxSize = Math.max(maxSize, pointSize)
    }
    if (details.length > 0) {
      point.tooltipValues = new Map(details.map(({ label, read }) => [label, read(row)]))
    }
    const group = series.get(name)
    if (group) group.points.push(point)
    else series.set(name, { name, points: [point] })
    counts.pointCount += 1
  }
  return {
    series: [...series.values()],
    xLabel: nameOf(x),
    yLabel: nameOf(y),
    ...(size && { sizeLabel: nameOf(size) }),
    ...(minSize <= maxSize && { minSize, maxSize }),
    ...counts,
  }
}
