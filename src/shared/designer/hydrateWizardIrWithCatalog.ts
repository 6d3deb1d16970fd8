import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { indexOfCatalog } from '@/shared/sql/completion/catalogIndex'
import { sameName } from '@/shared/sql/sameName'
import type { QueryGraphIr, QueryGraphTable } from './queryGraphIr'

/** The name as the list spells it: in the same letter case if it is there, else in any. */
export const respell = (name: string, spellings: string[]): string =>
  spellings.includes(name) ? name : (spellings.find((spelling) => sameName(spelling, name)) ?? name)

/** The tables that a card may stand for, and the likeliest one, at worst a namesake from another schema. */
const matchCard = (catalog: SchemaCatalog | null, { schema, name }: QueryGraphTable) => {
  const namesakes = indexOfCatalog(catalog ?? undefined).byName.get(name.toLowerCase()) ?? []
  const inSchema = namesakes.filter((table) => !schema || sameName(table.schema, schema))
  const exact = inSchema.filter((table) => table.name === name && (!schema || table.schema === schema))
  // The file of next month may have another name.
  const [only, ...others] = catalog?.dialect === 'duckdb' ? catalog.tables : []
  return {
    candidates: schema && exact.length > 0 ? exact : inSchema,
    likeliest: exact[0] ?? inSchema[0] ?? namesakes[0] ?? (others.length === 0 ? only : undefined),
  }
}

/** The table whose columns a card shows. It need not be the one that the card's SQL reads. */
export const findCatalogTableMatch = (
  catalog: SchemaCatalog | null,
  card: QueryGraphTable,
): CatalogTable | undefined =>
  card.subquerySql === undefined ? matchCard(catalog, card).likeliest : undefined

const hydrateTable = (card: QueryGraphTable, index: number, catalog: SchemaCatalog | null) => {
  const isDerived = card.subquerySql !== undefined
  const [entry, rival] = isDerived ? [] : matchCard(catalog, card).candidates
  const columns = isDerived
    ? (card.derivedColumns ?? card.selectedColumns)
    : (findCatalogTableMatch(catalog, card)?.columns.map(({ name }) => name) ?? [])
  const isCertain = entry !== undefined && !rival
  const table: QueryGraphTable = {
    ...card,
    ...(isCertain && { schema: entry.schema, name: entry.name }),
    selectedColumns: card.selectedColumns.map((column) => respell(column, columns)),
    position: { x: 40 + 280 * index, y: 20 },
  }
  // Join columns are quoted in the SQL, so they need the spelling of the table itself, not of a namesake.
  return { table, joinColumns: isCertain || isDerived ? columns : [] }
}

/** Cards and joins of a parsed graph, in the catalog's spelling and side by side. No card becomes another table. */
export const hydrateWizardIrWithCatalog = (ir: QueryGraphIr, catalog: SchemaCatalog | null): QueryGraphIr => {
  if (ir.tables.length === 0) return ir
  const cards = ir.tables.map((card, index) => hydrateTable(card, index, catalog))
  const respellFor = (tableId: string, column: string) =>
    respell(column, cards.find(({ table }) => table.id === tableId)?.joinColumns ?? [])
  return {
    ...ir,
    tables: cards.map(({ table }) => table),
    joins: ir.joins.map((join) => ({
      ...join,
      sourceColumn: respellFor(join.sourceTableId, join.sourceColumn),
      targetColumn: respellFor(join.targetTableId, join.targetColumn),
    })),
  }
}
