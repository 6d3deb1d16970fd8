/*
 * Sets up the real workbench store for tests, with a request table answering in place of the back
 * end. The small builders at the top make minimal tables, profiles, catalogs and sessions, and
 * startWorkbench uses them for its default answers. It registers the handlers first, then resets
 * the toasts and the store, and returns a getter for the current state. The toast and workbench
 * stores are shared by the whole module, so a test calls startWorkbench before it acts. The
 * helpers at the end read those same stores.
 */
import { type HandlersOf, RequestTable } from '@/bridge/requestTable'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { INITIAL_STATE } from '@/frontend/state/workbench/initialState'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useToasts } from '@/frontend/ui/overlay/toast'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { SessionState } from '@/shared/connections/sessionState'
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { catalogWith } from '@/shared/data/testing/testCatalog'

export const tableOf = (name: string): CatalogTable => ({
  schema: '',
  name,
  fullName: name,
  kind: 'table',
  columns: [],
  indexes: [],
  foreignKeys: [],
})

export const profileOf = (id: string): ConnectionProfile => ({
  id,
  name: `Profile ${id}`,
  type: 'sqlite',
  filePath: `/data/${id}.db`,
  hasStoredPassword: false,
  createdAt: '',
  updatedAt: '',
})

/**
 * The connection id doubles as the database name, so a test can tell from the catalog which
 * connection it came from.
 */
export const catalogOf = (connectionId: string, tables: string[] = ['Customers']): SchemaCatalog =>
  catalogWith({ connectionId, databaseName: connectionId, dialect: 'sqlite', tables: tables.map(tableOf) })

/** With a transaction. */
export const openSessionOf = (connectionId: string): SessionState => ({
  connectionId,
  isInTransaction: true,
  waiting: [],
})

/** A reply that comes when the test says so. */
export const createLateReply = <T>() => {
  // The empty function only satisfies the type until the promise is made. A promise runs its
  // executor at once, so arrive is the real resolve by the time it is returned.
  let arrive: (value: T) => void = () => {}
  const reply = new Promise<T>((resolve) => {
    arrive = resolve
  })
  return { reply, arrive }
}

type Answers = { [A in 'connections' | 'schema' | 'query' | 'samples']?: Partial<HandlersOf<A>> }

/** The store as a window starts with it, over a back end with the profiles "a" and "b". */
export const startWorkbench = ({ connections, schema = {}, query = {}, samples = {} }: Answers = {}) => {
  const requests = new RequestTable()
  requests.handle('connections', {
    // These are defaults: handlers given by the test are spread after them and win, one by one.
    list: () => [profileOf('a'), profileOf('b')],
    connect: (id) => ({ ok: true, catalog: catalogOf(id) }),
    disconnect: () => ({ ok: true }),
    delete: () => ({ ok: true }),
    ...connections,
  })
  requests.handle('schema', schema)
  requests.handle('query', query)
  requests.handle('samples', samples)
  requests.handle('savedQueries', { list: () => [] })
  requests.handle('insights', { list: () => [] })
  requests.handle('worksheets', { list: () => [], listDrafts: () => [] })
  requests.handle('designer', { emitSql: () => ({ sql: 'SELECT 1;' }) })
  answerPageWith(requests)
  // The state is an array, so it must be replaced; merging would turn it into a plain object.
  useToasts.setState([], true)
  // This merges, which leaves the actions in the store. The profiles are put in directly, so a
  // test needn't load them first.
  useWorkbenchStore.setState({ ...INITIAL_STATE, connections: [profileOf('a'), profileOf('b')] })
  // Returns the getter and not a snapshot, so each get() in a test sees the latest state.
  return useWorkbenchStore.getState
}

export const toastTexts = () => useToasts.getState().map(({ text }) => text)

/** The tabs behind the overview. */
export const tabTitles = () =>
  useWorkbenchStore
    .getState()
    .workspaceTabs.slice(1)
    .map(({ title }) => title)

/**
 * Undefined when no workspace tab has the active id.
 */
export const titleInFront = () => {
  const { workspaceTabs, activeTabId } = useWorkbenchStore.getState()
  return workspaceTabs.find(({ id }) => id === activeTabId)?.title
}
