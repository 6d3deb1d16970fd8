export interface WorksheetEcosystemInfo {
  /** As the runtime names it: "darwin", "win32", "linux". */
  platform: string
  hasAppleNumbers: boolean
}
