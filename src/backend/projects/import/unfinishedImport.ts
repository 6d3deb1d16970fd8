import { deleteSavedWork } from '@/backend/connections/deleteSavedWork'
import type { Services } from '@/backend/services'
import { JsonFile } from '@/backend/stores/jsonFile'

/** The connections that an import is about to add. */
const expected = new JsonFile<string[]>('unfinished-import.json', {
  empty: () => [],
  parse: (json) => (Array.isArray(json) ? json.filter((id) => typeof id === 'string') : null),
})

/** Call this before the first write, and what it returns once the connections are there. */
export const beginImport = (newConnectionIds: string[]): (() => void) => {
  expected.write(newConnectionIds)
  return () => expected.write([])
}

/** After a kill, removes what was imported for connections that never came. */
export const removeUnfinishedImport = async (services: Services): Promise<void> => {
  try {
    const ids = expected.read()
    for (const id of ids) if (!(await services.connectionStore.get(id))) await deleteSavedWork(services, id)
    if (ids.length > 0) expected.write([])
  } catch (error) {
    console.warn('An unfinished import could not be removed.', error)
  }
}
