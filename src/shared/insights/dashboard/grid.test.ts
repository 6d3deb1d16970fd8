/*
 * Checks where tiles end up: first how stored or missing cells are resolved into a grid, then what
 * a move, a resize or a step makes of it, and last how pixels become sizes and cells. Most cases
 * compare a short text of the places. A tile of the default height takes 9 row units and the grid
 * has 12 columns, which explains the recurring rows 9 and 18 and the column 6 for half a width. A
 * long pseudo-random run covers combinations that the tables don't.
 */
import { expect, test } from 'vitest'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import { tileOf } from '@/shared/insights/testing/testTiles'
import { applyGridMove, applyGridResize, applyGridStep, computeDragTargetCell } from './arrangeTiles'
import { rectsOverlap, resolveDashboardGrid } from './grid'
import { computeResizedTileLayout, getTileRowUnits } from './tileSize'

const at = (id: string, col: number, row: number, colSpan = 6, order = 0) =>
  tileOf(id, { layout: { col, row, colSpan, order } })

/** Such as "A 0,0 B 6,0", in the order of the list. */
const places = (tiles: DashboardTile[] = []) => {
  // Reads resolved places, not stored ones. A step that returns undefined falls back to the empty
  // list and gives an empty text.
  const grid = resolveDashboardGrid(tiles)
  return tiles.map(({ id }) => `${id} ${grid.get(id)?.col},${grid.get(id)?.row}`).join(' ')
}

/**
 * Has no cell, so it goes to the first open slot.
 */
const loose = (id: string, colSpan: number, order: number) => tileOf(id, { layout: { colSpan, order } })

// In the last case column 11 is too far right for a width of 6 and becomes 6, and row -4 becomes
// 0. B's column is not a finite number, so B counts as unplaced and fills the hole at 0,0.
test.each([
  [
    'new tiles fill the rows by their order',
    [loose('C', 12, 2), loose('A', 6, 0), loose('B', 6, 1)],
    'C 0,9 A 0,0 B 6,0',
  ],
  [
    'a hole higher up is filled first',
    [at('A', 0, 0), at('B', 0, 9, 3), loose('C', 4, 0)],
    'A 0,0 B 0,9 C 6,0',
  ],
  ['of two in one cell the later goes below', [at('A', 0, 0, 6, 1), at('B', 0, 0, 6, 0)], 'A 0,9 B 0,0'],
  ['free rows above a tile stay', [at('A', 0, 20)], 'A 0,20'],
  ['a tile beyond the edge is brought in', [at('A', 11, -4), at('B', Number.NaN, 0)], 'A 6,0 B 0,0'],
])('%s', (_, tiles, expected) => expect(places(tiles)).toBe(expected))

// A dropped at row 12 still overlaps B, which covers rows 9 to 17, so B is pushed below and A
// returns to the top. At row 20 it is clear of B, and B rises first.
test.each([
  ['B', 0, 3, 'A 0,9 B 0,0'],
  ['A', 0, 12, 'A 0,0 B 0,9'],
  ['A', 0, 20, 'A 0,9 B 0,0'],
  ['B', 11, 10, 'A 0,0 B 6,0'],
  ['gone', 6, 0, 'A 0,0 B 0,9'],
])('of two stacked tiles %s is dropped at %i,%i: %s', (id, col, row, expected) => {
  expect(places(applyGridMove([at('A', 0, 0), at('B', 0, 9)], id, { col, row }))).toBe(expected)
})

// B can't start at 8 with 6 columns, so it shifts to 6 and covers part of A. A goes down to 9 and
// pushes C on to 18. C asked for 1 column and gets the minimum of 3.
test('a widened tile stays within the grid, and all get their cell and reading order', () => {
  const tiles = applyGridResize([at('A', 0, 0, 8), at('B', 8, 0, 4), loose('C', 1, 0)], 'B', { colSpan: 6 })
  expect(tiles.map(({ layout }) => layout)).toEqual([
    { col: 0, row: 9, colSpan: 8, rowSpan: 1, order: 1 },
    { col: 6, row: 0, colSpan: 6, rowSpan: 1, order: 0 },
    { col: 0, row: 18, colSpan: 3, rowSpan: 1, order: 2 },
  ])
})

test.each([
  ['A', 'right', 'A 8,0 B 0,0 C 0,9'],
  ['B', 'left', 'A 8,0 B 0,0 C 0,9'],
  ['C', 'right', 'A 0,0 B 4,0 C 1,9'],
  ['C', 'up', 'A 0,9 B 4,0 C 0,0'],
  ['A', 'down', 'A 0,9 B 4,0 C 0,0'],
  ['A', 'left', ''],
  ['A', 'up', ''],
  ['B', 'down', ''],
] as const)('%s steps %s: %s', (id, direction, expected) => {
  const tiles = [at('A', 0, 0, 4), at('B', 4, 0, 8), at('C', 0, 9, 3)]
  expect(places(applyGridStep(tiles, id, direction))).toBe(expected)
})

test('however tiles are moved and sized, none covers another', () => {
  // A fixed seed repeats the same sequence in each run, so a failure can be reproduced.
  let seed = 7
  const random = (below: number) => {
    seed = (seed * 48271) % 2147483647
    return seed % below
  }
  let tiles = Array.from({ length: 14 }, (_, order) => loose(`T${order}`, 3 + random(10), order))
  for (let turn = 0; turn < 300; turn++) {
    const id = `T${random(14)}`
    tiles =
      turn % 2
        ? applyGridMove(tiles, id, { col: random(12), row: random(90) })
        : applyGridResize(tiles, id, { colSpan: random(13), heightPx: random(800) })
    // Checks the stored layouts, since resolving them again would move overlapping tiles apart and
    // hide the fault. Tiles left without a cell would share -1,-1 and be caught as overlapping.
    const stored = tiles.map((tile) => ({
      id,
      col: -1,
      row: -1,
      ...tile.layout,
      rowUnits: getTileRowUnits(tile),
    }))
    expect(stored.filter((a) => stored.some((b) => a !== b && rectsOverlap(a, b)))).toEqual([])
  }
})

// The first and third case run into the limits for height, 144 and 760. In the second, 312 + 68 =
// 380 becomes 384, so heights snap to steps. A KPI may shrink to 2 columns, other tiles to 3.
test.each([
  [false, 0, -900, { colSpan: 6, heightPx: 144, rowSpan: 1 }],
  [false, 151, 68, { colSpan: 8, heightPx: 384, rowSpan: 2 }],
  [false, -900, 900, { colSpan: 3, heightPx: 760, rowSpan: 2 }],
  [true, -900, -168, { colSpan: 2, heightPx: 144, rowSpan: 2 }],
])('a corner (of a KPI: %s) dragged by %i,%i', (isKpi, deltaX, deltaY, size) => {
  const start = { startWidthPx: 588, startHeightPx: 312, gridWidthPx: 1188 }
  expect(computeResizedTileLayout({ ...start, deltaX, deltaY, isKpi })).toEqual(size)
})

test('a dragged tile aims at the nearest cell in which it is whole', () => {
  const aim = (leftPx: number, topPx: number) =>
    computeDragTargetCell({ leftPx, topPx, gridWidthPx: 1188, colSpan: 6 })
  expect([aim(250, 54), aim(2000, -80)]).toEqual([
    { col: 3, row: 2 },
    { col: 6, row: 0 },
  ])
})
