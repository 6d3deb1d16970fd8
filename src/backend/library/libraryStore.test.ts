/*
 * Tests the groups and their items through the public methods of LibraryStore, and in the last
 * block also by writing the file directly. One store serves all tests, because the state is in the
 * file and not in the object. The tests expect to begin with an empty library, so the
 * isolateStorage call has to come before them. Only the date is faked, which makes the times in
 * the records predictable.
 */
import { existsSync, writeFileSync } from 'node:fs'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { libraryFile } from './libraryFile'
import { LibraryStore } from './libraryStore'

isolateStorage()

const library = new LibraryStore()
/**
 * As a constant the category keeps its literal type, which the inputs of the store ask for.
 */
const scope = { connectionId: 'c1', category: 'tables' } as const

const create = (name: string, initialItemKeys: string[] = []) =>
  library.createGroup({ ...scope, name, initialItemKeys })
/**
 * Goes through getState, so the names come in their sorted order and from all categories of the
 * connection.
 */
const names = () => library.getState('c1').groups.map((group) => group.name)
const itemsOf = (groupId: string) =>
  library
    .getState('c1')
    .assignments.filter((assignment) => assignment.groupId === groupId)
    .map((assignment) => assignment.itemKey)

beforeEach(() => {
  // Other timers stay real. A test that needs a later time sets the clock itself.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-01-01T00:00:00Z') })
})
afterEach(() => {
  vi.useRealTimers()
})

describe('groups', () => {
  test('take the next place and colour of their category', () => {
    expect(create('  Key   accounts ')).toMatchObject({
      name: 'Key accounts',
      colorToken: 'series1',
      icon: 'folder',
      sortOrder: 0,
    })
    const second = create('B')
    expect(create('C')).toMatchObject({ colorToken: 'series3', sortOrder: 2 })
    // C moves from 2 down to 1, so D gets place 2 and the third colour again.
    library.deleteGroup('c1', second.id)
    expect(create('D')).toMatchObject({ colorToken: 'series3', sortOrder: 2 })
    // Another category starts at 0 and may use the name D once more.
    expect(library.createGroup({ ...scope, category: 'views', name: 'D' })).toMatchObject({ sortOrder: 0 })
  })

  // Each row spoils one part of an otherwise valid input. The parsed JSON is untyped, which lets a
  // category through that the compiler would refuse, and 49 characters are one too many.
  test.each([
    [{ name: 'finance' }, 'A group named "Finance" already exists in this category.'],
    [{ name: ' \n ' }, 'Group name is required.'],
    [{ name: 'x'.repeat(49) }, 'Group name must be 48 characters or fewer.'],
    [{ connectionId: ' ' }, 'connectionId is required to create a library group.'],
    [{ category: JSON.parse('"favorites"') }, 'Unsupported library category: "favorites".'],
  ])('%j is refused, and changes nothing', (input, message) => {
    create('Finance')
    expect(() => library.createGroup({ ...scope, name: 'New', ...input })).toThrow(message)
    // The list is read again to show that the refusal came before any write.
    expect(names()).toEqual(['Finance'])
  })

  test('may change the casing of their own name, but not take another', () => {
    const group = create('Finance')
    create('Sales')
    const rename = (name: string) => library.updateGroup({ connectionId: 'c1', groupId: group.id, name })
    expect(rename('FINANCE')?.name).toBe('FINANCE')
    expect(() => rename('sales')).toThrow('A group named "Sales" already exists')
    // The id is right but the connection isn't, so the group counts as not found.
    expect(library.updateGroup({ connectionId: 'c2', groupId: group.id, name: 'X' })).toBeNull()
  })

  test('come back from deletion with their items and place, under a free name', () => {
    // The name has the full length, so a number fits only if the name is shortened.
    const lost = create('x'.repeat(48), ['dbo.Orders'])
    create('Other')
    const deletion = library.deleteGroup('c1', lost.id)
    // While the group is gone, both its name, in other casing, and its item are taken.
    create('X'.repeat(48), ['dbo.Orders'])
    // Narrows the type, so that the deleted group can be read below.
    if (!deletion.ok) throw new Error('The group was not found.')

    expect(library.restoreGroup(deletion.deletedGroup, deletion.formerAssignments)).toEqual({ ok: true })
    const restored = library.getState('c1').groups.find((group) => group.id === lost.id)
    expect(restored).toMatchObject({ name: `${'x'.repeat(44)} (2)`, sortOrder: 0, createdAt: lost.createdAt })
    // The item is listed once: restoring took it out of the group that had it in the meantime.
    expect(library.getState('c1').assignments).toMatchObject([{ itemKey: 'dbo.Orders', groupId: lost.id }])
  })

  test('that the wanted order leaves out follow, and only moved ones count as changed', () => {
    const [a, b, c] = [create('A'), create('B'), create('C')]
    // A month later, a group that is written anew can be told by its updatedAt.
    vi.setSystemTime(new Date('2026-02-01T00:00:00Z'))
    const reordered = library.reorderGroups('c1', 'tables', [c.id, 'unknown', b.id, c.id])
    expect(reordered.map((group) => group.name)).toEqual(['C', 'B', 'A'])
    // C goes from 2 to 0 and A from 0 to 2. B stays at 1 and so keeps its date.
    expect(reordered.map((group) => group.updatedAt === a.updatedAt)).toEqual([false, true, false])
    expect(names()).toEqual(['C', 'B', 'A'])
  })
})

describe('items', () => {
  test('are in one group of their category at most, and never taken for another of a like name', () => {
    const first = create('First', ['Users', 'users', 'users ', ' ', 'users'])
    // Five keys make three items: casing and a trailing space set keys apart, while the blank one
    // and the second "users" are dropped.
    expect(itemsOf(first.id)).toEqual(['Users', 'users', 'users '])
    const second = create('Second')
    library.setAssignments({ ...scope, itemKeys: ['users'], groupId: second.id })
    expect([itemsOf(first.id), itemsOf(second.id)]).toEqual([['Users', 'users '], ['users']])
    // No group is given, so both items leave theirs. The answer is what remains in the category,
    // here the one item in Second.
    expect(library.setAssignments({ ...scope, itemKeys: ['Users', 'users '] })).toMatchObject([
      { itemKey: 'users' },
    ])
    expect(() => library.setAssignments({ ...scope, itemKeys: ['a'], groupId: 'gone' })).toThrow(
      'Target library group "gone" does not exist.',
    )
  })

  test('leave their groups when they are deleted, ids in their exact casing', () => {
    // Both connections hold the same two keys, which shows whether a removal stays within its
    // connection.
    for (const connectionId of ['c1', 'c2'])
      library.createGroup({ connectionId, category: 'insights', name: 'G', initialItemKeys: ['a1', 'A1'] })
    expect(library.removeItemAssignments('c1', 'insights', ['A1'])).toBe(1)
    // Without a connection "a1" goes from c1 and c2, which makes two.
    expect(library.removeItemAssignments(null, 'insights', ['a1'])).toBe(2)
    // Only "A1" of c2 is left by now, and an empty list of valid keys removes it.
    expect(library.pruneStale('c2', 'insights', [])).toEqual({ removed: 1 })
    // The group stays, even with nothing in it.
    expect(library.getState('c2')).toMatchObject({ groups: [{ name: 'G' }], assignments: [] })
  })

  test('keep their place under a new key', () => {
    // The new key is taken already, so rekeying has to replace its assignment as well.
    const group = create('G', ['old', 'new'])
    expect(library.rekeyItem('c1', 'tables', 'old', 'new')).toBe(true)
    expect(itemsOf(group.id)).toEqual(['new'])
    // The old key has no assignment any more, so there is nothing to rekey.
    expect(library.rekeyItem('c1', 'tables', 'old', 'newer')).toBe(false)
  })
})

test('computed groups become own ones; namesakes are one group', () => {
  const finance = create('Finance')
  // The first bucket joins the Finance that exists. "Empty" and "EMPTY" make one group, and the
  // blank name is skipped together with its item "c".
  const { createdGroups, groups, assignments } = library.promoteSmartGroups({
    ...scope,
    buckets: [
      { name: 'finance', colorToken: 'series8', itemKeys: ['a', 'b'] },
      { name: 'Empty', itemKeys: [] },
      { name: ' ', itemKeys: ['c'] },
      { name: 'EMPTY', itemKeys: ['b'] },
    ],
  })
  expect(createdGroups).toMatchObject([{ name: 'Empty', colorToken: 'series2', sortOrder: 1 }])
  expect(groups).toEqual([finance, ...createdGroups])
  // Two buckets claim "b", and it ends up in the later one.
  expect(assignments.map(({ itemKey, groupId }) => [itemKey, groupId])).toEqual([
    ['a', finance.id],
    ['b', createdGroups[0]?.id],
  ])
})

test('items that the user has grouped stay there, and make no empty group', () => {
  const mine = create('Mine', ['a', 'b'])
  const { createdGroups, keptItemCount } = library.promoteSmartGroups({
    ...scope,
    buckets: [
      { name: 'Finance', itemKeys: ['a', 'c'] },
      { name: 'Sales', itemKeys: ['a', 'b'] },
    ],
  })
  // Finance is made for "c" alone, and Sales isn't made because the user has grouped both its
  // items. "a" is in two buckets but counts once, so two items were kept.
  expect([createdGroups.map(({ name }) => name), keptItemCount]).toEqual([['Finance'], 2])
  expect([itemsOf(mine.id), itemsOf(createdGroups[0]?.id ?? '')]).toEqual([['a', 'b'], ['c']])
})

describe('a project', () => {
  // Makes a group with one item and returns it as an export carries it.
  const carried = () => {
    const group = create('Finance', ['a'])
    const { libraryGroupsByConnection, libraryAssignmentsByConnection } = library.exportForConnections([
      'c1',
      'c2',
    ])
    // c2 has no groups, so it doesn't appear in the export at all.
    expect(Object.keys(libraryGroupsByConnection)).toEqual(['c1'])
    return {
      group,
      groups: libraryGroupsByConnection.c1 ?? [],
      assignments: libraryAssignmentsByConnection.c1 ?? [],
    }
  }

  test('merged into its own connection joins the groups of the same name', () => {
    const { group, groups, assignments } = carried()
    // The group is replaced by one with another id and other casing, so that only the name can
    // bring them together.
    library.deleteGroup('c1', group.id)
    const namesake = create('FINANCE')
    expect(library.importBatch({ groups, assignments, mode: 'merge' })).toEqual({
      groupsWritten: 0,
      assignmentsWritten: 1,
    })
    expect(itemsOf(namesake.id)).toEqual(['a'])
  })

  test('merged after its groups were renamed joins what has the name now', () => {
    // The first two records rename A to B and B to C. The third then has to join the former A
    // under its new name, and the fourth takes the name A, which is free again.
    const [a, b] = [create('A'), create('B')]
    library.importBatch({
      groups: [
        { ...a, name: 'B' },
        { ...b, name: 'C' },
        { ...b, id: 'new', name: 'b' },
        { ...b, id: 'last', name: 'A' },
      ],
      assignments: [{ ...scope, itemKey: 'x', groupId: 'new', assignedAt: '' }],
      mode: 'merge',
    })
    // Four records leave three groups, since the third was not written as one of its own.
    expect(names().sort()).toEqual(['A', 'B', 'C'])
    expect(itemsOf(a.id)).toEqual(['x'])
  })

  test('copied beside them gets numbered names, and can be taken back whole', () => {
    const { group, groups, assignments } = carried()
    const before = library.getAllSnapshot()
    // With another id only the name clashes, which is the case that gets a number.
    const incoming = groups.map((own) => ({ ...own, id: 'fresh' }))
    library.importBatch({
      groups: incoming,
      assignments: assignments.map((own) => ({ ...own, groupId: 'fresh' })),
    })
    expect(names()).toEqual(['Finance', 'Finance (2)'])
    // An item can't be in two groups of a category, so the copy takes "a" away from the original.
    expect([itemsOf(group.id), itemsOf('fresh')]).toEqual([[], ['a']])
    library.restoreAllSnapshot(before)
    expect(library.getAllSnapshot()).toEqual(before)
  })
})

describe('the file', () => {
  test('is written only by a change', () => {
    // Reading before anything was written gives an empty library and creates no file.
    expect(library.getState('c1').groups).toEqual([])
    // This promotion and the deletion after it find nothing to do, so neither may write.
    library.promoteSmartGroups({ ...scope, buckets: [{ name: ' ', itemKeys: ['a'] }] })
    library.deleteByConnection('c1')
    expect(existsSync(libraryFile.getFilePath())).toBe(false)
  })

  test('may hold anything: valid records are kept, each id and item once', () => {
    const group = create('Kept', ['a'])
    const { groups, assignments } = library.getAllSnapshot()
    // The stored file has a second group with the same id, one with an unknown colour and a
    // negative place, and a number instead of a record. One assignment names a category that isn't
    // its group's, and another repeats an item.
    const stored = {
      groups: [
        ...groups,
        { ...group, name: 'Twin' },
        { ...group, id: 'odd', colorToken: 'red', sortOrder: -1 },
        7,
      ],
      assignments: [
        ...assignments,
        { ...assignments[0], category: 'views' },
        { ...assignments[0], assignedAt: 'later' },
      ],
    }
    writeFileSync(libraryFile.getFilePath(), JSON.stringify(stored))
    // Of two groups with one id the first is kept, but of two assignments of one item the later.
    // The odd group stays, with its colour and place replaced by valid ones.
    expect(library.getAllSnapshot()).toMatchObject({
      groups: [group, { id: 'odd', colorToken: 'series1', sortOrder: 0 }],
      assignments: [{ itemKey: 'a', groupId: group.id, assignedAt: 'later' }],
    })
    // JSON that breaks off is read as an empty library and doesn't throw.
    writeFileSync(libraryFile.getFilePath(), '{"groups": [')
    expect(names()).toEqual([])
  })
})
