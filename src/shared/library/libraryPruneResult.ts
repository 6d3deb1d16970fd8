export interface LibraryPruneResult {
  /** How many assignments named an item that is gone. */
  removed: number
}
