/*
 * Turns a query graph's tables and joins into the text of a FROM clause. formatFromClause asks
 * placeTables for an order in which joins reach out from tables already placed, then writes the
 * first table after FROM and each later one as a JOIN line. A placement gathers the joins whose
 * conditions belong in its ON. The order of tables and joins in the graph decides the result, so
 * reordering either can change the SQL.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type {
  QueryGraphIr,
  QueryGraphJoin,
  QueryGraphJoinType,
  QueryGraphTable,
} from '@/shared/designer/queryGraphIr'
import { quoteIdent } from '@/shared/sql/quoting'
import { splitSql } from '@/shared/sql/tokenizer/sqlPieces'
import { filledTexts, joinWithAnd } from './predicates'

export const tableQualifier = ({ alias, name }: QueryGraphTable, dialect: SqlDialect): string =>
  quoteIdent(alias.trim() || name, dialect)

/** Indents the code only: a line feed inside a text or a name is part of its value. */
const indentSql = (sql: string, dialect: SqlDialect): string =>
  splitSql(sql, dialect)
    .map(({ kind, source }) => (kind === 'code' ? source.replaceAll('\n', '\n  ') : source))
    .join('')

const formatTableRef = (table: QueryGraphTable, dialect: SqlDialect): string => {
  // Oracle accepts no AS before a table alias, so there a space alone separates the two.
  const as = (alias: string) => `${dialect === 'oracle' ? ' ' : ' AS '}${quoteIdent(alias, dialect)}`
  const alias = table.alias.trim()
  const subquery = table.subquerySql?.trim()
  // A subquery is named even without an alias: the table's name steps in, then sub.
  if (subquery) return `(\n  ${indentSql(subquery, dialect)}\n)${as(alias || table.name || 'sub')}`
  const schema = table.schema && `${quoteIdent(table.schema, dialect)}.`
  return schema + quoteIdent(table.name, dialect) + (alias && alias !== table.name ? as(alias) : '')
}

interface Edge {
  join: QueryGraphJoin
  source: QueryGraphTable
  target: QueryGraphTable
}

/** One table of the FROM clause, with the joins whose conditions it carries. */
interface Placement {
  table: QueryGraphTable
  type: QueryGraphJoinType
  edges: Edge[]
}

export const flipJoinType = (type: QueryGraphJoinType): QueryGraphJoinType => {
  if (type === 'LEFT') return 'RIGHT'
  return type === 'RIGHT' ? 'LEFT' : type
}

/** The tables in the order in which they are joined. One that no join reaches is cross-joined. */
export const placeTables = ({ tables, joins }: QueryGraphIr): Placement[] => {
  // Joins that lack an end, or have the same table at both, are dropped here, so each edge links
  // two different tables of the graph.
  const waiting = new Set(
    joins.flatMap((join): Edge[] => {
      const source = tables.find(({ id }) => id === join.sourceTableId)
      const target = tables.find(({ id }) => id === join.targetTableId)
      return source && target && source !== target ? [{ join, source, target }] : []
    }),
  )
  const placed: Placement[] = []
  const placeOf = (table: QueryGraphTable) => placed.findIndex((placement) => placement.table === table)
  const isPlaced = (table: QueryGraphTable) => placeOf(table) >= 0

  const placeNext = (): Placement | undefined => {
    // With exactly one end placed, a join brings in a new table. The first such join in graph
    // order wins.
    const edge = [...waiting].find(({ source, target }) => isPlaced(source) !== isPlaced(target))
    if (!edge) {
      const table = tables.find((candidate) => !isPlaced(candidate))
      return table && { table, type: 'CROSS', edges: [] }
    }
    waiting.delete(edge)
    // If the target came first, the sides swap: with a placed, b LEFT JOIN a is written as a RIGHT
    // JOIN b, which keeps the same unmatched rows.
    return isPlaced(edge.source)
      ? { table: edge.target, type: edge.join.joinType, edges: [edge] }
      : { table: edge.source, type: flipJoinType(edge.join.joinType), edges: [edge] }
  }

  for (let next = placeNext(); next; next = placeNext()) placed.push(next)
  // The joins left over have both ends placed. Their conditions go to the later table, since ON
  // can't name one that follows it: with a, b, c placed through a-b and b-c, the join a-c goes to
  // c at index 2.
  for (const edge of waiting) placed[Math.max(placeOf(edge.source), placeOf(edge.target))]?.edges.push(edge)
  return placed
}

const conditionsOf = ({ join, source, target }: Edge, dialect: SqlDialect): string[] => {
  if (join.joinType === 'CROSS') return []
  const side = (table: QueryGraphTable, column: string) =>
    `${tableQualifier(table, dialect)}.${quoteIdent(column, dialect)}`
  // If either column is blank there is no equality, but the extra conditions still count.
  const compares = join.sourceColumn.trim() && join.targetColumn.trim()
  const equality = compares ? [`${side(source, join.sourceColumn)} = ${side(target, join.targetColumn)}`] : []
  return [...equality, ...filledTexts(join.extraOnConditions)]
}

const formatJoinClause = ({ table, type, edges }: Placement, dialect: SqlDialect): string => {
  const conditions = edges.flatMap((edge) => conditionsOf(edge, dialect))
  // The table's other joins still need their conditions, and CROSS JOIN takes none.
  const written = type === 'CROSS' && conditions.length > 0 ? 'INNER' : type
  const clause = `${written === 'FULL' ? 'FULL OUTER' : written} JOIN ${formatTableRef(table, dialect)}`
  return conditions.length > 0 ? `${clause}\n  ON ${joinWithAnd(conditions, '    ')}` : clause
}

export const formatFromClause = (ir: QueryGraphIr): string =>
  placeTables(ir)
    .map((placement, index) =>
      index === 0
        ? `FROM ${formatTableRef(placement.table, ir.dialect)}`
        : formatJoinClause(placement, ir.dialect),
    )
    .join('\n')
