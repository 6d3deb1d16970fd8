import { entriesWith, JsonList } from '@/backend/stores/jsonList'
import { isSameData } from '@/shared/isSameData'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import type { UnsavedQuery } from '@/shared/queries/unsavedQuery'

interface KeptQuery extends UnsavedQuery {
  windowId: string
  /** When it became what it is. Earlier versions didn't write this down. */
  changedAt?: string
}

type Content = Pick<UnsavedQuery, 'sql' | 'queryGraphIr'>

const isSameQuery = (query: Content, other: Content | null | undefined): boolean =>
  query.sql === other?.sql && (!query.queryGraphIr || isSameData(query.queryGraphIr, other.queryGraphIr))

/** Without the link to a saved query that is newer: saving it would write an old text over the new one. */
const unlinkFromNewer = (
  { savedQueryId, windowId, changedAt = '', ...query }: KeptQuery,
  saved: SavedQuery | null,
): UnsavedQuery => (saved && saved.updatedAt > changedAt ? query : { ...query, savedQueryId })

/** The page of a window, as long as it is there. */
interface OpenPage {
  readonly isOpen: boolean
}

/** The unsaved queries of all windows. Those that this run loses are offered by the next start. */
export class UnsavedQueryStore {
  private readonly file = new JsonList(
    'unsaved-queries.json',
    entriesWith<KeptQuery>('id', 'windowId', 'title', 'sql'),
  )
  private readonly pages = new Map<string, OpenPage | null>()

  constructor(
    private readonly savedQueries: { get(id: string): SavedQuery | null | Promise<SavedQuery | null> },
  ) {}

  keep(
    windowId: string,
    changed: readonly UnsavedQuery[],
    gone: readonly string[],
    page: OpenPage | null,
  ): void {
    this.pages.set(windowId, page)
    const now = new Date().toISOString()
    this.file.putAll(changed, (query, earlier) => ({
      ...query,
      windowId,
      changedAt: isSameQuery(query, earlier) ? earlier?.changedAt : now,
    }))
    this.file.remove(gone)
  }

  async listLeft(): Promise<UnsavedQuery[]> {
    const savedQueries = new Map<string | undefined, SavedQuery | null>()
    for (const { savedQueryId } of this.file.read())
      if (savedQueryId) savedQueries.set(savedQueryId, await this.savedQueries.get(savedQueryId))

    // No wait from here on: the windows may change what they hold.
    const isOpen = ({ windowId }: KeptQuery) => this.pages.get(windowId)?.isOpen
    const savedOf = ({ savedQueryId }: KeptQuery) => savedQueries.get(savedQueryId) ?? null
    // The window may have closed between the save and the next copy of its texts.
    const left = this.file.read().filter((query) => !isOpen(query))
    const saved = left.filter((query) => isSameQuery(query, savedOf(query)))
    this.file.remove(saved.map(({ id }) => id))
    return left
      .filter((query) => !saved.includes(query))
      .map((query) => unlinkFromNewer(query, savedOf(query)))
  }

  forget(ids: readonly string[]): void {
    this.file.remove(ids)
  }
}
