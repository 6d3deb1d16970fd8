import type { CatalogColumn, CatalogForeignKey } from '@/shared/data/schemaCatalog'

/** What a column says of the foreign key that it belongs to. */
export const describeReference = (
  key?: CatalogForeignKey,
): Pick<CatalogColumn, 'isForeignKey' | 'foreignKeyTarget'> => ({
  isForeignKey: key !== undefined,
  foreignKeyTarget: key && {
    schema: key.referencedSchema,
    table: key.referencedTable,
    column: key.referencedColumn,
  },
})
