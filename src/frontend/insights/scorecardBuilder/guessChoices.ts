import type { CatalogColumn, CatalogTable } from '@/shared/data/schemaCatalog'
import {
  guessDateColumn,
  hasDateType,
  isBusinessMeasureCol,
  isDateCol,
  isLikelyMeasureCol,
  isNumericCol,
  sortDateFirst,
  sortKeyColsFirst,
  sortNumericFirst,
} from '@/shared/insights/scorecard/columnOrders'
import type { PopMetricRow, UnionMetricRow } from '@/shared/insights/scorecard/scorecardBuilderState'
import {
  type BuilderChoices,
  type JoinChoices,
  newPopRow,
  newUnionRow,
  type PopChoices,
  type Tables,
} from './builderChoices'

const TARGET_TABLE_RE = /target|budget|goal|quota|plan|benchmark|kpi/i
const PERSPECTIVE_NAME_RE = /perspective|pillar|group|department/i
const PRIOR_NAME_RE = /prior|prev|baseline/i

/** Undefined where the catalog has none. */
type Table = CatalogTable | undefined

/** Every choice of all three templates, so that most schemas have a statement ready at once. */
export const guessChoices = (tables: Tables): BuilderChoices => {
  const facts = findFactTable(tables)
  const others = tables.filter((table) => table !== facts)
  const targets = others.find(({ name }) => TARGET_TABLE_RE.test(name)) ?? others[0] ?? facts
  const targetValue = measuresOf(targets).find((name) => TARGET_TABLE_RE.test(name))
  return {
    templateKind: 'period_over_period',
    title: `${facts?.name ?? 'Executive'} Scorecard KPIs`,
    pop: {
      tableFullName: facts?.fullName ?? '',
      dateColumn: firstOf(sortDateFirst(facts?.columns)),
      preset: 'ytd',
      anchorMode: 'latest_data',
      includeTrendRows: false,
      metrics: guessPopRows(facts),
    },
    union: { metrics: facts ? guessUnionRows(facts, tables[1] ?? facts) : [] },
    join: {
      ...guessFactSide(facts, targets),
      factAggregation: 'SUM',
      periodPreset: 'all_time',
      anchorMode: 'latest_data',
      ...guessTargetSide(facts, targets),
      ...(targetValue && { targetValueColumn: targetValue }),
      driveFromTargets: true,
    },
  }
}

const FACT_TABLE_RULES = [
  [isDateCol, isBusinessMeasureCol],
  [isDateCol, isLikelyMeasureCol],
  [isLikelyMeasureCol],
  [isNumericCol],
]

const findFactTable = (tables: Tables): Table => {
  for (const tests of FACT_TABLE_RULES) {
    const found = tables.find(({ columns }) => tests.every((test) => columns.some(test)))
    if (found) return found
  }
  return tables[0]
}

const firstOf = (columns: readonly CatalogColumn[]): string => columns[0]?.name ?? ''

const numbersOf = (table: Table): string[] =>
  sortNumericFirst(table?.columns)
    .filter(isNumericCol)
    .map(({ name }) => name)

/** The likeliest first. A table without numbers offers what it has, which can still be counted. */
const measuresOf = (table: Table): string[] => {
  const numbers = numbersOf(table)
  return numbers.length > 0 ? numbers : sortNumericFirst(table?.columns).map(({ name }) => name)
}

const humanizeColumnName = (name: string): string =>
  name
    .replace(/([a-z])([A-Z])/g, '$1 $2')
    .replace(/[\s_-]+/g, ' ')
    .trim()
    .replace(/^[a-z]/, (letter) => letter.toUpperCase())

/** A scorecard makes one metric of rows with one name, so a guess takes a name that is free. */
const measure = (
  aggregation: 'SUM' | 'AVG',
  valueColumn: string,
  table: Table,
  others: readonly Pick<PopMetricRow, 'metricName'>[],
) => {
  const name = valueColumn
    ? `${aggregation === 'SUM' ? 'Total' : 'Avg'} ${humanizeColumnName(valueColumn)}`
    : `Metric ${others.length + 1}`
  const taken = new Set(others.map(({ metricName }) => metricName.trim()))
  const qualified = table ? `${name} (${table.name})` : name
  let metricName = taken.has(name) ? qualified : name
  for (let count = 2; taken.has(metricName); count++) metricName = `${qualified} ${count}`
  return { metricName, valueColumn, aggregation }
}

const guessPopRows = (facts: Table): PopMetricRow[] => {
  const [first] = measuresOf(facts)
  const [, second] = numbersOf(facts)
  if (!first)
    return [newPopRow({ metricName: 'Total Records', perspective: 'Operations', aggregation: 'COUNT' })]
  return [
    newPopRow({ ...measure('SUM', first, facts, []), perspective: 'Financial' }),
    ...(second ? [newPopRow({ ...measure('AVG', second, facts, []), perspective: 'Operations' })] : []),
  ]
}

export const withPopTable = (pop: PopChoices, table: CatalogTable): PopChoices => {
  const measures = measuresOf(table)
  return {
    ...pop,
    tableFullName: table.fullName,
    dateColumn: firstOf(sortDateFirst(table.columns)),
    metrics: pop.metrics.map((row, index) => {
      const valueColumn = measures[index % measures.length] ?? ''
      const { metricName } =
        index === 0 && valueColumn ? measure('SUM', valueColumn, table, pop.metrics.slice(1)) : row
      return { ...row, valueColumn, metricName }
    }),
  }
}

export const guessNextPopRow = (rows: PopMetricRow[], table: Table): PopMetricRow => {
  const measures = measuresOf(table)
  const unused = measures.find((name) => rows.every(({ valueColumn }) => valueColumn !== name))
  return newPopRow(measure('SUM', unused ?? measures[0] ?? '', table, rows))
}

const unionRowOn = (table: Table, choices: Partial<UnionMetricRow>): UnionMetricRow =>
  newUnionRow({
    tableFullName: table?.fullName ?? '',
    dateColumn: guessDateColumn(table?.columns),
    ...choices,
  })

const guessUnionRows = (facts: CatalogTable, second: CatalogTable): UnionMetricRow[] => {
  const [first] = measuresOf(facts)
  const rows = first
    ? [unionRowOn(facts, { ...measure('SUM', first, facts, []), perspective: 'Financial' })]
    : []
  const [best, next = best] = numbersOf(second)
  if (!best || !next) return rows
  const figure = second === facts ? measure('AVG', next, second, rows) : measure('SUM', best, second, rows)
  return [...rows, unionRowOn(second, { ...figure, perspective: 'Operations' })]
}

/** Blocks take the tables in turn. */
export const guessNextUnionRow = (rows: UnionMetricRow[], tables: Tables): UnionMetricRow => {
  const table = tables[rows.length % tables.length]
  return unionRowOn(table, measure('SUM', measuresOf(table)[0] ?? '', table, rows))
}

export const guessUnionColumns = (table: CatalogTable): Partial<UnionMetricRow> => ({
  tableFullName: table.fullName,
  valueColumn: measuresOf(table)[0] ?? '',
  dateColumn: '',
})

const namesSameThing = (fact: CatalogColumn, target: CatalogColumn): boolean =>
  fact.name.toLowerCase() === target.name.toLowerCase() &&
  !(fact.isPrimaryKey && target.isPrimaryKey) &&
  !isLikelyMeasureCol(fact) &&
  !isDateCol(fact)

/** What both tables have under one name joins them; else each offers its first label. */
const guessKeys = (facts: Table, targets: Table) => {
  const [factKeys, targetKeys] = [sortKeyColsFirst(facts?.columns), sortKeyColsFirst(targets?.columns)]
  for (const fact of factKeys) {
    const target = targetKeys.find((column) => namesSameThing(fact, column))
    if (target) return { factKeyColumn: fact.name, targetKeyColumn: target.name }
  }
  return { factKeyColumn: firstOf(factKeys), targetKeyColumn: firstOf(targetKeys) }
}

export const guessFactSide = (facts: Table, targets: Table) =>
  ({
    ...guessKeys(facts, targets),
    factTableFullName: facts?.fullName ?? '',
    factValueColumn: measuresOf(facts)[0] ?? '',
    factDateColumn: guessDateColumn(facts?.columns),
    factPerspectiveColumn: '',
  }) satisfies Partial<JoinChoices>

export const guessTargetSide = (facts: Table, targets: Table) => {
  const columns = targets?.columns ?? []
  const labels = columns.filter((column) => !isNumericCol(column) && !hasDateType(column))
  const matching = (pattern: RegExp, among: CatalogColumn[]) =>
    among.find(({ name }) => pattern.test(name))?.name ?? ''
  return {
    ...guessKeys(facts, targets),
    targetTableFullName: targets?.fullName ?? '',
    targetValueColumn: measuresOf(targets)[0] ?? '',
    targetMetricNameColumn: '',
    targetPerspectiveColumn: matching(PERSPECTIVE_NAME_RE, labels),
    targetPriorColumn: matching(PRIOR_NAME_RE, columns.filter(isNumericCol)),
  } satisfies Partial<JoinChoices>
}
