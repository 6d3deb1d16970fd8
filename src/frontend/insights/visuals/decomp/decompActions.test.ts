/*
 * Runs tree gestures through `resolveDecompAction` and compares the patch and path that come back.
 * `act` derives the tree from the same config that it passes on, so both describe the same levels.
 * The last test follows a path further, into a cross filter and the rows which that filter leaves.
 */
import { expect, test } from 'vitest'
import type { DecompConfig } from '@/shared/insights/decompConfig'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { followCrossFilters } from '@/shared/insights/engine/rows/followCrossFilters'
import { configOf, SALES, treeOf } from '@/shared/insights/testing/testTrees'
import { type DecompAction, pathToCrossFilter, resolveDecompAction } from './decompActions'

const act = (config: DecompConfig, action: DecompAction) =>
  resolveDecompAction(config, treeOf(config), action)
const step = (levelIndex: number, field: string, value: string) => ({ levelIndex, field, value })
const manual = (field: string) => ({ field, splitMode: 'manual' }) as const

test('choosing a member drops the steps below it, and the root only clears the filter', () => {
  // The stored path names only a Buyer step. West is expected in the new path all the same,
  // because the tree resolves an active member for Area by itself.
  const config = configOf(['Area', 'Line', 'Buyer'], { activePath: [step(2, 'Buyer', 'Retail')] })
  const { root, levels } = treeOf(config)
  const path = [step(0, 'Area', 'West'), step(1, 'Line', 'Lamps')]
  expect(act(config, { kind: 'select', node: levels[1]?.nodes[1] ?? root })).toEqual({
    patch: { activePath: path },
    path,
  })
  expect(act(config, { kind: 'select', node: root })).toEqual({ path: [] })
})

test('a lock pins the dimension that a smart level shows, and comes off again', () => {
  const config = configOf([{ field: 'Line', splitMode: 'high' }])
  // The level is stored as Line but shows Area, so Area is what the patch stores. Unlocking then
  // starts from the patched config and leaves Area in place.
  const { patch } = act(config, { kind: 'toggleLock', levelIndex: 0 })
  expect(patch).toEqual({
    expandedDimensions: [{ field: 'Area', splitMode: 'high', locked: true }],
    lockedLevels: [0],
  })
  expect(act({ ...config, ...patch }, { kind: 'toggleLock', levelIndex: 0 }).patch).toEqual({
    expandedDimensions: [{ field: 'Area', splitMode: 'high' }],
    lockedLevels: [],
  })
})

test('a reset keeps the first level and the locked ones with their members', () => {
  const config = configOf(['Area', 'Line', 'Buyer'], {
    lockedLevels: [2],
    activePath: [step(0, 'Area', 'East')],
  })
  // Buyer moves from index 2 to 1 once Line is gone, so its lock and its step are renumbered. Area
  // stays as the first level, but without a lock it loses its step.
  expect(act(config, { kind: 'reset' })).toEqual({
    patch: {
      expandedDimensions: [manual('Area'), { ...manual('Buyer'), locked: true }],
      lockedLevels: [1],
      activePath: [step(1, 'Buyer', 'Retail')],
    },
    path: [],
  })
})

test('a split replaces the levels after its card, and a field of the dataset joins the explain-by fields', () => {
  // The lock on Buyer does not save it here: a split cuts every level after its card.
  const config = configOf(['Area', 'Line', 'Buyer'], { lockedLevels: [2] })
  expect(
    act(config, { kind: 'split', levelIndex: 0, dimension: { field: 'Shop' }, splitMode: 'manual' }),
  ).toEqual({
    patch: {
      expandedDimensions: [manual('Area'), manual('Shop')],
      lockedLevels: [],
      activePath: [step(0, 'Area', 'West')],
      explainByFields: [...config.explainByFields, { field: 'Shop' }],
    },
  })
})

test('behind a level that is left out, gestures reach the level that is shown', () => {
  // Level 0 shows Area instead of Buyer, and the stored Area at 1 then has no level of its own.
  // Line is still addressed as 2, since indexes count stored levels, not shown ones.
  const config = configOf([{ field: 'Buyer', splitMode: 'high' }, 'Area', 'Line'])
  expect(act(config, { kind: 'toggleLock', levelIndex: 2 }).patch?.expandedDimensions?.[2]).toEqual({
    ...manual('Line'),
    locked: true,
  })
  expect(act(config, { kind: 'close', levelIndex: 2 }).path).toEqual([step(0, 'Area', 'West')])
})

test('a path filters the very rows of its last card, blank members too', () => {
  const tree = treeOf(configOf(['Area', 'Line'], { activePath: [step(0, 'Area', '(Blank)')] }))
  const columns = [{ name: 'Area' }, { name: 'Line' }]
  const selection = pathToCrossFilter(tree.resolvedActivePath, 'tile')
  expect(filterRows(SALES, followCrossFilters(columns, [selection]).filters)).toEqual(SALES.slice(-1))
  expect(pathToCrossFilter([], 'tile').values).toEqual([])
})
