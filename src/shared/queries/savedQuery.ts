import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'

/** Typed SQL, or a query composed on the visual canvas. */
type SavedQueryMode = 'sql' | 'wizard'

export interface SavedQuery {
  id: string
  /** Of a profile or a federation session. */
  connectionId: string
  name: string
  /** How it was made. */
  kind: SavedQueryMode
  /** The view in which it opens. */
  preferredMode: SavedQueryMode
  sql: string
  /** The canvas model that the SQL was built from. */
  queryGraphIr?: QueryGraphIr
  createdAt: string
  updatedAt: string
}

/** What a save receives. */
export type SavedQueryInput = Pick<SavedQuery, 'connectionId' | 'name' | 'kind' | 'sql'> &
  Partial<Pick<SavedQuery, 'id' | 'preferredMode' | 'queryGraphIr'>>
