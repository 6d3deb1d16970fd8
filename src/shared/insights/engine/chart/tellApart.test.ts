/*
 * Pins down when names lose their middle and when they are left whole.
 */
import { expect, test } from 'vitest'
import { tellApart } from './tellApart'

/**
 * At six pixels a letter, 14 letters (84) fit the 89 usable pixels and 15 (90) do not.
 */
const measure = (text: string) => text.length * 6

test.each([
  [
    'names that begin alike lose their middle',
    ['Category number 1', 'Category number 12'],
    ['Catego…umber 1', 'Catego…mber 12'],
  ],
  [
    'others are left to the chart, which cuts their end',
    ['North of the river', 'South of the river'],
    undefined,
  ],
  [
    'one that fits stays whole',
    ['Category number 1', 'Category number 2', 'Other'],
    ['Catego…umber 1', 'Catego…umber 2', 'Other'],
  ],
])('%s', (_, names, shown) => {
  expect(names.map(tellApart(names, 90, measure))).toEqual(shown ?? names)
})
