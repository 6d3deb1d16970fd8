import type { FileBasedDataSourceType } from '@/shared/data/dataSourceType'
import type { PortableFileHint } from './portableConnection'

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

export type LocalFileStatus = LocalFileResolution['status']
