/*
 * Opens an insight on a table, passing the table itself so that the catalog need not be searched;
 * nothing is awaited.
 */
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { CatalogTable } from '@/shared/data/schemaCatalog'

export const openTableAsInsight = (table: CatalogTable): void => {
  const { schema, name, fullName } = table
  void useWorkbenchStore.getState().openInInsights({
    source: { kind: 'table', schema, tableName: name, fullName },
    table,
    name,
  })
}
