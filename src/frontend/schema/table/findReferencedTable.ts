import type { CatalogTable, ForeignKeyTarget, SchemaCatalog } from '@/shared/data/schemaCatalog'

const isSame = (a: string, b: string) => a.toLowerCase() === b.toLowerCase()

/** Sources spell a reference otherwise than its table at times, and may leave out the schema. */
export const findReferencedTable = (
  { tables }: Pick<SchemaCatalog, 'tables'>,
  { schema, table }: Omit<ForeignKeyTarget, 'column'>,
): CatalogTable | undefined => {
  const named = tables.filter(({ name }) => isSame(name, table))
  return named.find((other) => isSame(other.schema, schema)) ?? named[0]
}
