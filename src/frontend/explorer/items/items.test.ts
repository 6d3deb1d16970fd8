/*
 * Tests two things on the same sample items: which starred references turn into rows under each
 * role, and what the explorer filter finds together with the library category that follows from
 * it.
 */
import { expect, test } from 'vitest'
import { groupOf } from '@/frontend/library/testing/testGroup'
import { getItemLabel } from '@/frontend/state/items/explorerItem'
import { buildItemLists } from '@/frontend/state/items/itemLists'
import { resolveConnectionFavorites } from '@/frontend/state/items/useItemLists'
import { sourcesWith } from '@/frontend/state/testing/testItems'
import type { FavoriteRef } from '@/shared/library/favoriteRef'
import { ROLE_PRESETS } from '@/shared/roles/rolePresets'
import { filterItems, pickBestSearchLibraryCategory } from './filterItems'
import { buildGroupNames } from './groupNames'

const lists = buildItemLists(sourcesWith())

/**
 * Some of these must fall out: 'sales.orders' differs from the first entry in case alone, and
 * 'sales.Totals' is starred as a table although it is a view, so neither key is found.
 */
const starred: FavoriteRef[] = [
  { kind: 'table', id: 'sales.Orders' },
  { kind: 'function', id: 'dbo.Rate' },
  { kind: 'table', id: 'sales.orders' },
  { kind: 'table', id: 'sales.Totals' },
  { kind: 'localFile', id: 'sample' },
  { kind: 'localFile', id: 'server' },
  { kind: 'insight', id: 'i' },
  { kind: 'savedQuery', id: 'deleted' },
  { kind: 'savedQuery', id: 'q' },
]

test.each([
  ['developer', ['sales.Orders', 'dbo.Rate', 'Insight i', 'Query q']],
  ['analyst', ['sales.Orders', 'Insight i', 'Query q']],
  ['dba', ['sales.Orders', 'dbo.Rate', 'Query q']],
] as const)(
  'a %s sees the favourites that exist and are shown, in the order of starring',
  (role, expected) => {
    const capabilities = ROLE_PRESETS[role].defaultCapabilities
    const resolved = resolveConnectionFavorites(starred, buildItemLists(sourcesWith({ capabilities })))
    expect(resolved.map(getItemLabel)).toEqual(expected)
  },
)

const groupNames = buildGroupNames(
  [groupOf('a', 'views', 'Order Reports')],
  [
    {
      connectionId: 'a',
      category: 'views',
      itemKey: 'sales.Totals',
      groupId: 'Order Reports',
      assignedAt: '',
    },
  ],
)

// ' ORD ' becomes 'ord'. It finds sales.Orders by its label and sales.Totals only by its group,
// 'order reports'; tables are listed before views, so the category is 'tables'. 'nothing' has no
// first match and ends at the fallback.
test.each([
  [' ORD ', ['sales.Orders', 'sales.Totals'], 'tables'],
  ['reports', ['sales.Totals'], 'views'],
  ['query', ['Query q'], 'savedQueries'],
  ['profile', ['Profile file'], 'tables'],
  ['nothing', [], 'tables'],
])(
  'the filter "%s" looks at names and groups, and the library goes on where it begins to match',
  (text, found, category) => {
    const matches = filterItems(lists, text, groupNames)
    expect(matches.map(getItemLabel)).toEqual(found)
    expect(pickBestSearchLibraryCategory(matches)).toBe(category)
  },
)
