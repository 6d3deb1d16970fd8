import { entriesWith, JsonList } from '@/backend/stores/jsonList'
import type { UnsavedQuery } from '@/shared/queries/unsavedQuery'

interface KeptQuery extends UnsavedQuery {
  windowId: string
}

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

  keep(windowId: string, queries: readonly UnsavedQuery[], page: OpenPage | null): void {
    this.pages.set(windowId, page)
    const others = this.file.read().filter((query) => query.windowId !== windowId)
    this.file.write([...others, ...queries.map((query) => ({ ...query, windowId }))])
  }

  listLeft(): UnsavedQuery[] {
    return this.file
      .read()
      .filter(({ windowId }) => !this.pages.get(windowId)?.isOpen)
      .map(({ windowId, ...query }) => query)
  }

  forget(ids: readonly string[]): void {
    this.file.remove(({ id }) => ids.includes(id))
  }
}
