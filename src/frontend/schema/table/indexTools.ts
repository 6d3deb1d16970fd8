import type { IndexWish } from '@/frontend/schema/changes/CreateIndexPanel'

/** What is open on the tab of indexes. */
export interface IndexTools {
  /** Open for a new index. */
  wish?: IndexWish | undefined
  /** The name of the index to drop, while the user is asked. */
  dropIndexTarget?: string | undefined
}
