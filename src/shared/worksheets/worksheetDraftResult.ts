/**
 * Reports success alone, as `ok` has no other value.
 */
export interface WorksheetDraftResult {
  ok: true
  updatedAt: string
}
