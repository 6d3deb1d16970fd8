/*
 * Filters the rows and reads two numbers from each, which become a point if both are there. The
 * readers for axes, size, colour and tooltip are made once from the encoding and then applied to
 * each row. The points are finally grouped into series by the name of their colour, and the range
 * of sizes is taken from the points that were kept.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { groupBy } from '@/shared/groupBy'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { formatShelfLabel } from '@/shared/insights/engine/shelf/formatShelfLabel'
import { readFigure } from '@/shared/insights/engine/values/toFiniteNumber'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import { measureRange } from '@/shared/insights/numbers/numberScale'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { colorReader } from './colorReader'
import type { ScatterDataResult, ScatterPoint } from './scatterData'

/**
 * An empty alias also falls back to the field, which `??` would not do.
 */
const nameOf = ({ alias, field }: ShelfItem): string => alias || field

const numberReader = ({ field }: ShelfItem) => {
  const read = cellReader(field)
  return (row: RowValues) => readFigure(read(row))
}

/** Without an x of its own, the first two measures are set against each other. */
const chooseAxes = ({ x, y: [first, second = first] }: InsightEncoding) =>
  x ? { x, y: first } : { x: first, y: second }

/**
 * Without a colour all points get the same name and so end up in a single series.
 */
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
  const filteredRowCount = filtered.length
  // An x alone is not enough, as y always comes from the measures.
  if (!x || !y)
    return { series: [], xLabel: x?.field ?? 'X', yLabel: y?.field ?? 'Y', pointCount: 0, filteredRowCount }

  const readX = numberReader(x)
  const readY = numberReader(y)
  const readSize = size && numberReader(size)
  const readGroup = groupReader(y, color)
  const details = tooltip.map((item) => ({ label: nameOf(item), read: cellReader(item.field) }))
  const points = filtered.flatMap((row): ScatterPoint | [] => {
    // Without a size field the reader is absent and gives undefined, which the default turns into
    // null like an empty cell.
    const [pointX, pointY, pointSize = null] = [readX(row), readY(row), readSize?.(row)]
    // Only null drops a row, so 0 is drawn; flatMap removes the empty array.
    if (pointX === null || pointY === null) return []
    return {
      x: pointX,
      y: pointY,
      colorGroup: readGroup(row),
      ...(pointSize !== null && { size: pointSize }),
      ...(details.length > 0 && {
        tooltipValues: new Map(details.map(({ label, read }) => [label, read(row)])),
      }),
    }
  })
  // Points without a size go in as null, and the bounds are passed on only if they are in order.
  const { min: minSize, max: maxSize } = measureRange(points.map((point) => point.size ?? null))
  return {
    series: [...groupBy(points, ({ colorGroup }) => colorGroup)].map(([name, points]) => ({ name, points })),
    xLabel: nameOf(x),
    yLabel: nameOf(y),
    ...(size && { sizeLabel: nameOf(size) }),
    ...(minSize <= maxSize && { minSize, maxSize }),
    pointCount: points.length,
    filteredRowCount,
  }
}
