import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { alignYear } from '@/shared/insights/engine/values/bucketValue'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import { createFilterTest } from './matchesFilter'
import { findFilterProblem, readOperands } from './readTexts'

type RowTest = (row: RowValues) => boolean

/** The rows that pass every enabled filter: the very same list when there is none. */
export const filterRows = (rows: RowValues[], filters: InsightFilter[] = []): RowValues[] => {
  const active = filters.filter(({ enabled }) => enabled)
  if (rows.length === 0 || active.length === 0) return rows
  if (findFilterProblem(rows, active)) return []
  const tests = active.map((filter): RowTest => {
    const read = cellReader(filter.field)
    const matches = createFilterTest(alignYear(readOperands(filter, rows), active))
    return (row) => matches(read(row))
  })
  return rows.filter((row) => tests.every((test) => test(row)))
}
