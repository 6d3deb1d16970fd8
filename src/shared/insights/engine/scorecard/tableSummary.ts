import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { cellReader } from '@/shared/grid/rows/cellText'
import type { Aggregation } from '@/shared/insights/aggregation'
import {
  type AggregateAccumulator,
  createAccumulator,
  mergeAccumulators,
  updateAccumulator,
} from '@/shared/insights/engine/rows/accumulator'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { ScorecardTargetBinding } from '@/shared/insights/scorecard/scorecardBindings'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'

type TypedColumn = InsightDataset['columns'][number]

/**
 * A table too large to be read, summed up by its database to one row for each day. Filters and periods work
 * on these rows as they do on the table's own.
 */
export interface TableSummary {
  days: TypedColumn[]
  /** Columns that are grouped by their exact values. */
  keys: TypedColumn[]
  measures: TypedColumn[]
}

interface Figure {
  field: string
  aggregation?: Aggregation
}

export type FieldBinding = Extract<ScorecardTargetBinding, { kind: 'query_field' }>

/** What the actuals are compared with in their own rows, which may reach into months to come. */
export const listPlans = ({ targetBinding, priorBinding }: ScorecardMetric): FieldBinding[] =>
  [targetBinding, priorBinding].flatMap((binding) =>
    binding?.kind === 'query_field' && !binding.sourceOverride ? [binding] : [],
  )

/** The other figures that the metric reads from the rows of its actual value. */
const listFigures = (metric: ScorecardMetric): Figure[] => {
  const { trendBinding } = metric
  const plans = listPlans(metric)
  const bounds = plans.flatMap(({ bandMinField, bandMaxField }) => [bandMinField, bandMaxField])
  const columns = trendBinding?.kind === 'period_columns' ? trendBinding.columns : []
  return [...plans, ...[...bounds, ...columns].flatMap((field) => (field ? { field } : []))]
}

const isDistinct = ({ aggregation }: Figure): boolean => aggregation === 'COUNT_DISTINCT'

export const isTextType = (dataType: string): boolean => /char|text|string/i.test(dataType)

const isBucketed = ({ dateBucket = 'raw' }: InsightFilter): boolean => dateBucket !== 'raw'

/**
 * Undefined where one statement can't do it. The rows can be narrowed by the `selected` filters, and plans by the
 * `periods` that have begun.
 */
export const planTableSummary = (
  metric: ScorecardMetric,
  columns: TypedColumn[],
  periods: string[],
  selected: InsightFilter[] = [],
): TableSummary | undefined => {
  const { actualSource: source, priorBinding, trendBinding } = metric
  if (source.kind !== 'table') return undefined
  const figures = [{ field: source.valueField, aggregation: source.aggregation }, ...listFigures(metric)]
  const typed = (names: (string | undefined)[]) => columns.filter(({ name }) => names.includes(name))
  if (figures.some(({ field }) => typed([field]).length === 0)) return undefined

  const measures = typed(figures.filter((figure) => !isDistinct(figure)).map(({ field }) => field))
  const distinct = figures.filter(isDistinct).map(({ field }) => field)
  const isCounted = ({ name }: TypedColumn) =>
    figures.every(({ field, aggregation }) => field !== name || aggregation === 'COUNT')
  if (measures.some(({ name }) => distinct.includes(name))) return undefined
  if (!measures.every((column) => isNumericSqlType(column.dataType) || isCounted(column))) return undefined

  const trendField = trendBinding?.kind === 'date_field' ? trendBinding.dateField : source.dateField
  const days = typed([
    source.dateWindow?.dateField,
    priorBinding?.kind === 'previous_period' ? priorBinding.dateField : undefined,
    // A trend of different values would take nearly as many rows as the table has.
    distinct.length === 0 ? trendField : undefined,
    ...selected.filter(isBucketed).map(({ field }) => field),
  ])
  const keys = typed([
    ...(source.filters ?? []).map(({ column }) => column),
    ...selected.filter((filter) => !isBucketed(filter)).map(({ field }) => field),
    ...distinct,
    ...(!trendField && listPlans(metric).length > 0 ? periods : []),
  ])
  return { days: days.filter((column) => !keys.includes(column)), keys, measures }
}

/** The NUL keeps the name apart from those of real columns. */
const partsColumn = (field: string): string => `\0${field}`

/** By position: the statement's own names say nothing, as a server may cut long ones. */
export const readSummaryRows = (rows: RowValues[], { days, keys, measures }: TableSummary): RowValues[] => {
  const groups = [...days, ...keys]
  return rows.map((row) => {
    const cell = (name: string): CellValue => row[name] ?? null
    return Object.fromEntries([
      ...groups.map(({ name }, index) => [name, cell(`k${index}`)]),
      ...measures.map(({ name }, index) => [
        partsColumn(name),
        ['n', 's', 'a', 'z'].map((part) => cell(`${part}${index}`)),
      ]),
    ])
  })
}

const toAccumulator = ([count, sum, min, max]: CellValue[]): AggregateAccumulator => {
  const accumulator = createAccumulator(false)
  accumulator.count = toFiniteNumber(count) ?? 0
  const total = toFiniteNumber(sum)
  if (total === null) return accumulator
  return {
    ...accumulator,
    sum: total,
    numericCount: accumulator.count,
    min: toFiniteNumber(min) ?? accumulator.min,
    max: toFiniteNumber(max) ?? accumulator.max,
  }
}

/** Whether a row has a value, or any row that it stands for. */
export const createValueTest = ([first]: RowValues[], field: string): ((row: RowValues) => boolean) => {
  const parts = partsColumn(field)
  const read = cellReader(field)
  if (!first || !Object.hasOwn(first, parts)) return (row) => !isBlank(read(row))
  return (row) => Array.isArray(row[parts]) && toFiniteNumber(row[parts][0]) !== 0
}

/** Adds the value of a row, or of all rows that it stands for. */
export const createRowAdder = (
  [first]: RowValues[],
  field: string,
): ((accumulator: AggregateAccumulator, row: RowValues) => void) => {
  const parts = partsColumn(field)
  if (!first || !Object.hasOwn(first, parts)) {
    const read = cellReader(field)
    return (accumulator, row) => updateAccumulator(accumulator, read(row))
  }
  return (accumulator, row) => {
    const cell = row[parts]
    if (Array.isArray(cell)) mergeAccumulators(accumulator, toAccumulator(cell))
  }
}
