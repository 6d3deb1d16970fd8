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
