import type { SavedQuery } from './savedQuery'

/** A query that was typed or drawn and never saved, as it is kept for the case that the program ends. */
export interface UnsavedQuery extends Pick<SavedQuery, 'id' | 'sql' | 'queryGraphIr'> {
  title: string
  /** Of a profile or a federation session; absent for a text that belongs nowhere. */
  connectionId?: string
  /** What it was opened from. */
  savedQueryId?: string
}
