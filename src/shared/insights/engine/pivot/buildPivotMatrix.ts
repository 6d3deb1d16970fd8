import type { RowValues } from '@/shared/data/cellValue'
import { getOrMake } from '@/shared/getOrMake'
import { groupBy } from '@/shared/groupBy'
import { type Measure, readMeasures } from '@/shared/insights/engine/chart/readMeasures'
import {
  type AggregateAccumulator,
  finalizeAccumulator,
  mergeAccumulators,
} from '@/shared/insights/engine/rows/accumulator'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { groupFinder } from '@/shared/insights/engine/rows/groupFinder'
import { getPivotShelves } from '@/shared/insights/engine/shelf/effectiveLevels'
import { formatHierarchy } from '@/shared/insights/engine/shelf/formatHierarchicalChildLabel'
import { alignYear } from '@/shared/insights/engine/values/bucketValue'
import { orderGroups } from '@/shared/insights/engine/values/compareBucketValues'
import type { CategorySort, InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { PIVOT_KEY_SEP, type PivotMatrixResult, type PivotRow } from './pivotMatrix'

/** The records of a row or of a column. */
interface Line {
  labels: string[]
  total: AggregateAccumulator
}

interface Group extends Line {
  /** Only the columns that it has records in. */
  cells: Map<Line, AggregateAccumulator>
  recordCount: number
}

const startGroup = (labels: string[], measure: Measure): Group => ({
  labels,
  total: measure.start(),
  cells: new Map(),
  recordCount: 0,
})

const cellOf = ({ cells }: Group, column: Line, { start }: Measure): AggregateAccumulator =>
  getOrMake(cells, column, start)

const sortLeaves = (leaves: Group[], sortBy: CategorySort | undefined, { aggregation }: Measure): Group[] => {
  const isDescending = sortBy?.direction === 'desc'
  if (sortBy?.target === 'y' && leaves[0]?.labels.length === 1) {
    const amountOf = ({ total }: Group) => finalizeAccumulator(total, aggregation) ?? 0
    return leaves.sort((a, b) => (isDescending ? -1 : 1) * (amountOf(a) - amountOf(b)))
  }
  return leaves.sort(orderGroups(leaves, sortBy?.target === 'x' && isDescending))
}

/** One group of all their records, so that an average stays an average over records. */
const merge = (leaves: Group[], labels: string[], measure: Measure): Group => {
  const merged = startGroup(labels, measure)
  for (const { total, cells, recordCount } of leaves) {
    mergeAccumulators(merged.total, total)
    merged.recordCount += recordCount
    for (const [column, cell] of cells) mergeAccumulators(cellOf(merged, column, measure), cell)
  }
  return merged
}

const layOutRows = (
  leaves: Group[],
  columns: Line[],
  measure: Measure,
  hasSubtotals: boolean,
): PivotRow[] => {
  const toRow = (group: Group, head: Omit<PivotRow, 'cells' | 'rowTotal' | 'recordCount'>): PivotRow => {
    let cells: PivotRow['cells'] | undefined
    return {
      ...head,
      // Filled when asked for: two fields of many values would make millions of empty cells.
      get cells() {
        cells ??= columns.map((column) => finalizeAccumulator(group.cells.get(column), measure.aggregation))
        return cells
      },
      rowTotal: finalizeAccumulator(group.total, measure.aggregation),
      recordCount: group.recordCount,
    }
  }
  const leafRow = (leaf: Group, parentGroupKey?: string): PivotRow => {
    const rowValues = formatHierarchy(leaf.labels)
    const groupKey = rowValues.join(PIVOT_KEY_SEP)
    const place = { depth: rowValues.length - 1, ...(parentGroupKey !== undefined && { parentGroupKey }) }
    return toRow(leaf, { id: `leaf:${groupKey}`, rowValues, isSubtotal: false, groupKey, ...place })
  }
  const innerLevels = leaves[0]?.labels.slice(1) ?? []
  if (!hasSubtotals || innerLevels.length === 0) return leaves.map((leaf) => leafRow(leaf))

  const groups = groupBy(leaves, ({ labels: [top = ''] }) => top)
  return [...groups].flatMap(([groupKey, members]) => {
    const rowValues = [groupKey, ...innerLevels.map(() => 'Subtotal')]
    const head = { id: `subtotal:${groupKey}`, rowValues, depth: 0, isSubtotal: true, groupKey }
    return [
      toRow(merge(members, rowValues, measure), head),
      ...members.map((leaf) => leafRow(leaf, groupKey)),
    ]
  })
}

const findLargestCell = (leaves: Group[], { aggregation }: Measure): number => {
  let largest = 0
  for (const { cells } of leaves) {
    for (const cell of cells.values()) {
      const magnitude = Math.abs(finalizeAccumulator(cell, aggregation) ?? 0)
      if (magnitude > largest && Number.isFinite(magnitude)) largest = magnitude
    }
  }
  return largest
}

const nameOf = ({ alias, field }: ShelfItem): string => alias || field

/** The first measure by the row and the column fields, with subtotals and totals. */
export const buildPivotMatrix = (
  rows: RowValues[],
  encoding: InsightEncoding,
  filters: InsightFilter[] = [],
): PivotMatrixResult => {
  const { pivotOptions, sortBy } = encoding
  const { rows: rowShelves, columns: columnShelves } = getPivotShelves(encoding)
  const align = (item: ShelfItem) => alignYear(item, [...rowShelves, ...columnShelves])
  const [measure] = readMeasures(encoding)
  const filtered = filterRows(rows, filters)

  const leaves: Group[] = []
  const columns: Line[] = []
  const grandTotal = measure.start()
  const findLeaf = groupFinder(rowShelves.map(align), 'All', leaves, (labels) => startGroup(labels, measure))
  const findColumn = groupFinder(columnShelves.map(align), measure.name, columns, (labels) => ({
    labels,
    total: measure.start(),
  }))
  for (const row of filtered) {
    const leaf = findLeaf(row)
    const column = findColumn(row)
    measure.add(cellOf(leaf, column, measure), row)
    measure.add(leaf.total, row)
    measure.add(column.total, row)
    measure.add(grandTotal, row)
    leaf.recordCount += 1
  }
  columns.sort(orderGroups(columns))

  const hasSubtotals = pivotOptions?.showSubtotals ?? true
  return {
    rowFieldLabels: rowShelves.length > 0 ? rowShelves.map(nameOf) : ['Total'],
    columnFieldLabels: columnShelves.map(nameOf),
    measureLabel: measure.name,
    ...(measure.format && { measureFormat: measure.format }),
    columnKeys: columns.map(({ labels }) => formatHierarchy(labels).join(' / ')),
    rows: layOutRows(sortLeaves(leaves, sortBy, measure), columns, measure, hasSubtotals),
    columnTotals: columns.map(({ total }) => finalizeAccumulator(total, measure.aggregation)),
    grandTotal: finalizeAccumulator(grandTotal, measure.aggregation),
    maxCellValue: findLargestCell(leaves, measure),
    filteredRowCount: filtered.length,
  }
}
