import type { TableViewPrefEntry } from '@/shared/data/tableViewPrefEntry'
import type { ExplorerFavoritesMap } from '@/shared/library/favoriteRef'
import type { Canceled, Failure } from '@/shared/outcome'

export interface ProjectTableViewPref {
  connectionId: string
  /** In lower case. */
  tableFullName: string
  pref: TableViewPrefEntry
}

/** What a project holds. A count marked optional is absent instead of 0. */
export interface ProjectSummaryCounts {
  connections: number
  /** `wizardQueries` among them. */
  savedQueries: number
  wizardQueries: number
  /** `dashboards` among them. */
  insights: number
  dashboards: number
  worksheets: number
  favorites: number
  tableViewPrefs: number
  localFileConnections: number
  libraryGroups?: number
  customBackgrounds?: number
  customBackgroundsEstimatedBytes?: number
}

/** Favourites and table views come with the request, because the window keeps them. */
export interface ProjectExportOptions {
  /** Worksheets keep the rows pulled from their sources. On unless false. */
  includeWorksheetSnapshots?: boolean
  /** On unless false. */
  includeCustomBackgrounds?: boolean
  favoritesByConnection?: ExplorerFavoritesMap
  tableViewPrefs?: ProjectTableViewPref[]
}

export interface ProjectExportPreviewRequest extends ProjectExportOptions {
  /** Absent: every stored connection. */
  connectionIds?: string[]
}

export interface ProjectExportPreview {
  summaryCounts: ProjectSummaryCounts
  /** For every stored connection, chosen or not, what a project of it alone would hold. */
  perConnectionCounts: Record<string, ProjectSummaryCounts>
  estimatedBytes: number
}

export interface SaveProjectRequest extends ProjectExportOptions {
  connectionIds: string[]
  /** Absent: the first connection's name. */
  name?: string
  description?: string
  /** Absent: the user is asked for a place. */
  filePath?: string
}

export interface SavedProject {
  ok: true
  filePath: string
  fileName: string
  bytesWritten: number
  summaryCounts: ProjectSummaryCounts
  /** SHA-256 of the project's content. */
  contentHash: string
  /** The names of those that can't be read, and so aren't in the file. */
  damagedWorksheets: string[]
}

export type ProjectSaveResult = SavedProject | Canceled | Failure
