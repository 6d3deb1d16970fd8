/*
 * Checks the list of recently used items from three sides: recording an access, reading back a
 * stored list, and choosing what a sidebar section shows. Small whole numbers stand in for the
 * clock, often the index of a loop, so the expected timestamps can be counted by hand.
 */
import { describe, expect, test } from 'vitest'
import { compareNames } from '@/shared/library/compareNames'
import { recordMruEntry, removeMruEntry, sanitizeMruEntries } from './recency'
import { recordLibraryMruAccess, removeLibraryMruItem } from './recencyMap'
import { resolveSidebarTopItems } from './recencyRanking'

describe('an access', () => {
  test('counts for the very item', () => {
    // The index serves as the time. Users is used at 0 and 3, which gives a count of 2 and a last
    // access of 3. Keys differing in case or a trailing space remain separate items, so removing
    // "users" leaves two.
    const map = ['Users', 'users', 'users ', 'Users'].reduce(
      (accesses, key, now) => recordLibraryMruAccess(accesses, 'c1', 'tables', key, now),
      {},
    )
    const used = { lastAccessedAt: 3, accessCount: 2 }
    expect(removeLibraryMruItem(map, 'c1', 'tables', 'users')).toMatchObject({
      c1: { tables: [{ itemKey: 'Users', ...used }, { itemKey: 'users ' }] },
    })
  })

  test('comes first even when the clock was set back, and the oldest of 31 goes', () => {
    // The 30 further accesses, at times 0 to 29, push the first entry out of a list that holds 30.
    const many = Array.from({ length: 30 }, (_, index) => `t${index}`).reduce(
      (entries, key, index) => recordMruEntry(entries, key, index),
      recordMruEntry([], 'oldest', 0),
    )
    expect(many.map((entry) => entry.itemKey)).not.toContain('oldest')
    // The clock says 5, but the list already holds 29, so the new entry takes 29 and a count of 1.
    expect(recordMruEntry(many, 'new', 5)[0]).toEqual({ itemKey: 'new', lastAccessedAt: 29, accessCount: 1 })
  })

  test('without a key changes nothing', () => {
    const entries = recordMruEntry([], 'a', 1)
    expect([recordMruEntry(entries, ' '), removeMruEntry(entries, ' ')]).toEqual([entries, entries])
  })
})

test('a stored list is read as far as it is valid', () => {
  const stored = [
    7,
    { itemKey: ' ' },
    { itemKey: ' T ', accessCount: -3 },
    { itemKey: ' T ', accessCount: 9 },
    { itemKey: 'u', accessCount: 2.7, lastAccessedAt: 5 },
    ...Array.from({ length: 40 }, (_, index) => ({ itemKey: `more${index}` })),
  ]
  // The number and the blank key are skipped, and the second " T " loses to the first. A count of
  // -3 becomes 1 and 2.7 becomes 2. Two valid entries leave room for 28 of the 40 that follow.
  const entries = sanitizeMruEntries(stored)
  expect(entries).toHaveLength(30)
  expect(entries.slice(0, 2)).toEqual([
    { itemKey: ' T ', lastAccessedAt: 0, accessCount: 1 },
    { itemKey: 'u', lastAccessedAt: 5, accessCount: 2 },
  ])
})

describe('the top of a sidebar section', () => {
  // Padding to two digits makes the order by name equal the order by number.
  const tables = Array.from({ length: 12 }, (_, index) => ({
    fullName: `T${String(index).padStart(2, '0')}`,
  }))
  const top = (items: typeof tables, keys: string[]) =>
    resolveSidebarTopItems(
      items,
      keys.map((itemKey, index) => ({ itemKey, lastAccessedAt: index, accessCount: 1 })),
      (table) => table.fullName,
      (a, b) => compareNames(a.fullName, b.fullName),
    )

  test('shows what was used last, then the rest by name; what is gone takes no place', () => {
    // T11 has the latest time and leads although its key is passed last. Two used tables and seven
    // by name fill the nine places, and three of the twelve are left out.
    const { visible, totalCount, showLibraryRow } = top([...tables].reverse(), ['T07', 'dropped', 'T11'])
    expect(visible.map((table) => table.fullName).join(' ')).toBe('T11 T07 T00 T01 T02 T03 T04 T05 T06')
    expect([totalCount, showLibraryRow]).toEqual([12, true])
  })

  test('leads to the Library only when something is left out', () => {
    expect(top(tables.slice(0, 9), [])).toMatchObject({ totalCount: 9, showLibraryRow: false })
  })
})
