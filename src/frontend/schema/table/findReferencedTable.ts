import type { CatalogTable, ForeignKeyTarget, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { sameName } from '@/shared/sql/sameName'

/** Sources spell a reference otherwise than its table at times, and may leave out the schema. */
export const findReferencedTable = (
  { tables }: Pick<SchemaCatalog, 'tables'>,
  { schema, table }: Omit<ForeignKeyTarget, 'column'>,
): CatalogTable | undefined => {
  const named = tables.filter(({ name }) => sameName(name, table))
  return named.find((other) => sameName(other.schema, schema)) ?? named[0]
}
