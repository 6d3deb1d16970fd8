/*
 * Notes the use of a table in the library by its full name; whatever isn't a view counts as a
 * table.
 */
import { useLibraryStore } from '@/frontend/library/libraryStore'
import type { CatalogTable } from '@/shared/data/schemaCatalog'

export const recordTableLibraryAccess = (connectionId: string | null, table: CatalogTable): void =>
  useLibraryStore
    .getState()
    .recordItemAccess(connectionId, table.kind === 'view' ? 'views' : 'tables', table.fullName)
