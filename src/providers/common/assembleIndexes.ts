import type { CatalogIndex } from '@/shared/data/schemaCatalog'

export interface IndexColumn extends Omit<CatalogIndex, 'columns'> {
  /** Null for an indexed expression. */
  column: string | null
}

/** One table's indexes. The server returns a row for each of their columns. */
export const assembleIndexes = (indexColumns: readonly IndexColumn[] = []): CatalogIndex[] => {
  const indexes = new Map<string, CatalogIndex>()
  for (const { column, ...facts } of indexColumns) {
    const index = indexes.get(facts.name) ?? { ...facts, columns: [] }
    if (column !== null) index.columns.push(column)
    indexes.set(facts.name, index)
  }
  return [...indexes.values()]
}
