import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ExplorerFavoritesMap } from '@/shared/library/favoriteRef'
import type { Outcome } from '@/shared/outcome'
import type { ProjectSummaryCounts, ProjectTableViewPref } from './projectExport'

/** "copy" gives everything new ids; "merge" updates what is already here. */
export type ProjectImportMode = 'copy' | 'merge'

export interface ProjectImportRequest {
  filePath: string
  /** "copy" when absent. */
  conflictMode?: ProjectImportMode
  /** Data files that the user located, by the connection's id in the project file. */
  relinkedFilePaths?: Record<string, string>
  /** Items that a merge leaves as they are here. Absent as long as the user hasn't been asked for them. */
  keptItemIds?: string[]
}

export interface SavedItem {
  id: string
  name: string
}

/** After a failure the lists and maps are empty and the counts 0. */
export type ProjectImportResult = Outcome & {
  importedConnectionIds: string[]
  /** The connection to open first. */
  primaryConnectionId: string | null
  connections: ConnectionProfile[]
  summaryCounts: ProjectSummaryCounts
  /** For the window to keep, like the table views. */
  remappedFavoritesByConnection: ExplorerFavoritesMap
  remappedTableViewPrefs: ProjectTableViewPref[]
  connectionsRequiringCredentials: string[]
  connectionsMissingFiles: string[]
  /** Why nothing was imported: the user must say which of these stay. They were saved here after the project. */
  newerHere?: SavedItem[]
}
