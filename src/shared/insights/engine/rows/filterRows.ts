import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import type { CrossFilter, CrossFilterPredicate } from '@/shared/insights/crossFilter'
import { createBucketReader } from '@/shared/insights/engine/values/bucketValue'
import { buildKeyLookup } from '@/shared/insights/engine/values/buildKeyLookup'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { BLANK_LABEL } from '@/shared/insights/engine/values/labels'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import { type CellTest, createFilterTest, createValueTest } from './matchesFilter'
import { findFilterProblem, readOperands } from './readTexts'

type RowTest = (row: RowValues) => boolean

/** By the tile they come from, or a list. */
export type CrossFilters =
  readonly (CrossFilter | undefined)[] | Readonly<Record<string, CrossFilter | undefined>>

const createPredicateTest = ({ values, dateBucket }: CrossFilterPredicate): CellTest => {
  const texts = new Set(values.map(String))
  if (dateBucket && dateBucket !== 'raw') {
    const toLabel = createBucketReader(dateBucket)
    return (value) => texts.has(toLabel(value))
  }
  const isListed = createValueTest(values)
  return (value) => isListed(value) || (isBlank(value) && texts.has(BLANK_LABEL))
}

/** Columns are found without regard to case, as other datasets may spell them differently. */
const crossFilterTests = (crossFilters: CrossFilter[], sampleRow: RowValues): RowTest[] => {
  const names = buildKeyLookup(sampleRow)
  return crossFilters
    .flatMap((crossFilter): CrossFilterPredicate[] => [crossFilter, ...(crossFilter.extraPredicates ?? [])])
    .flatMap((predicate) => {
      const { field, values } = predicate
      if (!field || values.length === 0) return []
      const column = Object.hasOwn(sampleRow, field) ? field : names.get(field.toLowerCase())
      if (column === undefined) return []
      const read = cellReader(column)
      const matches = createPredicateTest(predicate)
      return [(row: RowValues) => matches(read(row))]
    })
}

/** The rows that pass every enabled filter and cross-filter: the very same list when there is none. */
export const filterRows = (
  rows: RowValues[],
  filters: InsightFilter[] = [],
  crossFilters: CrossFilters = [],
): RowValues[] => {
  const active = filters.filter(({ enabled }) => enabled)
  const activeCross = Object.values(crossFilters).flatMap((filter) =>
    filter && filter.values.length > 0 ? [filter] : [],
  )
  const [sampleRow] = rows
  if (!sampleRow || active.length + activeCross.length === 0) return rows
  if (findFilterProblem(rows, active)) return []
  const tests = active.map((filter): RowTest => {
    const read = cellReader(filter.field)
    const matches = createFilterTest(readOperands(filter, rows))
    return (row) => matches(read(row))
  })
  tests.push(...crossFilterTests(activeCross, sampleRow))
  return rows.filter((row) => tests.every((test) => test(row)))
}
