import { expect, test } from 'vitest'
import type { QueryGraphJoin } from '@/shared/designer/queryGraphIr'
import { fitCards, keepInSight, listHeights } from './canvasGeometry'
import { formatShortDataType, listCardColumns } from './cardColumns'
import { drawJoinLines, HEADER_HANDLE, type PlacedCard } from './flowRecords'

const join = (sourceTableId: string, targetTableId: string, column = 'id'): QueryGraphJoin => ({
  id: sourceTableId + targetTableId,
  sourceTableId,
  sourceColumn: column,
  targetTableId,
  targetColumn: column,
  joinType: 'INNER',
})

const row = (ids: string): PlacedCard[] =>
  [...ids].map((tableId, index) => ({
    tableId,
    x: 24 + 280 * index,
    y: 20,
    width: 216,
    height: 200,
    columnNames: ['ID'],
  }))

test('a line finds its rows in any spelling, from left to right, and goes round the cards between', () => {
  expect(
    drawJoinLines([join('b', 'a'), join('a', 'c', ''), join('a', 'd'), join('a', 'gone')], row('abcd')),
  ).toMatchObject([
    { source: 'a', target: 'b', sourceHandle: 'ID', data: { isReversed: true, detour: undefined } },
    { targetHandle: HEADER_HANDLE, data: { detour: { left: 304, right: 520, y: 234 } } },
    { data: { detour: { left: 304, right: 800, y: 258 } } },
  ])
})

test('a card that the catalog lacks has a row for each tick and each join', () => {
  const table = {
    id: 'a',
    schema: '',
    name: 'a',
    alias: 'a',
    position: { x: 0, y: 0 },
    selectedColumns: ['x', 'ID'],
  }
  const columns = listCardColumns(table, [join('a', 'b'), join('c', 'a', 'k'), join('a', 'd', '')], null)
  expect(columns.map(({ name }) => name)).toEqual(['x', 'ID', 'k'])
})

test('cards are fitted from the top, and too many from the left', () => {
  const pane = { width: 1000, height: 400 }
  expect(fitCards(row('a'), pane)).toEqual({ x: 40, y: -8, zoom: 1 })
  expect(fitCards(row('abcdefghijkl'), pane)).toEqual({ x: -1, y: 1, zoom: 0.55 })
  expect(fitCards(row('abcdefghijkl'), pane, row('abcdefghijkl').at(-1)).x).toBe(-850)
})

test.each([
  [{ x: -50, y: -50 }, 100, { x: 12, y: -8 }],
  [{ x: 99.6, y: 900 }, 100, { x: 100, y: 656 }],
  [{ x: 20, y: 900 }, 2000, { x: 20, y: -8 }],
])('a card at %j of height %i stays in sight', (position, height, kept) => {
  expect(keepInSight(position, { x: 0, y: 12, zoom: 0.5 }, 400, height)).toEqual(kept)
})

test('a list expands only where that gains more than 20 px', () => {
  expect(listHeights(1, 291)).toMatchObject({ compact: 160, expanded: 180, canExpand: false })
  expect(listHeights(1, 292)).toMatchObject({ canExpand: true, expandedCard: 292 })
})

test.each([
  ['DECIMAL(10,2)', 'DEC'],
  ['nvarchar (max)', 'TEXT'],
  ['datetime2', 'DATE'],
  ['timestamp with time zone', 'TS'],
  ['uniqueidentifier', 'UNIQUEID'],
  ['', ''],
])('%s is labelled %s', (type, label) => {
  expect(formatShortDataType(type)).toBe(label)
})
