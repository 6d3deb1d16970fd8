/*
 * Tests the breakdown from rows to drawn paths: the values of the cards, the choice of the open
 * path, smart splits, percentages, number texts and the layout. Most cases build a tree with
 * `treeOf` and compare a short text form of it, such as the labels of a level or the path as
 * 'Area=East'. The values are checked against SQLite, which works them out independently from the
 * same rows.
 */
import Database from 'better-sqlite3'
import { describe, expect, test } from 'vitest'
import type { RowValues } from '@/shared/data/cellValue'
import { readTexts } from '@/shared/insights/engine/rows/readTexts'
import { fieldOf } from '@/shared/insights/testing/testFields'
import { configOf, SALES, treeOf } from '@/shared/insights/testing/testTrees'
import { buildDecompTree } from './buildDecompTree'
import { cardRect, computeDecompLayout, edgeTo } from './computeDecompLayout'
import type { DecompTreeResult } from './decompTree'
import { formatDecompNumber } from './formatDecompNumber'

const labelsOf = ({ levels }: DecompTreeResult, position = 0) =>
  levels[position]?.nodes.map(({ label }) => label)
const pathOf = (tree: DecompTreeResult) =>
  tree.resolvedActivePath.map(({ field, value }) => `${field}=${value}`)
/**
 * One row for each area, so that an area's sum or average is just the amount given for it.
 */
const areas = (...amounts: number[]) =>
  amounts.map((Amount, index) => ({ Area: `A${index}`, Line: 'L', Amount }))

test.each([
  ['SUM', 'SUM(Amount)'],
  ['AVG', 'AVG(Amount)'],
  ['MIN', 'MIN(Amount)'],
  ['MAX', 'MAX(Amount)'],
  ['COUNT', 'COUNT(Amount)'],
  ['COUNT_DISTINCT', 'COUNT(DISTINCT Amount)'],
] as const)('every card of %s is what SQLite finds, the folded ones too', (aggregation, sql) => {
  // 4 and 11 have no common factor, so every area has all 11 lines. Some amounts are null, as for
  // i = 5, where 25 - 20 gives 5, and some are negative, as for i = 97, which gives -20.
  const database = new Database(':memory:').exec(`
    CREATE TABLE Sales AS WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 900)
    SELECT 'A' || (i % 4) AS Area, 'L' || (i % 11) AS Line, nullif(i * i % 97 - 20, 5) AS Amount FROM n`)
  const rows = database.prepare<[], RowValues>('SELECT * FROM Sales').all()
  const ask = (where: string) => database.prepare(`SELECT ${sql} FROM Sales WHERE ${where}`).pluck().get()
  const { root, levels } = treeOf(configOf(['Area', 'Line']), rows, { aggregation })
  const { nodes = [], parent } = levels[1] ?? {}
  // The last card is the fold and has no name in the data. SQLite gets its rows as those that are
  // in none of the lines shown.
  const shown = nodes.slice(0, -1).map(({ rawValue }) => `'${rawValue}'`)
  const lines = [...shown.map((line) => `= ${line}`), `NOT IN (${shown.join()})`]

  expect(root.value).toBe(ask('true'))
  // 8 of the 11 lines have their own card.
  expect(nodes.at(-1)?.label).toBe('+ 3 more items…')
  expect(nodes.map(({ value }) => value)).toEqual(
    lines.map((line) => ask(`Area = '${parent?.rawValue}' AND Line ${line}`)),
  )
})

describe('the path', () => {
  test('follows what is stored, and takes the first member where that is gone', () => {
    // The second step names a line that the rows of East do not have, so that level falls back to
    // its first member.
    const activePath = [
      { levelIndex: 0, field: 'Area', value: 'East' },
      { levelIndex: 1, field: 'Line', value: 'Sofas' },
    ]
    const tree = treeOf(configOf(['Area', 'Line'], { activePath }))
    expect(pathOf(tree)).toEqual(['Area=East', 'Line=Lamps'])
    // Lamps make up 60 percent of East, and East 20 percent of everything, which gives 12. The bar
    // is measured against the parent here.
    expect(tree.levels[1]?.activeNode).toMatchObject({
      id: '0:East|1:Lamps',
      percentOfParent: 60,
      percentOfTotal: 12,
      barFraction: 0.6,
    })
  })

  test('is never folded away', () => {
    const activePath = [{ levelIndex: 0, field: 'Area', value: 'A3' }]
    const tree = treeOf(configOf(['Area'], { activePath, maxNodesPerLevel: 2 }), areas(4, 3, 2, 1))
    expect(labelsOf(tree)).toEqual(['A0', 'A3', '+ 2 more items…'])
    // The two areas between A0 and A3 are folded: 3 + 2.
    expect(tree.levels[0]?.nodes.at(-1)).toMatchObject({ value: 5, recordCount: 2 })
  })

  test.each([
    ['05/03/2024', undefined, '2024-03-05'],
    ['2024-03-05', undefined, '2024-03-05'],
    ['2024-03-05T00:00:00.000Z', undefined, '2024-03-05'],
    ['05/03/2024', 'iso_month', '2024-03'],
  ] as const)('finds the day that was stored as %s', (value, dateBucket, member) => {
    const columns = [{ name: 'Sold', dataType: 'text', nullable: true }]
    // 13/04/2024 can only be read with the day first, so 05/03/2024 is the fifth of March. Its
    // amount, 8, lies between the other two, so falling back to the largest would not find it.
    const days = ['13/04/2024', '05/03/2024', '06/05/2024'].map((Sold, index) => ({
      Sold,
      Amount: 9 - index,
    }))
    const level = { field: 'Sold', dateBucket, splitMode: 'manual' } as const
    const activePath = [{ levelIndex: 0, field: 'Sold', dateBucket, value }]
    const tree = treeOf(configOf([level], { activePath }), readTexts({ columns, rows: days, rowCount: 3 }))
    expect(pathOf(tree)).toEqual([`Sold=${member}`])
  })

  test('skips a level that repeats a dimension, and the next keeps its number', () => {
    expect(treeOf(configOf(['Area', 'Area', 'Line'])).levels.map(({ levelIndex }) => levelIndex)).toEqual([
      0, 2,
    ])
  })

  test('has ids that no value can break', () => {
    // The second value ends in half a surrogate pair, which becomes U+FFFD, or %EF%BF%BD in the
    // id.
    const rows = ['a:b|c', 'cut \uD83D'].map((Area) => ({ Area, Amount: 1 }))
    expect(treeOf(configOf(['Area']), rows).levels[0]?.nodes.map(({ id }) => id)).toEqual([
      '0:a%3Ab%7Cc',
      '0:cut%20%EF%BF%BD',
    ])
  })

  test('is empty without rows', () => {
    const tree = treeOf(configOf(['Area', { field: 'Line', splitMode: 'high' }]), [])
    // The second level is still there, with no cards: `labelsOf` gives an empty list and not
    // undefined.
    expect([tree.root.value, tree.root.barFraction, labelsOf(tree, 1), pathOf(tree)]).toEqual([
      null,
      0,
      [],
      [],
    ])
  })
})

describe('a smart split', () => {
  test.each([
    [{ splitMode: 'high' }, 'Area=West'],
    [{ splitMode: 'low' }, 'Area=(Blank)'],
    [{ splitMode: 'low', locked: true }, 'Line=Lamps'],
  ] as const)('%j leads to %s', (level, step) => {
    // The level is set up with Line. The unlocked cases move on to Area, where they find their
    // highest or lowest member, while the locked one stays with Line.
    const tree = treeOf(configOf([{ field: 'Line', ...level }]))
    expect(pathOf(tree)).toEqual([step])
    expect(tree.levels[0]?.activeNode?.smartDirection).toBe(level.splitMode)
  })

  test('passes over a dimension with one member, which would always be highest', () => {
    const activePath = [{ levelIndex: 0, field: 'Area', value: 'East' }]
    // The level asks for Buyer but ends up with Line, because the search passes over Buyer within
    // East.
    const tree = treeOf(configOf(['Area', { field: 'Buyer', splitMode: 'high' }], { activePath }))
    expect(pathOf(tree)).toEqual(['Area=East', 'Line=Lamps'])
  })
})

test('averages are compared with their parent, and their bars with each other', () => {
  const [first, second] =
    treeOf(configOf(['Area']), areas(30, -10), { aggregation: 'AVG' }).levels[0]?.nodes ?? []
  // The average of 30 and -10 is 10, so the changes are 20 / 10 and -20 / 10. The bars are
  // measured against 30, the larger of the two.
  expect(first).toMatchObject({ percentOfParent: null, vsParentDeltaPercent: 200, barFraction: 1 })
  expect(second).toMatchObject({ isNegative: true, vsParentDeltaPercent: -200, barFraction: 1 / 3 })
})

test('without a measure rows are counted, and the dataset offers its other fields', () => {
  const tree = buildDecompTree({
    rows: SALES,
    encoding: { y: [] },
    config: configOf(['Area'], {
      explainByFields: [{ field: 'Area' }, { field: 'Sold', dateBucket: 'year' }],
    }),
    classifiedFields: [
      fieldOf('Area', 'dimension'),
      fieldOf('Sold', 'date'),
      fieldOf('Line', 'dimension'),
      fieldOf('Amount', 'measure'),
    ],
  })
  // Area is used by the level and Amount is a measure, so neither is offered. Sold is listed once,
  // by year, though the dataset has it too.
  expect(tree.root).toMatchObject({ label: 'Row Count', value: 6 })
  expect([...tree.availableDimensions, ...tree.moreDatasetDimensions].map(({ label }) => label)).toEqual([
    'Sold (Year)',
    'Line',
  ])
})

test.each([
  [
    [1.2, 0.8],
    ['120%', '80%'],
  ],
  [
    [12, 0.8],
    ['12%', '0.8%'],
  ],
])('the percentages %j have one scale', (amounts, texts) => {
  // 0.8 reads as 80% beside 1.2 but as 0.8% beside 12, as the scale belongs to the tree and not to
  // a single value.
  const tree = treeOf(configOf(['Area']), areas(...amounts), {
    aggregation: 'AVG',
    format: { style: 'percent' },
  })
  expect(tree.levels[0]?.nodes.map(({ value }) => formatDecompNumber(value, tree))).toEqual(texts)
})

describe('the layout', () => {
  test('centres the columns and joins them', () => {
    // With the `level_max` scale the largest card has a full bar, so its band is 16 thick at the
    // card, from 154 to 170.
    const layout = computeDecompLayout(treeOf(configOf(['Area'], { scaleMode: 'level_max' })))
    expect(layout).toMatchObject({
      totalWidth: 616,
      totalHeight: 420,
      rootRect: { x: 24, y: 190, w: 224, h: 84 },
    })
    const placed = layout.columns.flatMap((column) =>
      column.level.nodes.map((node) => ({ ...cardRect(column, node.rank), ...edgeTo(column, node) })),
    )
    // Three cards take 200 in all and are centred on 232, at a distance of 70 from each other.
    expect(placed.map(({ y }) => y)).toEqual([132, 202, 272])
    // The line leaves the root at 228, 4 above its centre of 232, and the band is 10 thick there,
    // from 223 to 233.
    expect(placed[0]).toMatchObject({
      linePath: 'M 248,228 C 285.44,228 282.56,162 320,162',
      ribbonPath: 'M 248,223 C 285.44,223 282.56,154 320,154 L 320,170 C 282.56,170 285.44,233 248,233 Z',
    })
  })

  test('keeps the root in view beside a long column, and children beside their parent', () => {
    const config = configOf(['Area', 'Line'], {
      maxNodesPerLevel: 0,
      activePath: [{ levelIndex: 0, field: 'Area', value: 'A90' }],
    })
    const { rootRect, columns } = computeDecompLayout(treeOf(config, areas(...Array(100).fill(1))), {
      keepsPathInView: true,
    })
    // The root is centred in the first view, at 232 - 42. The child of A90 is as high as its
    // parent's card, so it starts at the same place: the top at 64, then 90 cards of 70.
    expect([rootRect.y, columns[1]?.firstCard.y]).toEqual([190, 64 + 90 * 70])
  })
})

test('whole dollars keep a decimal once they are shortened', () => {
  const tree = treeOf(configOf([]), SALES, { format: { style: 'currency', decimals: 0 } })
  // The third argument asks for the short form. 12.5 is too small to be shortened and so keeps to
  // the format's 0 decimals.
  expect([3_490_000, 2500.5, 12.5].map((value) => formatDecompNumber(value, tree, true))).toEqual([
    '$3.5M',
    '$2.5K',
    '$13',
  ])
  expect(formatDecompNumber(2500.5, tree)).toBe('$2,501')
})
