import type { RowValues } from '@/shared/data/cellValue'
import { getOrMake } from '@/shared/getOrMake'
import type { AggregateAccumulator } from '@/shared/insights/engine/rows/accumulator'
import { groupFinder } from '@/shared/insights/engine/rows/groupFinder'
import { alignYear, type Bucketed } from '@/shared/insights/engine/values/bucketValue'
import { colorReader } from './colorReader'
import type { Measure } from './readMeasures'

/** The rows of one category, folded into an accumulator for each part. */
export interface Category {
  /** One for each level, outermost first. */
  labels: string[]
  /** Without an entry where the category has no row of a colour. */
  accumulators: (AggregateAccumulator | undefined)[]
}

/** What becomes a series: a measure or, with a colour, the first measure's share of one colour. */
export interface Part {
  measure: Measure
  colorGroup?: string
}

/** Categories and colours are in the order in which they first occur. */
export interface GroupedRows {
  categories: Category[]
  parts: Part[]
}

/** Finds the place of a row's colour among the parts. */
const colorFinder = (color: Bucketed, measure: Measure, parts: Part[]): ((row: RowValues) => number) => {
  const readColor = colorReader(color)
  const places = new Map<string, number>()
  return (row) => {
    const colorGroup = readColor(row)
    return getOrMake(places, colorGroup, () => parts.push({ measure, colorGroup }) - 1)
  }
}

export const groupRows = (
  rows: RowValues[],
  levels: Bucketed[],
  measures: [Measure, ...Measure[]],
  color: Bucketed | undefined,
): GroupedRows => {
  const categories: Category[] = []
  const align = (item: Bucketed) => alignYear(item, [...levels, color])
  // A list made at its full length takes less memory than one that grows.
  const start = () => (color ? [] : measures.map((measure) => measure.start()))
  const findCategory = groupFinder(levels.map(align), 'All', categories, (labels) => ({
    labels,
    accumulators: start(),
  }))

  const add = ({ accumulators }: Category, place: number, measure: Measure, row: RowValues) => {
    let accumulator = accumulators[place]
    if (!accumulator) {
      accumulator = measure.start()
      accumulators[place] = accumulator
    }
    measure.add(accumulator, row)
  }

  if (color) {
    const parts: Part[] = []
    const [measure] = measures
    const findColor = colorFinder(align(color), measure, parts)
    for (const row of rows) add(findCategory(row), findColor(row), measure, row)
    return { categories, parts }
  }
  for (const row of rows) {
    const category = findCategory(row)
    measures.forEach((measure, place) => {
      add(category, place, measure, row)
    })
  }
  return { categories, parts: measures.map((measure) => ({ measure })) }
}
