import { findCatalogTable } from '@/providers/common/findCatalogTable'
import type { OpenConnection } from '@/providers/dataSourceProvider'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { TableRef } from '@/shared/data/tableRef'
import type { RowEditTarget } from './rowEditDriver'

/** For connections that keep the catalog they read last. */
export const describeCatalogTarget = (
  { profile, lastCatalog }: OpenConnection & { lastCatalog?: SchemaCatalog },
  { schema, tableName }: TableRef,
): RowEditTarget => ({
  readOnly: profile.readOnly ?? false,
  columns: findCatalogTable(lastCatalog?.tables ?? [], schema, tableName)?.columns,
})
