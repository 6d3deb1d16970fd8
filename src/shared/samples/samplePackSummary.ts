export type SamplePackCategory =
  | 'commerce-revenue'
  | 'finance-risk-people'
  | 'operations-property'
  | 'health-energy-education'
  | 'digital-hospitality-telecom'

export type SamplePackIconKey =
  | 'sparkles'
  | 'shopping-bag'
  | 'cloud'
  | 'megaphone'
  | 'landmark'
  | 'shield-check'
  | 'users'
  | 'factory'
  | 'truck'
  | 'building-2'
  | 'heart-pulse'
  | 'zap'
  | 'graduation-cap'
  | 'hotel'
  | 'tv'
  | 'radio-tower'

export type SamplePackVisualTag = 'SCORECARD' | 'DECOMP' | 'CALENDAR' | 'MAP' | 'PIVOT' | 'SHEET' | 'WIZARD'

/** `created`: its connection and its file exist. `ready`: the first open makes them. */
export type SampleStatus = 'active' | 'created' | 'ready'

export interface SamplePackSummary {
  id: string
  slug: string
  connectionId: string
  name: string
  industry: string
  tagline: string
  description: string
  category: SamplePackCategory
  iconKey: SamplePackIconKey
  visualTags: SamplePackVisualTag[]
  tableNames: string[]
  tableCount: number
  viewCount: number
  queryCount: number
  insightCount: number
  hasDashboard: boolean
  hasWorksheet: boolean
  /** Featured packs are listed before the others. */
  featured: boolean
  /** The place among the featured packs, or among the others. */
  featuredOrder: number
  status: SampleStatus
  dbFileName: string
  /** The pack's main dashboard. */
  defaultInsightId?: string
  /** Absent while the database file doesn't exist. */
  fileSizeBytes?: number
  lastConnectedAt?: string
}
