/*
 * Turns the items of a FROM clause into the cards and joins of the query graph. The cards come
 * first, since join conditions find their tables by alias among them, and an item and its card
 * share one index. Derived tables are read leniently, so one that can't be read still gets a card,
 * while a join that the graph can't hold throws a Pause.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { flipJoinType } from '@/shared/designer/emit/fromClause'
import type { KnownTable } from '@/shared/designer/knownTables'
import type { QueryGraphJoin, QueryGraphTable } from '@/shared/designer/queryGraphIr'
import { sameName } from '@/shared/sql/sameName'
import { Pause } from './pause'
import { collectAndPredicates, type Expression } from './readExpression'
import { type FromItem, readSelectHead, readSelectItem, readTable } from './readSelect'
import { Cursor } from './tokens'

/**
 * The first match wins, so the second of two cards with one alias can't be found. drawTables
 * detects duplicates this way.
 */
export const findCard = (cards: QueryGraphTable[], qualifier: string): QueryGraphTable | undefined =>
  cards.find(({ alias }) => sameName(alias, qualifier))

/** An inner SELECT can contain anything. If it can't be read, its card just shows less. */
const attempt = <Read>(cursor: Cursor, read: () => Read): Read | undefined => {
  const start = cursor.at
  try {
    return read()
  } catch (error) {
    if (!(error instanceof Pause)) throw error
    // A failed read may have moved the cursor, and the callers go on from where it began.
    cursor.at = start
    return undefined
  }
}

const skipTo = (cursor: Cursor, ...keys: string[]) => {
  while (cursor.peek() && !keys.some((key) => cursor.sees(key))) cursor.skip()
}

const readOutputName = (cursor: Cursor): string[] => {
  const item = attempt(cursor, () => readSelectItem(cursor))
  // A read may succeed on just the start of an item, such as the call in `rank() OVER (ORDER BY
  // id) AS place`. A comma, FROM or the end shows that nothing is left over.
  const isWhole = item && (!cursor.peek() || cursor.sees(',') || cursor.sees('FROM'))
  if (isWhole) {
    const name = item.alias ?? (item.expression.kind === 'column' ? item.expression.name : undefined)
    return name ? [name] : []
  }
  skipTo(cursor, ',', 'FROM')
  // The cursor is now behind the item, so AS is two tokens back when an alias follows it. One step
  // back lets `name()` read `place`.
  if (cursor.peek(-2)?.key !== 'AS') return []
  cursor.at -= 1
  return [cursor.name()]
}

const describeDerivedTable = (sql: string, alias: string, dialect: SqlDialect) => {
  const cursor = new Cursor(sql, dialect)
  skipTo(cursor, 'SELECT')
  // After a failure the cursor is back at SELECT, so FROM isn't taken below, and the card is named
  // after its alias and has no columns.
  const names = attempt(cursor, () => readSelectHead(cursor) && cursor.list(() => readOutputName(cursor)))
  const columns = names?.flat() ?? []
  const source = cursor.take('FROM') ? attempt(cursor, () => readTable(cursor)) : undefined
  // Moves past an alias or a word like LEFT to the token that tells whether a second table
  // follows: `FROM t` gives `t (Subquery)`, but `FROM t, u` uses the alias.
  skipTo(cursor, ',', 'JOIN', 'WHERE', 'GROUP', 'ORDER', 'LIMIT')
  const readsOneTable = source?.kind === 'table' && !cursor.sees(',') && !cursor.sees('JOIN')
  return {
    name: `${readsOneTable ? source.name : alias} (Subquery)`,
    subquerySql: sql,
    derivedColumns: columns.filter(
      (name, index) => columns.findIndex((one) => sameName(one, name)) === index,
    ),
  }
}

const drawCard = (
  { source, alias: given }: FromItem,
  index: number,
  dialect: SqlDialect,
): QueryGraphTable => {
  const alias = given ?? (source.kind === 'table' ? source.name : `sub_${index}`)
  return {
    id: `tbl_${index}_${alias}`,
    ...(source.kind === 'table'
      ? { schema: source.schema, name: source.name }
      : { schema: '', ...describeDerivedTable(source.sql, alias, dialect) }),
    alias,
    position: { x: 40 + 280 * index, y: 20 },
    selectedColumns: [],
  }
}

/** The two ends, when a condition equals a column of the joined card with one of an earlier card. */
const readEquality = (condition: Expression, card: QueryGraphTable, earlier: QueryGraphTable[]) => {
  if (condition.kind !== 'comparison' || condition.operator !== '=') return undefined
  // A side that isn't a qualified column drops out, and a qualifier of a later table finds no
  // card. Either way there is no pair.
  const ends = [condition.left, condition.right].flatMap((side) =>
    side.kind === 'column' && side.qualifier && side.name.trim()
      ? [{ column: side.name, table: findCard([...earlier, card], side.qualifier) }]
      : [],
  )
  // For card o, `o.CustomerID = c.ID` has c.ID as its source and o.CustomerID as its target,
  // written first.
  const source = ends.find(({ table }) => table !== card)
  const target = ends.find(({ table }) => table === card)
  if (!source?.table || !target) return undefined
  return {
    ends: { sourceTableId: source.table.id, sourceColumn: source.column, targetColumn: target.column },
    isTargetFirst: target === ends[0],
  }
}

/** The same join, seen from its other table. */
const turnJoin = (join: QueryGraphJoin): QueryGraphJoin => ({
  ...join,
  sourceTableId: join.targetTableId,
  sourceColumn: join.targetColumn,
  targetTableId: join.sourceTableId,
  targetColumn: join.sourceColumn,
  joinType: flipJoinType(join.joinType),
})

const drawJoin = (
  { join }: FromItem,
  index: number,
  cards: QueryGraphTable[],
  keepsSides: boolean,
): QueryGraphJoin[] => {
  const card = cards[index]
  const conditions = collectAndPredicates(join?.on)
  const neighbour = cards[conditions.length > 0 ? index - 1 : 0]
  if (!join || !card || !neighbour) return []
  if (conditions.length === 0 && join.type === 'INNER') return []
  // Without a condition it would be written as a cross join, which drops rows without a match.
  if (conditions.length === 0 && join.type !== 'CROSS') throw new Pause('complex')

  const equalities = conditions.map((condition) => readEquality(condition, card, cards.slice(0, index)))
  // Only the first equality gives the join its columns. Without one the index is -1, so every
  // condition lands in `extras`.
  const drawn = equalities.findIndex(Boolean)
  const extras = conditions.filter((_, at) => at !== drawn).map(({ text }) => text)
  const equality = equalities[drawn]
  const graphJoin = {
    id: `join_${index}`,
    ...(equality?.ends ?? { sourceTableId: neighbour.id, sourceColumn: '', targetColumn: '' }),
    targetTableId: card.id,
    joinType: join.type,
    ...(extras.length > 0 && { extraOnConditions: extras }),
  }
  // An equality is written with the source table first.
  return [keepsSides && equality?.isTargetFirst ? turnJoin(graphJoin) : graphJoin]
}

/** A card for each FROM item, and a join for each that is joined. */
export const drawTables = (from: FromItem[], dialect: SqlDialect, known: KnownTable[]) => {
  const tables = from.map((item, index) => drawCard(item, index, dialect))
  if (tables.some((card) => findCard(tables, card.alias) !== card)) throw new Pause('complex')
  // SQLite compares two columns with the collation of the left one, so swapping the sides could
  // change which rows match.
  const keepsSides =
    dialect === 'sqlite' &&
    (known.some(({ mayHaveCollation }) => mayHaveCollation) ||
      tables.some(({ subquerySql = '' }) => /\bCOLLATE\b/i.test(subquerySql)))
  return { tables, joins: from.flatMap((item, index) => drawJoin(item, index, tables, keepsSides)) }
}
