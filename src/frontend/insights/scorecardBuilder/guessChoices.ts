import type { CatalogColumn, CatalogTable } from '@/shared/data/schemaCatalog'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { isDate, isMeasure, isTotal, sortLabelsFirst } from '@/shared/insights/scorecard/columnOrders'
import {
  type FigureChoice,
  guessDateColumn,
  guessFigures,
  nameFigure,
} from '@/shared/insights/scorecard/guessFigures'
import type { PopMetricRow, UnionMetricRow } from '@/shared/insights/scorecard/scorecardBuilderState'
import { isGoalName, isTargetName } from '@/shared/insights/scorecard/targetNames'
import {
  type BuilderChoices,
  type JoinChoices,
  newPopRow,
  newUnionRow,
  type PopChoices,
  type Tables,
} from './builderChoices'

const PERSPECTIVE_NAME_RE = /perspective|pillar|group|department/i
const PRIOR_NAME_RE = /prior|prev|baseline/i

/** Undefined where there is none. */
type Table = CatalogTable | undefined

/** Every choice of all three templates that can be guessed; the preview says what the others lack. */
export const guessChoices = (tables: Tables): BuilderChoices => {
  const facts = findFactTable(tables)
  const targets = findTargetTable(tables.filter((table) => table !== facts))
  return {
    templateKind: 'period_over_period',
    title: `${facts?.name ?? 'Executive'} Scorecard KPIs`,
    pop: {
      tableFullName: facts?.fullName ?? '',
      dateColumn: guessDateColumn(facts?.columns),
      preset: 'ytd',
      anchorMode: 'latest_data',
      includeTrendRows: false,
      metrics: guessPopRows(facts),
    },
    union: { metrics: facts ? guessUnionRows(facts, tables[1] ?? facts) : [] },
    join: {
      ...guessFactSide(facts, targets),
      periodPreset: 'all_time',
      anchorMode: 'latest_data',
      ...guessTargetSide(facts, targets),
      driveFromTargets: true,
    },
  }
}

const FACT_TABLE_RULES = [[isDate, isTotal], [isDate, isMeasure], [isMeasure]]

/** Skips tables of plans: they hold measures and dates too, but nothing that has happened. */
const findFactTable = (tables: Tables): Table => {
  const facts = tables.filter(({ name }) => !isGoalName(name))
  for (const tests of FACT_TABLE_RULES) {
    const found = facts.find(({ columns }) => tests.every((test) => columns.some(test)))
    if (found) return found
  }
  return facts[0] ?? tables[0]
}

/** A table named "Plans" may also list products, so it needs a column of target values. */
const findTargetTable = (tables: Tables): Table =>
  tables.find(({ name, columns }) => isGoalName(name) && columns.some(isMeasure)) ??
  tables.find(({ name, columns }) => isTargetName(name) && findTargetValue(columns))

const findTargetValue = (columns: readonly CatalogColumn[]): string | undefined => {
  const named = guessFigures(columns).filter(({ valueColumn }) => isTargetName(valueColumn))
  return (named.find(({ valueColumn }) => !PRIOR_NAME_RE.test(valueColumn)) ?? named[0])?.valueColumn
}

/** A scorecard joins rows with the same name into one metric, so a guess takes an unused name. */
const nameRow = (
  figure: FigureChoice,
  table: Table,
  others: readonly Pick<PopMetricRow, 'metricName'>[],
): string => {
  const name = nameFigure(figure) || `Metric ${others.length + 1}`
  const taken = new Set(others.map(({ metricName }) => metricName.trim()))
  const qualified = table ? `${name} (${table.name})` : name
  let free = taken.has(name) ? qualified : name
  for (let count = 2; taken.has(free); count++) free = `${qualified} ${count}`
  return free
}

const isProposedName = (row: PopMetricRow, table: Table): boolean => {
  const name = row.metricName.trim()
  const figure = nameFigure(row)
  return /^(Metric \d+)?$/.test(name) || name === figure || name.startsWith(`${figure} (${table?.name})`)
}

/** Unless it was typed, a row's name follows its column. Takes the tables before and after the change. */
export const changeRow = <Row extends PopMetricRow>(
  row: Row,
  patch: Partial<Row>,
  [before, after]: [Table, Table],
  others: readonly PopMetricRow[],
): Row => {
  const changed = { ...row, ...patch }
  if (!isProposedName(row, before)) return changed
  return { ...changed, metricName: nameRow(changed, after, others) }
}

const NO_FIGURE: FigureChoice = { valueColumn: '', aggregation: 'SUM' }

const guessPopRows = (facts: Table): PopMetricRow[] => {
  const [first = NO_FIGURE, second] = guessFigures(facts?.columns)
  const rows = [newPopRow({ ...first, metricName: nameRow(first, facts, []), perspective: 'Financial' })]
  if (!second) return rows
  const average = { ...second, aggregation: 'AVG' } as const
  return [
    ...rows,
    newPopRow({ ...average, metricName: nameRow(average, facts, rows), perspective: 'Operations' }),
  ]
}

/** Keeps each row's aggregation where the new column allows it. */
export const withPopTable = (pop: PopChoices, before: Table, table: CatalogTable): PopChoices => {
  const figures = guessFigures(table.columns)
  const metrics: PopMetricRow[] = []
  for (const [index, row] of pop.metrics.entries()) {
    const [first = NO_FIGURE] = figures
    const figure = figures[index] ?? (first.aggregation === 'COUNT' ? NO_FIGURE : first)
    const aggregation = figure.aggregation === 'SUM' ? row.aggregation : figure.aggregation
    metrics.push(changeRow(row, { ...figure, aggregation }, [before, table], metrics))
  }
  return { ...pop, tableFullName: table.fullName, dateColumn: guessDateColumn(table.columns), metrics }
}

export const guessNextPopRow = (rows: PopMetricRow[], table: Table): PopMetricRow => {
  const figures = guessFigures(table?.columns)
  const isUnused = ({ valueColumn }: FigureChoice) => rows.every((row) => row.valueColumn !== valueColumn)
  const figure = figures.find(isUnused) ?? figures[0] ?? NO_FIGURE
  return newPopRow({ ...figure, metricName: nameRow(figure, table, rows) })
}

const guessUnionRow = (
  table: Table,
  rows: UnionMetricRow[],
  figure: FigureChoice = guessFigures(table?.columns)[0] ?? NO_FIGURE,
): UnionMetricRow =>
  newUnionRow({
    tableFullName: table?.fullName ?? '',
    dateColumn: guessDateColumn(table?.columns),
    ...figure,
    metricName: nameRow(figure, table, rows),
  })

const guessUnionRows = (facts: CatalogTable, second: CatalogTable): UnionMetricRow[] => {
  const rows = [{ ...guessUnionRow(facts, []), perspective: 'Financial' }]
  const [first, other = first] = guessFigures(second.columns)
  if (!first || !other || (second === facts && first.aggregation === 'COUNT')) return rows
  const figure = second === facts ? ({ ...other, aggregation: 'AVG' } as const) : first
  return [...rows, { ...guessUnionRow(second, rows, figure), perspective: 'Operations' }]
}

/** Each new block takes the next table. */
export const guessNextUnionRow = (rows: UnionMetricRow[], tables: Tables): UnionMetricRow =>
  guessUnionRow(tables[rows.length % tables.length], rows)

export const guessUnionColumns = (table: CatalogTable): Partial<UnionMetricRow> => ({
  tableFullName: table.fullName,
  ...(guessFigures(table.columns)[0] ?? NO_FIGURE),
  dateColumn: '',
})

const namesSameThing = (fact: CatalogColumn, target: CatalogColumn): boolean =>
  fact.name.toLowerCase() === target.name.toLowerCase() &&
  !(fact.isPrimaryKey && target.isPrimaryKey) &&
  !isMeasure(fact) &&
  !isDate(fact)

/** Joins the tables by a column name that both have. */
const guessKeys = (facts: Table, targets: Table) => {
  for (const fact of sortLabelsFirst(facts?.columns)) {
    const target = sortLabelsFirst(targets?.columns).find((column) => namesSameThing(fact, column))
    if (target) return { factKeyColumn: fact.name, targetKeyColumn: target.name }
  }
  return { factKeyColumn: '', targetKeyColumn: '' }
}

export const guessFactSide = (facts: Table, targets: Table) => {
  const { valueColumn, aggregation } = guessFigures(facts?.columns)[0] ?? NO_FIGURE
  return {
    ...guessKeys(facts, targets),
    factTableFullName: facts?.fullName ?? '',
    factValueColumn: valueColumn,
    factAggregation: aggregation,
    factDateColumn: guessDateColumn(facts?.columns),
    factPerspectiveColumn: '',
  } satisfies Partial<JoinChoices>
}

export const guessTargetSide = (facts: Table, targets: Table) => {
  const columns = targets?.columns ?? []
  const labels = columns.filter((column) => !isNumericSqlType(column.dataType) && !isDate(column))
  const matching = (pattern: RegExp, among: CatalogColumn[]) =>
    among.find(({ name }) => pattern.test(name))?.name ?? ''
  return {
    ...guessKeys(facts, targets),
    targetTableFullName: targets?.fullName ?? '',
    targetValueColumn: findTargetValue(columns) ?? columns.find(isMeasure)?.name ?? '',
    targetMetricNameColumn: '',
    targetPerspectiveColumn: matching(PERSPECTIVE_NAME_RE, labels),
    targetPriorColumn: matching(PRIOR_NAME_RE, columns.filter(isMeasure)),
  } satisfies Partial<JoinChoices>
}
