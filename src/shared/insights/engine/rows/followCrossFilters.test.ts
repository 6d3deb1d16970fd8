import { expect, test } from 'vitest'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import { filterRows } from './filterRows'
import { describeUnfollowed, followCrossFilters } from './followCrossFilters'

const columns = ['Region', 'day', 'amount'].map((name) => ({ name }))
const rows = [
  { Region: 'East', day: '2023-03-01', amount: 1 },
  { Region: 'West', day: '2024-03-09', amount: 2 },
  { Region: null, day: '2024-04-01', amount: 3 },
]
const select = (field: string, values: string[], more: Partial<CrossFilter> = {}): CrossFilter => ({
  sourceTileId: 't',
  field,
  values,
  ...more,
})
const west = [select('Region', ['West'])]

test.each<[string, CrossFilter, kept: number[], unfollowed: string | undefined]>([
  ['finds its column in any case', select('REGION', ['East']), [1], undefined],
  ['may be blank', select('Region', ['(Blank)']), [3], undefined],
  ['may be a month', select('day', ['Mar'], { dateBucket: 'month' }), [1, 2], undefined],
  ['leaves the rows without its column', select('planet', ['Mars']), [1, 2, 3], 'Not filtered by planet'],
  ['without values is none', select('planet', []), [1, 2, 3], undefined],
  [
    'counts with those above it',
    select('day', ['2024'], { dateBucket: 'year', extraPredicates: west }),
    [2],
    undefined,
  ],
  [
    'leaves those above it in force',
    select('planet', ['Mars'], { extraPredicates: west }),
    [2],
    'Not filtered by planet',
  ],
  [
    'holds without those above it',
    select('region', ['West'], { extraPredicates: [select('Planet', ['Mars']), select('Planet', ['X'])] }),
    [2],
    'Not filtered by Planet',
  ],
])('a selected condition %s', (_, selection, kept, note) => {
  const { filters, unfollowed } = followCrossFilters(columns, [selection])
  expect(filterRows(rows, filters).map(({ amount }) => amount)).toEqual(kept)
  expect(describeUnfollowed(unfollowed)).toBe(note)
})
