/*
 * Tests the library store from the outside: recent items, view preferences, favorites, groups,
 * clearing a connection and the selection. `start` gives each test a storage with chosen content,
 * a freshly loaded store and a back end whose answers the test supplies. Tests then call the
 * store's actions and look at its state, the stored text or both. Fake timers stand in for the
 * clock, so delays are checked to the millisecond without waiting.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { type HandlersOf, RequestTable } from '@/bridge/requestTable'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import type { LibraryAssignment } from '@/shared/library/libraryAssignment'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { getEffectiveCategoryPrefs } from './prefsMap'
import { groupOf } from './testing/testGroup'

/**
 * The storage keys are written out here, so a renamed key in the store makes these tests fail
 * instead of silently losing what users have stored.
 */
const MRU_KEY = 'vorlund.libraryMru.v1'
const PREFS_KEY = 'vorlund.libraryPrefs.v1'
const FAVORITES_KEY = 'vorlund.explorerFavorites.v1'

const group = (id: string) => groupOf('c1', 'tables', id)
const assignment = (itemKey: string, groupId: string): LibraryAssignment => ({
  connectionId: 'c1',
  category: 'tables',
  itemKey,
  groupId,
  assignedAt: '',
})

/** A window that has just started, and a back end that answers as told. */
const start = async (stored: Record<string, string> = {}, answers: Partial<HandlersOf<'library'>> = {}) => {
  // The storage has to be in place before the store is imported below, as tests expect the stored
  // values in its state straight after the start.
  const storage = stubLocalStorage(stored)
  const { answerPageWith } = await import('@/frontend/shell/testing/testBackEnd')
  const { useLibraryStore } = await import('./libraryStore')
  const requests = new RequestTable()
  requests.handle('library', answers)
  answerPageWith(requests)
  // `library` is the getter itself, so each `library()` sees the current state. Keeping its result
  // across an action would show old values.
  return { storage, library: useLibraryStore.getState, setState: useLibraryStore.setState }
}

beforeEach(() => {
  // Without this, the import in `start` would return the store of the test before, along with its
  // state.
  vi.resetModules()
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

describe('recency', () => {
  test('is written once after a burst, and marks an item for a moment when it moves up', async () => {
    const { storage, library } = await start()
    library().recordItemAccess('c1', 'tables', 'Orders')
    library().recordItemAccess('c1', 'tables', 'Items')
    vi.advanceTimersByTime(100)
    library().recordItemAccess('c1', 'tables', 'Items')
    // Three accesses give a `seq` of 2: `Items` was already on top at the third, so that one
    // didn't count as moving up.
    expect(library().lastPromotedKey).toMatchObject({ itemKey: 'Items', seq: 2 })
    // The last access was at 100 ms. Nothing is stored at 249 ms, and the record appears at 250
    // ms, so each access restarts a delay of 150 ms.
    vi.advanceTimersByTime(149)
    expect(storage.has(MRU_KEY)).toBe(false)
    vi.advanceTimersByTime(1)
    expect(JSON.parse(storage.get(MRU_KEY) ?? '').c1.tables).toMatchObject([
      { itemKey: 'Items', accessCount: 2 },
      { itemKey: 'Orders' },
    ])
    // This is 300 ms after the last access, and the mark has been cleared by then.
    vi.advanceTimersByTime(150)
    expect(library().lastPromotedKey).toBeNull()
  })

  test('is written when the window closes earlier', async () => {
    const page = new EventTarget()
    // The stub comes before `start`, so that the store finds this `window` when it is loaded.
    vi.stubGlobal('window', page)
    const { storage, library } = await start()
    library().recordItemAccess('c1', 'tables', 'Orders')
    page.dispatchEvent(new Event('pagehide'))
    // The clock hasn't moved since the access, so it must be `pagehide` that caused the write.
    expect(storage.get(MRU_KEY)).toContain('Orders')
    vi.unstubAllGlobals()
  })
})

describe('how a category is shown', () => {
  test('each invalid field of the stored record falls back alone', async () => {
    // `heap` is no grouping mode and falls back to `smart`, while the valid sort order next to it
    // survives. Of the four collapsed ids the empty one, the repeated one and the number are
    // dropped, which leaves `a`. The unknown category `tents` disappears altogether.
    const stored = { groupingMode: 'heap', sortOrder: 'name_asc', collapsedGroupIds: ['a', '', 'a', 3] }
    const { library } = await start({ [PREFS_KEY]: JSON.stringify({ c1: { tables: stored, tents: {} } }) })
    expect(library().prefsByConnection).toEqual({
      c1: {
        tables: {
          groupingMode: 'smart',
          hasExplicitGroupingMode: false,
          smartStrategy: 'auto',
          viewDensity: 'compact',
          sortOrder: 'name_asc',
          favoritesOnly: false,
          collapsedGroupIds: ['a'],
          selectedGroupFilter: '__all__',
        },
      },
    })
  })

  test('own groups are shown until the user wants computed ones', async () => {
    const { storage, library, setState } = await start()
    // Asks for the effective preferences, not the stored ones, because having groups changes the
    // outcome without any preference being set.
    const mode = () => {
      const { prefsByConnection, groupsByConnection } = library()
      return getEffectiveCategoryPrefs(prefsByConnection, groupsByConnection, 'c1', 'tables').groupingMode
    }
    expect(mode()).toBe('smart')
    setState({ groupsByConnection: { c1: [group('g1')] } })
    expect(mode()).toBe('custom')
    // Collapsing a group changes the preferences too, but must not count as choosing a grouping
    // mode.
    library().toggleGroupCollapsed('c1', 'tables', 'g1')
    expect(mode()).toBe('custom')
    // An explicit choice wins over the existing groups, even though it names the same mode that
    // applied at the start.
    library().setCategoryPrefs('c1', 'tables', { groupingMode: 'smart' })
    expect(mode()).toBe('smart')
    expect(JSON.parse(storage.get(PREFS_KEY) ?? '')).toEqual(library().prefsByConnection)
  })
})

describe('favourites', () => {
  test('are read as far as they are valid', async () => {
    const orders = { kind: 'table', id: 'Orders' }
    // The extra field `x` is stripped from the first entry, which makes it equal to the second, so
    // one of them remains. The unknown kind and the empty id are dropped. `c2` holds no list and
    // gets no entry.
    const stored = {
      c1: [{ ...orders, x: 1 }, orders, { kind: 'tent', id: 'a' }, { kind: 'view', id: '' }],
      c2: 7,
    }
    const { library } = await start({ [FAVORITES_KEY]: JSON.stringify(stored) })
    expect(library().favoritesMap).toEqual({ c1: [orders] })
  })

  test('are stored with every change, and a connection without any has no entry', async () => {
    const { storage, library } = await start()
    const ref = { kind: 'view', id: 'v' } as const
    // Without a connection nothing is marked and the answer is `false`. Otherwise the result tells
    // whether the item is a favorite after the call.
    expect(library().toggleFavorite(null, ref)).toBe(false)
    expect(library().toggleFavorite('c1', ref)).toBe(true)
    expect(storage.get(FAVORITES_KEY)).toBe('{"c1":[{"kind":"view","id":"v"}]}')
    expect(library().toggleFavorite('c1', ref)).toBe(false)
    // Removing the last favorite removes the connection's key as well, instead of leaving an empty
    // list behind.
    expect(storage.get(FAVORITES_KEY)).toBe('{}')
  })
})

describe('groups', () => {
  test('the first one of a category shows it by own groups, the second leaves the choice', async () => {
    const groups: LibraryGroup[] = []
    const { library } = await start(
      {},
      {
        createGroup: ({ name }) => {
          groups.push(group(name))
          return group(name)
        },
        // Hands out the same array that `createGroup` adds to, so a state fetched after creating
        // already contains the new group.
        getState: (connectionId) => ({ schemaVersion: 1, connectionId, groups, assignments: [] }),
      },
    )
    const create = (name: string) => library().createGroup({ connectionId: 'c1', category: 'tables', name })
    const prefs = () => library().prefsByConnection.c1?.tables
    await create('A')
    expect(prefs()).toMatchObject({ groupingMode: 'custom', selectedGroupFilter: '__all__' })
    // Stands for a choice by the user, which the second group has to respect.
    library().setCategoryPrefs('c1', 'tables', { groupingMode: 'all' })
    await create('B')
    expect(prefs()?.groupingMode).toBe('all')
    expect(library().groupsByConnection.c1).toHaveLength(2)
  })

  test('a deleted one can be brought back for 8 seconds, the last one only', async () => {
    const { library, setState } = await start(
      {},
      {
        deleteGroup: (_, id) => ({
          ok: true,
          deletedGroup: group(id),
          formerAssignments: [assignment(`in ${id}`, id)],
        }),
        // Restoring is refused on purpose, to see that the offer to undo outlives a failed
        // attempt.
        restoreGroup: () => ({ ok: false }),
      },
    )
    setState({
      groupsByConnection: { c1: [group('a'), group('b')] },
      assignmentsByConnection: { c1: [assignment('in a', 'a'), assignment('in b', 'b')] },
    })
    // The view is filtered by the group that is about to go. Its deletion has to reset the filter,
    // which would otherwise point at nothing.
    library().setCategoryPrefs('c1', 'tables', { selectedGroupFilter: 'a' })

    await library().deleteGroup('c1', 'a')
    expect(library().prefsByConnection.c1?.tables?.selectedGroupFilter).toBe('__all__')
    expect(library().assignmentsByConnection.c1).toEqual([assignment('in b', 'b')])
    vi.advanceTimersByTime(7_000)
    await library().deleteGroup('c1', 'b')
    // 14 seconds have passed since `a` was deleted and 7 since `b`. Had the timer of `a` kept
    // running, it would have ended after 8 seconds and taken the offer for `b` with it.
    vi.advanceTimersByTime(7_000)
    expect(library().undoDeleteToast).toMatchObject({
      group: { id: 'b' },
      formerAssignments: [{ itemKey: 'in b' }],
    })
    expect(await library().restoreGroup(group('b'), [])).toBe(false)
    expect(library().undoDeleteToast).not.toBeNull()
    // Completes the 8 seconds of `b`; the failed attempt has not extended them.
    vi.advanceTimersByTime(1_000)
    expect(library().undoDeleteToast).toBeNull()
  })

  test('items move within their category, and a failed request changes nothing', async () => {
    const { library, setState } = await start(
      {},
      {
        // An empty list of keys makes this handler fail, so one test can go through both success
        // and failure.
        setAssignments: ({ itemKeys }) => {
          if (itemKeys.length) return [assignment('Orders', 'b')]
          throw new Error('The disk is full.')
        },
      },
    )
    // Belongs to another category of the same connection and has to survive the move of the table.
    const insight: LibraryAssignment = { ...assignment('i1', 'g'), category: 'insights' }
    setState({ assignmentsByConnection: { c1: [assignment('Orders', 'a'), insight] } })
    const scope = { connectionId: 'c1', category: 'tables' } as const
    await library().assignItems({ ...scope, itemKeys: ['Orders'], groupId: 'b' })
    await expect(library().assignItems({ ...scope, itemKeys: [] })).rejects.toThrow('The disk is full.')
    // The answer has replaced the assignments of `tables` alone, and the failed request after it
    // left them as they were.
    expect(library().assignmentsByConnection.c1).toEqual([insight, assignment('Orders', 'b')])
  })
})

test('a deleted connection leaves nothing but its favourites', async () => {
  const { storage, library, setState } = await start()
  library().recordItemAccess('c1', 'tables', 'Orders')
  // The second connection shows that clearing touches `c1` and nothing else.
  library().recordItemAccess('c2', 'tables', 'Orders')
  library().setCategoryPrefs('c1', 'tables', { favoritesOnly: true })
  library().addFavorites('c1', [{ kind: 'table', id: 'Orders' }])
  // The empty key and the repeated `a` are dropped, and the order of the first appearances is
  // kept.
  library().setSelectedItemKeys(['a', '', 'b', 'a'])
  expect(library().selectedItemKeys).toEqual(['a', 'b'])
  setState({
    groupsByConnection: { c1: [group('a')] },
    undoDeleteToast: { connectionId: 'c1', group: group('b'), formerAssignments: [] },
  })
  library().clearConnectionLibrary('c1')
  // Recency is written with a delay, so the clock has to move on 150 ms before the storage can be
  // checked.
  vi.advanceTimersByTime(150)
  expect(library()).toMatchObject({ groupsByConnection: {}, selectedItemKeys: [], undoDeleteToast: null })
  expect(Object.keys(JSON.parse(storage.get(MRU_KEY) ?? ''))).toEqual(['c2'])
  expect(storage.get(PREFS_KEY)).toBe('{}')
  expect(library().favoritesMap).toEqual({ c1: [{ kind: 'table', id: 'Orders' }] })
})

test('a search text is handed over once, and the selection stays when asked to', async () => {
  const { library } = await start()
  library().setSelectedItemKeys(['a'])
  library().setActiveCategory('views', { initialSearch: 'ord', clearSelection: false })
  // The request also switches the category from `views` to `triggers`, yet leaves the selection
  // and the waiting search text alone.
  library().requestOpenNewGroupModal('c1', 'triggers', [])
  expect(library().pendingNewGroupRequest).toEqual({ connectionId: 'c1', category: 'triggers', seq: 1 })
  expect(library()).toMatchObject({ activeCategory: 'triggers', selectedItemKeys: ['a'] })
  // The first call takes the text and empties it, so the second one gets an empty string.
  expect([library().consumeInitialSearchQuery(), library().consumeInitialSearchQuery()]).toEqual(['ord', ''])
  // Without options, changing the category clears the selection.
  library().setActiveCategory('tables')
  expect(library().selectedItemKeys).toEqual([])
})
