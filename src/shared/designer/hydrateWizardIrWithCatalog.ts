import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { lookupCatalogTable } from '@/shared/sql/completion/catalogIndex'
import type { QueryGraphIr, QueryGraphTable } from './queryGraphIr'

type Respell = (column: string) => string

const respellAs = (columns: string[]): Respell => {
  const spelling = new Map(columns.map((column) => [column.toLowerCase(), column]))
  return (column) => spelling.get(column.toLowerCase()) ?? column
}

const hydrateTable = (table: QueryGraphTable, index: number, catalog: SchemaCatalog | null) => {
  const isDerived = table.subquerySql !== undefined
  const entry = catalog && !isDerived ? lookupCatalogTable(catalog, table.name, table.schema) : undefined
  const derivedColumns = isDerived ? (table.derivedColumns ?? table.selectedColumns) : []
  const respell = respellAs(entry?.columns.map(({ name }) => name) ?? derivedColumns)
  const hydrated: QueryGraphTable = {
    ...table,
    ...(entry && { schema: entry.schema, name: entry.name }),
    selectedColumns: table.selectedColumns.map(respell),
    position: { x: 40 + 280 * index, y: 20 },
  }
  return { hydrated, respell }
}

/** Cards and joins of a parsed graph, in the catalog's spelling and side by side. */
export const hydrateWizardIrWithCatalog = (ir: QueryGraphIr, catalog: SchemaCatalog | null): QueryGraphIr => {
  if (ir.tables.length === 0) return ir
  const tables = ir.tables.map((table, index) => hydrateTable(table, index, catalog))
  const respellFor = (tableId: string, column: string) =>
    tables.find(({ hydrated }) => hydrated.id === tableId)?.respell(column) ?? column
  return {
    ...ir,
    tables: tables.map(({ hydrated }) => hydrated),
    joins: ir.joins.map((join) => ({
      ...join,
      sourceColumn: respellFor(join.sourceTableId, join.sourceColumn),
      targetColumn: respellFor(join.targetTableId, join.targetColumn),
    })),
  }
}
