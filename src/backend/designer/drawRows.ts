import type { SqlDialect } from '@/shared/data/sqlDialect'
import {
  exprContainsAggregate,
  isAggregateFn,
  isLiteral,
  isSimpleColumnName,
} from '@/shared/designer/emit/rowSql'
import { type KnownTable, mayHaveColumn } from '@/shared/designer/knownTables'
import type { QueryGraphAggregate, QueryGraphColumn, QueryGraphTable } from '@/shared/designer/queryGraphIr'
import { foldsBareNames, formatSqlIdentifier } from '@/shared/sql/identifiers'
import { sameName } from '@/shared/sql/sameName'
import { findCard } from './drawTables'
import { Pause } from './pause'
import {
  type ColumnReference,
  collectAndPredicates,
  type Expression,
  QBE_CRITERIA_OPERATORS,
} from './readExpression'
import type { SelectItem, SelectStatement } from './readSelect'
import { tokenize } from './tokens'

/** Returns the same text for two spellings of one expression. Strings keep their case: '%m' is not '%M'. */
export const normalizeExprForMatch = (text: string, dialect: SqlDialect): string =>
  tokenize(text, dialect)
    .map(
      ({ kind, key, source }) =>
        key || (kind === 'name' && !foldsBareNames(dialect) ? source.toLowerCase() : source),
    )
    .join(' ')

const AGGREGATES = ['SUM', 'COUNT', 'AVG', 'MIN', 'MAX'] as const

/** The aggregate that the grid row can show, and the rest as the row's expression. */
const splitAggregate = (expression: Expression): [QueryGraphAggregate, Expression] => {
  if (expression.kind !== 'call') return ['NONE', expression]
  const aggregate = AGGREGATES.find((name) => name === expression.name)
  const [argument, ...more] = expression.args
  // COUNT(t.*) leaves out the rows that an outer join made up.
  const isTableStar = argument?.kind === 'star' && argument.qualifier !== undefined
  if (!aggregate || !argument || more.length > 0 || isTableStar) return ['NONE', expression]
  if (!expression.distinct) return [aggregate, argument]
  return aggregate === 'COUNT' ? ['COUNT_DISTINCT', argument] : ['NONE', expression]
}

interface Entry {
  row: QueryGraphColumn
  /** The expression in the statement, including its aggregate. */
  written: Expression
}

/** The name of an output without an alias. PostgreSQL names a call after its function. */
const impliedName = (written: Expression): string | undefined => {
  if (written.kind === 'group') return impliedName(written.inner)
  return written.kind === 'column' || written.kind === 'call' ? written.name : undefined
}

const namesOutput = ({ row, written }: Entry, name: string | undefined): boolean =>
  name !== undefined && row.show && sameName(row.alias ?? impliedName(written), name)

type Field = Pick<QueryGraphColumn, 'tableId' | 'tableAlias' | 'expression'>

/** The grid rows of a statement, the predicates that none can hold, and the cards with their ticks. */
export const drawRows = (
  statement: SelectStatement,
  cards: QueryGraphTable[],
  dialect: SqlDialect,
  known: KnownTable[],
) => {
  const entries: Entry[] = []
  const ticks = new Map(cards.map((card) => [card, new Set<string>()]))
  const isSameName = (one: string | undefined, other: string) =>
    foldsBareNames(dialect) ? one === other : sameName(one, other)

  /** A name without a table belongs to the only card, unless it may mean one of `outputs` or the card itself. */
  const cardOf = ({ qualifier, name = '' }: { qualifier?: string; name?: string }, outputs: SelectItem[]) => {
    if (qualifier) return findCard(cards, qualifier)
    const isOpen = [...outputs, ...cards].some(({ alias }) => isSameName(alias, name))
    return cards.length === 1 && !isOpen ? cards[0] : undefined
  }

  const fieldOf = (expression: Expression, outputs = statement.items): Field => {
    if (expression.kind !== 'column' && expression.kind !== 'star') return { expression: expression.text }
    const card = cardOf(expression, outputs)
    const tableAlias = card?.alias ?? expression.qualifier
    const table = { ...(card && { tableId: card.id }), ...(tableAlias && { tableAlias }) }
    if (expression.kind === 'star') return { ...table, expression: '*' }
    if (!isSimpleColumnName(expression.name)) return { ...table, expression: expression.text }
    // If its table is unknown, the row keeps the name as it's written.
    return {
      ...table,
      expression: tableAlias ? expression.name : formatSqlIdentifier(expression.name, dialect),
    }
  }

  const addHidden = (id: string, written: Expression, aggregate: QueryGraphAggregate): QueryGraphColumn => {
    const row = { id, ...fieldOf(written), aggregate, show: false }
    entries.push({ row, written })
    return row
  }

  const outputsNamed = (expression: Expression): Entry[] =>
    expression.kind === 'column' && !expression.qualifier
      ? entries.filter(({ row }) => isSameName(row.alias, expression.name))
      : []

  const isSameColumn = (one: ColumnReference, other: ColumnReference) =>
    isSameName(one.name, other.name) &&
    (!one.qualifier || !other.qualifier || sameName(one.qualifier, other.qualifier))

  /** The rows with the same expression. No row stands for a constant. */
  const rowsOf = (wanted: Expression): QueryGraphColumn[] => {
    if (isLiteral(wanted.text) || outputsNamed(wanted).length > 0) return []
    const key = normalizeExprForMatch(wanted.text, dialect)
    return entries
      .filter(({ written }) =>
        written.kind === 'column' && wanted.kind === 'column'
          ? isSameColumn(written, wanted)
          : normalizeExprForMatch(written.text, dialect) === key,
      )
      .map(({ row }) => row)
  }

  statement.items.forEach(({ expression: written, alias }, index) => {
    // Only in DuckDB an item can use the name of an earlier one.
    const outputs = dialect === 'duckdb' ? statement.items.slice(0, index) : []
    const [aggregate, expression] = splitAggregate(written)
    const field = fieldOf(expression, outputs)
    entries.push({
      written,
      row: { id: `col_${index}`, ...field, ...(alias && { alias }), aggregate, show: true },
    })
    const card = written.kind === 'column' && cardOf(written, outputs)
    if (card) ticks.get(card)?.add(written.name)
  })

  /** The output at a position: the rows would change if another came to stand there. */
  const outputAt = (key: Expression): Entry | undefined => {
    if (key.kind !== 'number') return undefined
    const place = Number(key.text)
    const output = entries[place - 1]
    // Nobody knows how many columns a star stands for.
    const isCounted = !statement.items.slice(0, place).some(({ expression }) => expression.kind === 'star')
    if (!output?.row.show || !isCounted) throw new Pause('complex')
    return output
  }

  /** The output that GROUP BY names. If a column may have that name too, the server prefers the column. */
  const outputGroupedBy = (key: Expression): QueryGraphColumn[] => {
    const [output, rival] = outputsNamed(key)
    if (!output || rival || key.kind !== 'column' || isLiteral(output.written.text)) return []
    if (output.written.kind === 'column' && isSameColumn(output.written, key)) return [output.row]
    return cards.some((card) => mayHaveColumn(card, key.name, known)) ? [] : [output.row]
  }

  statement.groupBy.forEach((key, index) => {
    const output = outputAt(key)
    if (output && isLiteral(output.written.text)) throw new Pause('complex')
    const row = (output ? [output.row] : [...outputGroupedBy(key), ...rowsOf(key)]).find(
      ({ show, aggregate, expression }) =>
        show && aggregate === 'NONE' && !exprContainsAggregate(expression, dialect),
    )
    if (row) row.aggregate = 'GROUP_BY'
    else addHidden(`groupby_${index}`, output?.written ?? key, 'GROUP_BY')
  })

  const extraWhereClauses = collectAndPredicates(statement.where).flatMap((predicate, index) => {
    if (predicate.kind !== 'comparison') return [predicate.text]
    const { left, operator, right } = predicate
    if (left.kind !== 'column' || !QBE_CRITERIA_OPERATORS.includes(operator)) return [predicate.text]
    const row =
      rowsOf(left).find(({ criteria, aggregate }) => criteria === undefined && !isAggregateFn(aggregate)) ??
      addHidden(`where_${index}`, left, 'WHERE')
    row.criteria = `${operator} ${right.text}`
    return []
  })

  const hasStar = entries.some(({ written }) => written.kind === 'star')

  /** An output that goes by the key's own name comes first. A star may hold a column of a bare one. */
  const rowsSortedBy = (key: Expression): QueryGraphColumn[] => {
    if (hasStar && key.kind === 'column' && !key.qualifier && cards.length > 1) return []
    const rows = rowsOf(key)
    const outputs = rows.filter(({ show, alias }) => show && !alias)
    return outputs.length > 0 ? outputs : rows
  }

  statement.orderBy.forEach(({ expression, direction }, index) => {
    const output = outputAt(expression)
    // A constant puts nothing in order.
    if (output && isLiteral(output.written.text)) return
    // If a sort key is written as a bare name, only one row may have that name.
    const canSort = (row: QueryGraphColumn) => {
      const name = row.alias ?? (row.tableAlias ? undefined : row.expression)
      return row.show && !row.sort && !entries.some((other) => other.row !== row && namesOutput(other, name))
    }
    const named = output ? [output] : outputsNamed(expression)
    const row =
      named.map((entry) => entry.row).find(canSort) ??
      rowsSortedBy(expression).find((row) => canSort(row) && !(hasStar && row.alias)) ??
      addHidden(`order_${index}`, output?.written ?? expression, 'NONE')
    row.sort = direction
    row.sortOrder = index
  })

  return {
    tables: cards.map((card) => ({ ...card, selectedColumns: [...(ticks.get(card) ?? [])] })),
    columns: entries.map(({ row }) => row),
    extraWhereClauses,
  }
}
