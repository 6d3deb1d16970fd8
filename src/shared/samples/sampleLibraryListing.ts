import type { SamplePackSummary, SampleStatus } from './samplePackSummary'

export interface SampleLibraryListing {
  packs: SamplePackSummary[]
  quickFiles: SampleQuickFile[]
}

/** A single data file offered beside the packs. */
export interface SampleQuickFile {
  /** Equal to `connectionId`. */
  id: string
  connectionId: string
  name: string
  type: 'excel' | 'csv'
  description: string
  status: SampleStatus
}
