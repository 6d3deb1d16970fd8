import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { once } from '@/shared/once'
import { sameName } from '@/shared/sql/sameName'
import { tokenizeSql } from '@/shared/sql/tokenizer/tokenizeSql'
import { unquoteSqlIdentifier } from '@/shared/sql/unquoteSqlIdentifier'
import { listPredicates } from './emit/emitSqlFromIr'
import { placeTables } from './emit/fromClause'
import { findCatalogTableMatch } from './hydrateWizardIrWithCatalog'
import type { QueryGraphIr, QueryGraphTable } from './queryGraphIr'

/** Finds the tables whose columns a predicate names, with or without the table's name. */
const findsTablesOf = (predicate: string, { dialect }: QueryGraphIr, catalog: SchemaCatalog | null) => {
  const tokens = tokenizeSql(predicate, dialect)
  return (table: QueryGraphTable): boolean => {
    const columns = [
      ...(findCatalogTableMatch(catalog, table)?.columns.map(({ name }) => name) ?? []),
      ...(table.derivedColumns ?? []),
    ]
    return tokens.some(({ kind, text }, index) => {
      if ((kind !== 'word' && kind !== 'ident') || tokens[index - 1]?.text === '.') return false
      const name = unquoteSqlIdentifier(text)
      return tokens[index + 1]?.text === '.'
        ? sameName(table.alias.trim() || table.name, name)
        : columns.some((column) => sameName(column, name))
    })
  }
}

/**
 * The tables that no join or condition ties to the others, so that each of their rows is paired with every
 * row of the others. A cross join that the user drew is intended and doesn't count.
 */
const findUnjoinedTables = (ir: QueryGraphIr, catalog: SchemaCatalog | null): QueryGraphTable[] => {
  if (ir.tables.length < 2) return []
  let groups: QueryGraphTable[][] = []
  for (const { table, edges } of placeTables(ir)) {
    if (edges.length === 0) groups.push([table])
    else groups.at(-1)?.push(table)
  }
  for (const predicate of groups.length > 1 ? listPredicates(ir, 'rows') : []) {
    const isOfPredicate = findsTablesOf(predicate, ir, catalog)
    const tied = groups.filter((group) => group.some(isOfPredicate))
    if (tied.length > 1) groups = [tied.flat(), ...groups.filter((group) => !tied.includes(group))]
  }
  const main = groups.reduce((largest, group) => (group.length > largest.length ? group : largest))
  return groups.filter((group) => group !== main).flat()
}

const getList = once(() => new Intl.ListFormat('en'))

/** "customers isn't joined", or nothing when all tables are. */
export const describeUnjoinedTables = (
  ir: QueryGraphIr,
  catalog: SchemaCatalog | null,
): string | undefined => {
  const names = findUnjoinedTables(ir, catalog).map(({ name }) => name)
  return names.length > 0
    ? `${getList().format(names)} ${names.length > 1 ? "aren't" : "isn't"} joined`
    : undefined
}
