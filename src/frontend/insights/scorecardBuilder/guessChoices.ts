/*
 * Proposes the builder's choices from the tables of a catalog and keeps them consistent while they
 * are edited. First a table of facts and one of targets are picked, then columns for dates,
 * figures and keys, and from these the names and the title. Nothing records whether a name was
 * typed: the proposal is worked out again from the earlier choices and compared with the current
 * text. Callers must therefore pass the source as it was before a change along with the new one.
 * Choices without a good candidate become empty strings.
 */
import { describeColumn } from '@/shared/columns/describeColumn'
import { readNameWords } from '@/shared/columns/nameWords'
import type { CatalogColumn, CatalogTable } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { isDate, isMeasure, isTotal, sortLabelsFirst } from '@/shared/insights/scorecard/columnOrders'
import {
  type FigureChoice,
  guessAggregation,
  guessDateColumn,
  guessFigures,
  nameFigure,
} from '@/shared/insights/scorecard/guessFigures'
import type { PopMetricRow, UnionMetricRow } from '@/shared/insights/scorecard/scorecardBuilderState'
import type { ScorecardPeriodPreset } from '@/shared/insights/scorecard/scorecardPeriod'
import { isGoalName, isTargetName } from '@/shared/insights/scorecard/targetNames'
import {
  type BuilderChoices,
  findTable,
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
export const guessChoices = (tables: Tables, dialect: SqlDialect): BuilderChoices => {
  const facts = findFactTable(tables)
  // The fact table is left out, so one table can't be proposed for both sides.
  const targets = findTargetTable(tables.filter((table) => table !== facts))
  // The title starts empty because it is worked out from the other choices. In the union, the
  // first row takes the facts and the second the catalog's second table, or the facts again if
  // there is only one. Should both be the same table, the second row looks for another figure.
  const choices: BuilderChoices = {
    templateKind: 'period_over_period',
    title: '',
    pop: {
      tableFullName: facts?.fullName ?? '',
      dateColumn: guessDateColumn(facts?.columns, dialect),
      preset: 'ytd',
      anchorMode: 'latest_data',
      includeTrendRows: false,
      metrics: startRows((rows) => guessPopRow({ table: facts, period: 'ytd' }, rows)),
    },
    union: {
      metrics: startRows((rows) => guessUnionRow([facts, tables[1] ?? facts][rows.length], rows, dialect)),
    },
    join: {
      ...guessFactSide(facts, targets, dialect),
      periodPreset: 'all_time',
      anchorMode: 'latest_data',
      ...guessTargetSide(facts, targets, dialect),
      driveFromTargets: true,
    },
  }
  return { ...choices, title: proposeTitle(choices, tables) }
}

/**
 * Also the test in `changeChoices` for a typed title, so the same choices must give the same text.
 * Without a table it reads "Executive Scorecard KPIs".
 */
const proposeTitle = ({ templateKind, pop, union, join }: BuilderChoices, tables: Tables): string => {
  const fullName = {
    period_over_period: pop.tableFullName,
    multi_metric_union: union.metrics[0]?.tableFullName ?? '',
    category_target_join: join.factTableFullName,
  }[templateKind]
  return `${findTable(tables, fullName)?.name ?? 'Executive'} Scorecard KPIs`
}

/** Unless it was typed, the title follows the table. */
export const changeChoices = (
  choices: BuilderChoices,
  patch: Partial<BuilderChoices>,
  tables: Tables,
): Partial<BuilderChoices> =>
  choices.title === proposeTitle(choices, tables)
    ? { title: proposeTitle({ ...choices, ...patch }, tables), ...patch }
    : patch

/**
 * Strictest first. The tests of one rule may be met by different columns.
 */
const FACT_TABLE_RULES = [[isDate, isTotal], [isDate, isMeasure], [isMeasure]]

/** Skips tables of plans: they hold measures and dates too, but nothing that has happened. */
const findFactTable = (tables: Tables): Table => {
  const facts = tables.filter(({ name }) => !isGoalName(name))
  // The rules are the outer loop, so a later table that meets a stricter rule wins over an earlier
  // one that meets a looser rule.
  for (const tests of FACT_TABLE_RULES) {
    const found = facts.find(({ columns }) => tests.every((test) => columns.some(test)))
    if (found) return found
  }
  // If no rule fits, the first table that isn't named for plans is taken, then the first of all.
  // An empty catalog gives undefined.
  return facts[0] ?? tables[0]
}

/** A table named "Plans" may also list products, so it needs a column of target values. */
const findTargetTable = (tables: Tables): Table =>
  tables.find(({ name, columns }) => isGoalName(name) && columns.some(isMeasure)) ??
  tables.find(({ name, columns }) => isTargetName(name) && findTargetValue(columns))

/**
 * The caller only asks whether there is such a column.
 */
const findTargetValue = (columns: readonly CatalogColumn[]): string | undefined =>
  guessFigures(columns).find(({ valueColumn }) => isTargetName(valueColumn))?.valueColumn

/** What a row's figure is taken from. */
export interface RowSource {
  table: Table
  /** Absent: all time. */
  period?: ScorecardPeriodPreset
}

/** A scorecard joins rows with the same name into one metric, so a guess takes an unused name. */
const nameRow = (
  figure: FigureChoice,
  { table, period }: RowSource,
  others: readonly Pick<PopMetricRow, 'metricName'>[],
): string => {
  // A row without a figure is numbered by its place: after three others it becomes "Metric 4".
  const name = nameFigure(figure, period) || `Metric ${others.length + 1}`
  // Trimmed, as `previewSql` trims names before it looks for repeated ones.
  const taken = new Set(others.map(({ metricName }) => metricName.trim()))
  // If "Total Net amount" is taken, a row from `refunds` tries "Total Net amount (refunds)", then
  // "Total Net amount (refunds) 2", and so on until one is free.
  const qualified = table ? `${name} (${table.name})` : name
  let free = taken.has(name) ? qualified : name
  for (let count = 2; taken.has(free); count++) free = `${qualified} ${count}`
  return free
}

/**
 * `table` and `period` must be those the row was named with. Empty text, "Metric 4", the figure's
 * name, and that name followed by the table in brackets count as proposed. "Total Net amount YTD
 * (paid)" counts as typed unless the table is called `paid`.
 */
const isProposedName = (row: PopMetricRow, { table, period }: RowSource): boolean => {
  const name = row.metricName.trim()
  const figure = nameFigure(row, period)
  return /^(Metric \d+)?$/.test(name) || name === figure || name.startsWith(`${figure} (${table?.name})`)
}

/** A row adds up as its column does, and is named after it unless a name was typed. */
export const changeRow = <Row extends PopMetricRow>(
  row: Row,
  patch: Partial<Row>,
  [before, after]: [RowSource, RowSource],
  others: readonly PopMetricRow[],
): Row => {
  // A patch without a column keeps the aggregation. With one, the aggregation is guessed from the
  // new table.
  const { valueColumn } = patch
  const aggregation =
    valueColumn === undefined ? row.aggregation : guessAggregation(after.table?.columns, valueColumn)
  // The patch comes last, so an aggregation that it brings along beats the guessed one.
  const changed = { ...row, aggregation, ...patch }
  if (!isProposedName(row, before)) return changed
  return { ...changed, metricName: nameRow(changed, after, others) }
}

/**
 * An empty column marks a row as unfinished; the preview leaves such rows out.
 */
const NO_FIGURE: FigureChoice = { valueColumn: '', aggregation: 'SUM' }

/** What the rows of a table don't show yet. */
const guessNextFigure = (table: Table, rows: readonly PopMetricRow[]): FigureChoice =>
  guessFigures(table?.columns).find((figure) =>
    rows.every(({ valueColumn }) => valueColumn !== figure.valueColumn),
  ) ?? NO_FIGURE

const guessPopRow = (source: RowSource, rows: readonly PopMetricRow[]): PopMetricRow => {
  const figure = guessNextFigure(source.table, rows)
  return newPopRow({ ...figure, metricName: nameRow(figure, source, rows) })
}

/** The second row is left out if there is nothing for it. */
const startRows = <Row extends PopMetricRow>(guess: (rows: Row[]) => Row): Row[] => {
  // Kept even if it has no column, so the form starts with at least one row.
  const first = { ...guess([]), perspective: 'Financial' }
  // The guess sees the first row and avoids its figure and its name.
  const second = { ...guess([first]), perspective: 'Operations' }
  return second.valueColumn ? [first, second] : [first]
}

/** Monthly rows have no period of their own. */
export const findPopPeriod = ({ includeTrendRows, preset }: PopChoices): ScorecardPeriodPreset =>
  includeTrendRows ? 'all_time' : preset

/**
 * Applies a patch to every row, all with the same pair of sources.
 */
const changeRows = (
  rows: readonly PopMetricRow[],
  patchOf: (index: number) => Partial<PopMetricRow>,
  sources: [RowSource, RowSource],
): PopMetricRow[] => {
  const changed: PopMetricRow[] = []
  // Names are compared with the rows above, which are already changed, and not with old names
  // further down that may be about to change. A row without a figure is also numbered by its own
  // position this way.
  for (const [index, row] of rows.entries()) changed.push(changeRow(row, patchOf(index), sources, changed))
  return changed
}

/**
 * Changes only names, as from "Total Net amount YTD" to "Total Net amount MTD"; table, columns and
 * aggregations stay.
 */
export const changePopPeriod = (pop: PopChoices, patch: Partial<PopChoices>, table: Table): PopChoices => {
  const changed = { ...pop, ...patch }
  // Both periods go through `findPopPeriod`. While trend rows are shown, both are `all_time`, and
  // another preset leaves the names alone.
  const [before, after] = [pop, changed].map(findPopPeriod)
  const sources: [RowSource, RowSource] = [
    { table, period: before },
    { table, period: after },
  ]
  return { ...changed, metrics: changeRows(pop.metrics, () => ({}), sources) }
}

export const withPopTable = (
  pop: PopChoices,
  before: Table,
  table: CatalogTable,
  dialect: SqlDialect,
): PopChoices => {
  // Rows take the new table's figures by position, and rows beyond the last figure are emptied.
  // With two rows and one figure, the second loses its column, so none of the earlier table's
  // columns remain. Typed names survive.
  const figures = guessFigures(table.columns)
  const period = findPopPeriod(pop)
  return {
    ...pop,
    tableFullName: table.fullName,
    dateColumn: guessDateColumn(table.columns, dialect),
    metrics: changeRows(pop.metrics, (index) => figures[index] ?? NO_FIGURE, [
      { table: before, period },
      { table, period },
    ]),
  }
}

export const guessNextPopRow = (pop: PopChoices, table: Table): PopMetricRow =>
  guessPopRow({ table, period: findPopPeriod(pop) }, pop.metrics)

/**
 * Without a table the row is still built, with an empty table name. `guessNextUnionRow` comes to
 * this with an empty catalog, where its index is NaN and finds nothing.
 */
const guessUnionRow = (table: Table, rows: UnionMetricRow[], dialect: SqlDialect): UnionMetricRow => {
  const { fullName = '', columns } = table ?? {}
  // Figures are compared within one table only, since two tables may both have a `net_amount`.
  // Names, below, are compared with all rows.
  const figure = guessNextFigure(
    table,
    rows.filter(({ tableFullName }) => tableFullName === fullName),
  )
  return newUnionRow({
    tableFullName: fullName,
    dateColumn: guessDateColumn(columns, dialect),
    ...figure,
    metricName: nameRow(figure, { table }, rows),
  })
}

/** Each new block takes the next table. */
export const guessNextUnionRow = (
  rows: UnionMetricRow[],
  tables: Tables,
  dialect: SqlDialect,
): UnionMetricRow => guessUnionRow(tables[rows.length % tables.length], rows, dialect)

/**
 * A patch for a row that moves to another table. The date column is cleared, as the earlier one
 * belongs to the old table.
 */
export const guessUnionColumns = (table: CatalogTable): Partial<UnionMetricRow> => ({
  tableFullName: table.fullName,
  ...(guessFigures(table.columns)[0] ?? NO_FIGURE),
  dateColumn: '',
})

/**
 * Two primary keys that are both called `id` number different things, so they don't match.
 * Measures and dates are no keys either, even when the names agree.
 */
const namesSameThing = (fact: CatalogColumn, target: CatalogColumn): boolean =>
  fact.name.toLowerCase() === target.name.toLowerCase() &&
  !(fact.isPrimaryKey && target.isPrimaryKey) &&
  !isMeasure(fact) &&
  !isDate(fact)

/** Joins the tables by a column name that both have. */
const guessKeys = (facts: Table, targets: Table) => {
  // The first fact column with a partner wins, in the order of `sortLabelsFirst`. Case is ignored
  // in the comparison, so each side returns its own spelling.
  for (const fact of sortLabelsFirst(facts?.columns)) {
    const target = sortLabelsFirst(targets?.columns).find((column) => namesSameThing(fact, column))
    if (target) return { factKeyColumn: fact.name, targetKeyColumn: target.name }
  }
  return { factKeyColumn: '', targetKeyColumn: '' }
}

/** What a column measures: `revenue` and `target_revenue` have it in common. */
const subjectOf = (name: string): string =>
  readNameWords(name)
    .filter((word) => !isTargetName(word))
    .join(' ')

type Dates = Pick<JoinChoices, 'factDateColumn' | 'targetDateColumn'>

const guessDates = (facts: Table, targets: Table, dialect: SqlDialect): Dates => ({
  factDateColumn: guessDateColumn(facts?.columns, dialect),
  targetDateColumn: guessDateColumn(targets?.columns, dialect),
})

/**
 * Broader than `guessDateColumn`: it also finds a column that speaks of a period but can't serve
 * as a date in the dialect.
 */
const isPeriodic = (column: CatalogColumn): boolean =>
  ['date', 'period'].includes(describeColumn(column).role)

/** The column with the targets of a fact. Empty without one of the same measure over the same period. */
export const matchTarget = (
  factColumn: string,
  targets: Table,
  { factDateColumn, targetDateColumn }: Dates,
): string => {
  const isDated = targetDateColumn !== ''
  // Dated targets need dated facts to be compared with. Undated targets are refused if a column
  // still hints at periods, because each row may then cover just one of them.
  if (isDated ? factDateColumn === '' : targets?.columns.some(isPeriodic)) return ''
  // Without a date, only the target of an average is good for any period.
  const isForAny = ({ aggregation }: FigureChoice) => aggregation === 'AVG' || factDateColumn === ''
  // With `target_revenue` and `target_margin_pct` in an undated table and facts that have a date,
  // the summed revenue finds nothing, while the averaged margin finds its target.
  const same = guessFigures(targets?.columns).filter(
    (figure) => subjectOf(figure.valueColumn) === subjectOf(factColumn) && (isDated || isForAny(figure)),
  )
  // A column named as a target is preferred to one that merely has the same subject. If only
  // `cost` fits `cost`, that is taken.
  return (same.find(({ valueColumn }) => isTargetName(valueColumn)) ?? same[0])?.valueColumn ?? ''
}

/** What depends on both tables. Of the facts, one that has targets is taken, if there is one. */
const guessPair = (facts: Table, targets: Table, dialect: SqlDialect) => {
  const dates = guessDates(facts, targets, dialect)
  const figures = guessFigures(facts?.columns)
  // `matchTarget` returns an empty string for no match, which lets `find` go on to the next
  // figure.
  const matched = figures.find(({ valueColumn }) => matchTarget(valueColumn, targets, dates))
  const { valueColumn, aggregation } = matched ?? figures[0] ?? NO_FIGURE
  return {
    ...guessKeys(facts, targets),
    ...dates,
    factValueColumn: valueColumn,
    factAggregation: aggregation,
    targetValueColumn: matchTarget(valueColumn, targets, dates),
  }
}

/**
 * Like `guessTargetSide`, returns what depends on both tables too. Choosing one table anew
 * therefore also replaces the keys, dates and values of the other side.
 */
export const guessFactSide = (facts: Table, targets: Table, dialect: SqlDialect) =>
  ({
    ...guessPair(facts, targets, dialect),
    factTableFullName: facts?.fullName ?? '',
    factPerspectiveColumn: '',
  }) satisfies Partial<JoinChoices>

/**
 * Every target field is returned, if only as an empty string, so spreading the result over earlier
 * choices leaves no column of the former table.
 */
export const guessTargetSide = (facts: Table, targets: Table, dialect: SqlDialect) => {
  const columns = targets?.columns ?? []
  // Perspectives are looked for among these only. A numeric `department_id` matches the pattern
  // but is passed over for a text column `pillar`.
  const labels = columns.filter((column) => !isNumericSqlType(column.dataType) && !isDate(column))
  // The first match in catalog order wins.
  const matching = (pattern: RegExp, among: CatalogColumn[]) =>
    among.find(({ name }) => pattern.test(name))?.name ?? ''
  // The prior value must be a measure, so a text column `prev_note` isn't taken although its name
  // matches.
  return {
    ...guessPair(facts, targets, dialect),
    targetTableFullName: targets?.fullName ?? '',
    targetMetricNameColumn: '',
    targetPerspectiveColumn: matching(PERSPECTIVE_NAME_RE, labels),
    targetPriorColumn: matching(PRIOR_NAME_RE, columns.filter(isMeasure)),
  } satisfies Partial<JoinChoices>
}
