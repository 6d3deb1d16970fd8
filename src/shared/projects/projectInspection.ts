import type { FileBasedDataSourceType } from '@/shared/data/dataSourceType'
import type { PortableConnection, PortableFileHint } from './portableConnection'
import type { ProjectSummaryCounts } from './projectExport'

/** How an imported connection meets one that is already here. */
export type ConnectionConflictKind = 'id' | 'endpoint' | 'name'

interface ConnectionConflictMatch {
  importedId: string
  existingId: string
  existingName: string
}

/** What a project file has in common with this machine. A connection stands in one list at most. */
export interface ProjectConflictReport {
  hasConflicts: boolean
  matchingConnectionIds: string[]
  matchingConnectionEndpoints: ConnectionConflictMatch[]
  matchingConnectionNames: ConnectionConflictMatch[]
  matchingQueryIds: string[]
  matchingInsightIds: string[]
  matchingWorksheetIds: string[]
}

/** Where the data file of an imported connection stands on this machine. */
export type LocalFileResolution = PortableFileHint & {
  connectionId: string
  connectionName: string
  sourceType: FileBasedDataSourceType
} & (
    | { status: 'auto_resolved'; resolvedPath: string }
    /** `auto_reseed`: a sample, whose file the import makes anew. `needs_relink`: the user must locate it. */
    | { status: 'auto_reseed' | 'needs_relink' }
  )

export type ProjectFileErrorCode =
  | 'NOT_FOUND'
  | 'READ_ERROR'
  | 'TOO_LARGE'
  | 'UNSUPPORTED_VERSION'
  | 'INVALID_JSON'
  | 'INVALID_SCHEMA'
  | 'SECURITY_VIOLATION'

/** Whether the content still matches the hash it was saved with; "missing" when the file has none. */
export type IntegrityStatus = 'verified' | 'modified' | 'missing'

/** The choices a project file was written with. */
export interface ProjectOptions {
  includeWorksheetSnapshots: boolean
  bundleLocalFiles: boolean
  /** Absent when the file doesn't tell. */
  includeCustomBackgrounds?: boolean
}

export type InspectedConnection = { connection: PortableConnection } & (
  | { isFileBased: true; requiresCredentials: false; localFileResolution: LocalFileResolution }
  | { isFileBased: false; requiresCredentials: boolean }
) &
  ({ conflictKind: null } | { conflictKind: ConnectionConflictKind; existingConnectionName: string })

export interface InspectedProject {
  projectId: string
  name: string
  description?: string
  exportedAt: string
  appVersion: string
  /** As the runtime names it: "darwin", "win32", "linux". */
  sourcePlatform: string
  schemaVersion: 1
  credentialsIncluded: false
  options: ProjectOptions
  summaryCounts: ProjectSummaryCounts
  connections: InspectedConnection[]
  hasCustomOrPresetBackgrounds?: true
}

export type ProjectInspection =
  | {
      ok: true
      filePath: string
      fileName: string
      fileSizeBytes: number
      project: InspectedProject
      integrityStatus: IntegrityStatus
      conflicts: ProjectConflictReport
      localFiles: LocalFileResolution[]
    }
  | {
      ok: false
      filePath: string
      fileName: string
      /** Absent when the file could not be found or read. */
      fileSizeBytes?: number
      error: string
      errorCode: ProjectFileErrorCode
    }
