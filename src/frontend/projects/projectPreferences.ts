/*
 * Collects the favorites and table view preferences kept in this window for a project export, and
 * puts them back after an import. The import half writes them under the connection ids that the
 * result carries, then asks the library store to load each imported connection.
 */
import { loadFavoritesFromStorage } from '@/frontend/library/favorites'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { MAX_SAVED_TABLE_VIEWS, readAllPrefs, saveTableViewPref } from '@/frontend/state/tableViewPrefs'
import type { ProjectExportOptions } from '@/shared/projects/projectExport'
import type { ProjectImportResult } from '@/shared/projects/projectImport'

/** Preferences that a project includes but the window stores, where the back end can't read them. */
export const readPortablePreferences = (): Pick<
  ProjectExportOptions,
  'favoritesByConnection' | 'tableViewPrefs'
> => ({
  favoritesByConnection: loadFavoritesFromStorage(),
  tableViewPrefs: Object.entries(readAllPrefs()).flatMap(([key, pref]) => {
    // Splits at the first double colon with text before it: "c1::main::t" gives "c1" and
    // "main::t". A key that doesn't match gives two undefined values and is left out.
    const [, connectionId, tableFullName] = /^(.+?)::(.+)$/s.exec(key) ?? []
    return connectionId && tableFullName ? [{ connectionId, tableFullName, pref }] : []
  }),
})

export const restorePortableRendererPreferences = (result: ProjectImportResult): void => {
  const { addFavorites, loadConnectionLibrary } = useLibraryStore.getState()
  for (const [connectionId, refs] of Object.entries(result.remappedFavoritesByConnection))
    addFavorites(connectionId, refs)
  const tableViews = result.remappedTableViewPrefs.slice(0, MAX_SAVED_TABLE_VIEWS)
  for (const { connectionId, tableFullName, pref } of tableViews)
    saveTableViewPref(connectionId, tableFullName, pref)
  // Not awaited, so the function returns before these loads have finished.
  for (const connectionId of result.importedConnectionIds) void loadConnectionLibrary(connectionId)
}
