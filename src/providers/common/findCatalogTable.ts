import type { CatalogTable } from '@/shared/data/schemaCatalog'

const toKey = (name: string): string => name.trim().toLowerCase()

/**
 * Finds a table or view by name; an empty schema matches any. Letter case counts only where
 * two names differ in nothing else.
 */
export const findCatalogTable = (
  tables: readonly CatalogTable[],
  schema: string,
  tableName: string,
): CatalogTable | undefined => {
  const matches = tables.filter(
    (table) =>
      toKey(table.name) === toKey(tableName) && (!schema.trim() || toKey(table.schema) === toKey(schema)),
  )
  return matches.find((table) => table.name === tableName) ?? matches[0]
}
