import { deleteSavedWork } from '@/backend/connections/deleteSavedWork'
import type { Services } from '@/backend/services'
import { JsonFile } from '@/backend/stores/jsonFile'

/** The ids of the connections and images that an import is about to add. */
const expected = new JsonFile<string[]>('unfinished-import.json', {
  empty: () => [],
  parse: (json) => (Array.isArray(json) ? json.filter((id) => typeof id === 'string') : null),
})

/** Call this before the first write of what belongs to them. */
export const expectImported = (ids: readonly string[]): void =>
  expected.update((others) => [...others, ...ids])

/** Call this once everything is there, or is gone again. */
export const endImport = (): void => expected.update((ids) => (ids.length > 0 ? [] : ids))

/** After a kill, removes what was imported for connections that never came, and images that nothing shows. */
export const removeUnfinishedImport = async (services: Services): Promise<void> => {
  const { connectionStore, insightStore, backgroundStore } = services
  try {
    const ids = expected.read()
    if (ids.length === 0) return
    for (const id of ids) if (!(await connectionStore.get(id))) await deleteSavedWork(services, id)
    const insights = JSON.stringify(await insightStore.summarize())
    for (const id of ids) if (!insights.includes(id)) backgroundStore.delete(id)
    endImport()
  } catch (error) {
    console.warn('An unfinished import could not be removed.', error)
  }
}
