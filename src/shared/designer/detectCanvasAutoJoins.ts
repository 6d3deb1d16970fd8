/*
 * Suggests joins between canvas cards from what the catalog knows of their tables. Each card is
 * paired with its catalog entry, and three searches then look for declared foreign keys, for
 * columns named like another table's primary key, and for columns named after a table plus "id".
 * DuckDB adds a fourth, which tries a single shared column on tables still unconnected. The finds
 * pass in that order through one filter that skips joins already known, so an earlier search wins.
 */
import { describeColumn } from '@/shared/columns/describeColumn'
import type { CatalogColumn, CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { lookupCatalogTable } from '@/shared/sql/completion/catalogIndex'
import { sameName } from '@/shared/sql/sameName'
import { areJoined, joinColumns } from './graphEdits'
import type { QueryGraphJoin, QueryGraphTable } from './queryGraphIr'

/** "Customer_ID", "customerId" and "CUSTOMER ID" are one key. */
const normalizeColKey = (name: string): string => name.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '')

/**
 * The longer endings are tested first: by the last rule alone, "categories" would give "categorie"
 * and "addresses" "addresse".
 */
const singularizeTableName = (tableName: string): string => {
  const name = tableName.toLowerCase()
  if (name.length > 4 && name.endsWith('ies')) return `${name.slice(0, -3)}y`
  if (name.length > 4 && name.endsWith('ses')) return name.slice(0, -2)
  if (name.length > 3 && name.endsWith('s') && !name.endsWith('ss')) return name.slice(0, -1)
  return name
}

export interface JoinProposal {
  join: QueryGraphJoin
  /** Tells the user which columns were joined. */
  label: string
}

type Table = Pick<QueryGraphTable, 'id' | 'schema' | 'name'>

/**
 * Without an entry, a card offers no keys or columns, though another table's declared key can
 * still point to it by name.
 */
interface Card {
  table: Table
  entry: CatalogTable | undefined
}

/** The source holds the key that the target's column refers to. */
interface ColumnPair {
  source: Table
  sourceColumn: string
  target: Table
  targetColumn: string
}

const findDeclaredKeys = (cards: Card[]): ColumnPair[] =>
  cards.flatMap(({ table: target, entry }) =>
    (entry?.foreignKeys ?? []).flatMap(({ column, referencedTable, referencedColumn }) => {
      // The card itself is left out, so a key that refers to its own table needs a second card of
      // that table.
      const source = cards.find(({ table }) => table !== target && sameName(table.name, referencedTable))
      return source
        ? [{ source: source.table, sourceColumn: referencedColumn, target, targetColumn: column }]
        : []
    }),
  )

const findColumnsCalled = (
  names: string[],
  cards: Card[],
  source: Card,
  sourceColumn: string,
): ColumnPair[] =>
  cards.flatMap((card) => {
    // The names must already be normalized. A card gives at most one pair, for its first matching
    // column in catalog order.
    const match = card.entry?.columns.find(({ name }) => names.includes(normalizeColKey(name)))
    return match && card !== source
      ? [{ source: source.table, sourceColumn, target: card.table, targetColumn: match.name }]
      : []
  })

const primaryKeyOf = ({ entry }: Card): string[] =>
  (entry?.columns ?? []).filter(({ isPrimaryKey }) => isPrimaryKey).map(({ name }) => name)

/** Each table has an "id" of its own, and signs such as "#" and "%" are no names. */
const isSharedName = (column: string): boolean => !['', 'id'].includes(normalizeColKey(column))

/**
 * Each column of a composite key is looked up on its own. Two tables with the same key find each
 * other both ways, and the final filter drops the second find.
 */
const findSharedKeyNames = (cards: Card[]): ColumnPair[] =>
  cards.flatMap((card) =>
    primaryKeyOf(card)
      .filter(isSharedName)
      .flatMap((column) => findColumnsCalled([normalizeColKey(column)], cards, card, column)),
  )

/** Categories.ID and Products.category_id. */
const findKeysCalledId = (cards: Card[]): ColumnPair[] =>
  cards.flatMap((card) => {
    const id = primaryKeyOf(card).find((column) => normalizeColKey(column) === 'id')
    const { name } = card.table
    // Both forms are tried: "Categories" looks for "categoriesid" and "categoryid".
    const names = [name, singularizeTableName(name)].map((table) => `${normalizeColKey(table)}id`)
    return id === undefined ? [] : findColumnsCalled(names, cards, card, id)
  })

/** Two rows don't belong together for having the same day or amount. */
const canName = (column: CatalogColumn): boolean => {
  // A measure is ruled out only when the description is sure of it, because a number may also be a
  // key. Dates, periods and flags are ruled out either way.
  const { role, isSure } = describeColumn(column)
  return role === 'measure' ? !isSure : role !== 'date' && role !== 'period' && role !== 'flag'
}

/** The one column that two tables share, with its type, if it can name something. */
const findOnlySharedColumns = (cards: Card[]): ColumnPair[] =>
  cards.flatMap((card, index) =>
    cards.slice(index + 1).flatMap((other) => {
      // Counted before types and roles are checked. Tables that share a date and a region
      // therefore get no join, although only the region could name something.
      const shared = (card.entry?.columns ?? []).flatMap((column) => {
        const key = normalizeColKey(column.name)
        const same = other.entry?.columns.find(({ name }) => normalizeColKey(name) === key)
        return same && isSharedName(key) ? [{ column, same }] : []
      })
      // The default covers an empty list, where both parts are then undefined.
      const [{ column, same } = {}] = shared
      if (!column || !same || shared.length > 1 || column.dataType !== same.dataType) return []
      if (!canName(column) || !canName(same)) return []
      return [{ source: card.table, sourceColumn: column.name, target: other.table, targetColumn: same.name }]
    }),
  )

/** Joins that the catalog suggests between the cards on the canvas and that are not there yet. */
export const detectCanvasAutoJoins = (
  catalog: SchemaCatalog | null,
  tables: Table[],
  joins: QueryGraphJoin[],
): JoinProposal[] => {
  if (!catalog || tables.length < 2) return []
  const cards = tables.map((table) => ({
    table,
    entry: lookupCatalogTable(catalog, table.name, table.schema),
  }))
  const pairs = [...findDeclaredKeys(cards), ...findSharedKeyNames(cards), ...findKeysCalledId(cards)]
  // Files and sandboxes declare no keys between their tables.
  if (catalog.dialect === 'duckdb') {
    // Here any link between two tables rules the pair out, whatever its columns. A guess by name
    // would otherwise add a second condition to a join the user drew or a key explains.
    const joined = [
      ...joins.map((join) => [join.sourceTableId, join.targetTableId]),
      ...pairs.map(({ source, target }) => [source.id, target.id]),
    ]
    const isJoined = ({ source, target }: ColumnPair) =>
      joined.some((ids) => ids.includes(source.id) && ids.includes(target.id))
    pairs.push(...findOnlySharedColumns(cards).filter((pair) => !isJoined(pair)))
  }
  // A copy, so the caller's list stays as it is. It grows with each accepted join, which is how a
  // pair found by two searches is suggested once.
  const known = [...joins]
  return pairs.flatMap(({ source, sourceColumn, target, targetColumn }) => {
    const key = { tableId: source.id, columnName: sourceColumn }
    const reference = { tableId: target.id, columnName: targetColumn }
    if (areJoined({ joins: known }, key, reference)) return []
    // Holds the columns too, so two joins between the same cards get different ids.
    const id = `join-${source.id}-${target.id}-${sourceColumn}-${targetColumn}`
    const join = joinColumns(id, key, reference)
    known.push(join)
    return [{ join, label: `${source.name}.${sourceColumn} → ${target.name}.${targetColumn}` }]
  })
}
