/** How an imported connection meets one that is already here. */
export type ConnectionConflictKind = 'id' | 'endpoint' | 'name'

export interface ConnectionConflictMatch {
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
