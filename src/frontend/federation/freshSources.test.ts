/*
 * Runs the refresh functions of `freshSources` against a faked federation bridge and the real
 * store, and checks order as much as outcome. `start` builds one session with two sources on the
 * same connection; its fake handlers write each call into `events`, which the tests read back as a
 * timeline. Refreshing orders hangs on `gate` until a test lets it go, which is how a refresh can
 * be held halfway. Shops fails every time, so a refresh here is at best a partial success.
 */
import { expect, test } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { catalogOf, createLateReply } from '@/frontend/state/testing/testWorkbench'
import type { FederationSessionSummary, StagedSource } from '@/shared/federation/federationSession'
import type { SandboxOpenWarning } from '@/shared/federation/savedSandbox'
import { useFederationStore } from './federationStore'
import { refreshSources, untilSourcesAreFresh } from './freshSources'

const sourceOf = (alias: string, rowCount: number): StagedSource => ({
  id: alias,
  alias,
  kind: 'table',
  connectionId: 'a',
  tableName: alias,
  connectionName: 'Shop',
  engineType: 'sqlite',
  environment: 'local',
  rowCount,
  columnCount: 0,
  rowBudget: 5,
  truncated: false,
  loadedAt: '',
  columns: [],
})

/** A sandbox of orders and shops, and what happens to it. */
const start = (unreached: SandboxOpenWarning[] = [], lost?: string) => {
  const events: string[] = []
  // Until `gate.arrive()` is called, a refresh of orders stays pending; once it has been called,
  // later refreshes pass straight through.
  const gate = createLateReply<void>()
  const session: FederationSessionSummary = {
    sessionId: 'one',
    connectionId: 'federation:one',
    name: 'One',
    createdAt: '',
    lastUsedAt: '',
    sources: [sourceOf('orders', 1), sourceOf('shops', 1)],
    unreached,
  }
  const catalog = catalogOf(session.connectionId, [])
  const requests = new RequestTable()
  requests.handle('federation', {
    listSessions: () => [session],
    openSaved: () => {
      events.push('open')
      const sandbox = { id: 'one', name: 'One', sources: [], createdAt: '', updatedAt: '', lastOpenedAt: '' }
      return { session, catalog, sandbox, warnings: unreached }
    },
    refreshSource: async (_session, id) => {
      // Logged before anything can throw, so `events` counts attempts and not successes. The
      // `lost` failure also comes before the gate, so a test that uses it need not open the gate.
      events.push(id)
      if (lost) throw new Error(lost)
      if (id === 'shops') throw new Error('Sign in to "Shop" to load its data.')
      await gate.reply
      const source = sourceOf('orders', 2)
      return { session: { ...session, sources: [source, sourceOf('shops', 1)] }, catalog, source }
    },
  })
  answerPageWith(requests)
  // Spreading the initial state wipes sources and warnings that an earlier test left in the shared
  // store.
  useFederationStore.setState({ ...useFederationStore.getInitialState(), sessionId: 'one' })
  return { events, gate }
}

test('each refresh reads every source once, and what reads the sandbox waits for it', async () => {
  const { events, gate } = start()
  const log = (what: string) => () => void events.push(what)
  const done = [
    refreshSources('federation:one').then(log('first')),
    untilSourcesAreFresh('federation:one').then(log('read')),
    refreshSources('federation:one').then(log('second')),
  ]
  // Neither call concerns session one: the first is no sandbox connection, the second is another
  // sandbox. Both must settle while the gate is still shut, or the test would hang here.
  await refreshSources('shop')
  await untilSourcesAreFresh('federation:two')
  expect(events).toEqual(['orders'])
  gate.arrive()
  // The queue of turns lives in the module and outlasts a test, so a refresh left pending would
  // hold up the next test on session one.
  await Promise.all(done)
  expect(events.filter((event) => event === 'orders')).toHaveLength(2)
  expect(events.indexOf('read')).toBeGreaterThan(events.indexOf('shops'))
  expect(events.at(-1)).toBe('second')
})

test('what is out of reach keeps its rows and is named, and so is what never came', async () => {
  const { events, gate } = start([{ alias: 'areas', connectionId: 'b', error: 'File not found' }])
  gate.arrive()
  expect(await refreshSources('federation:one')).toBe(
    '2 sources could not be refreshed. Earlier rows stay.\nareas: File not found\nshops: Sign in to "Shop" to load its data.',
  )
  // The unreached source is tried first, by opening the sandbox again; the two staged ones follow
  // in their order. The failure of shops appears in the returned text but not in
  // `lastOpenWarnings`.
  expect(events).toEqual(['open', 'orders', 'shops'])
  const { sources, refreshingSourceIds, lastOpenWarnings } = useFederationStore.getState()
  expect(sources.map(({ alias, rowCount }) => [alias, rowCount])).toEqual([
    ['orders', 2],
    ['shops', 1],
  ])
  expect([refreshingSourceIds, lastOpenWarnings]).toMatchObject([[], [{ alias: 'areas' }]])
})

test('a server that is gone is waited for once', async () => {
  const lost = 'The server of Shop can’t be reached. Is it running?'
  const { events } = start([], lost)
  expect(await refreshSources('federation:one')).toBe(
    `2 sources could not be refreshed. Earlier rows stay.\norders: ${lost}\nshops: ${lost}`,
  )
  // Both sources use connection `a`. Shops is reported with the same error although no request was
  // made for it.
  expect(events).toEqual(['orders'])
})
