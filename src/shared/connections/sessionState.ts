/** What the user's session on an open connection is in, and what waits for it. */
export interface SessionState {
  connectionId: string
  /** Something was begun that a disconnect would undo. */
  isInTransaction: boolean
  /** Where it looks for names, if that isn't the connection's own: "the database staging". */
  place?: string
  /** The ids of these runs. */
  waiting: string[]
}
