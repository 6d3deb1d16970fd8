/*
 * Checks the two texts of a chart's caption: what is on its shelves, and how many groups it has.
 * Each row starts with the expected text.
 */
import { expect, test } from 'vitest'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { VisualType } from '@/shared/insights/visualType'
import { describeExtent, describeShelves } from './describeShelves'

// `Tax` is dropped because a colour field leaves room for one measure. The donut ignores its
// colour field and names its levels instead. Without X, a scatter takes its first measure as X, so
// Price comes last.
test.each<[string, VisualType, InsightEncoding]>([
  ['Count', 'bar', { y: [] }],
  [
    'SUM(Total), Orders by OrderDate (month)',
    'line',
    {
      x: { field: 'OrderDate', dateBucket: 'iso_month' },
      y: [{ field: 'Total' }, { field: 'OrderID', aggregation: 'COUNT', alias: 'Orders' }],
    },
  ],
  [
    'SUM(Total) by Region and Segment',
    'line',
    { x: { field: 'Region' }, y: [{ field: 'Total' }, { field: 'Tax' }], color: { field: 'Segment' } },
  ],
  [
    'SUM(Total) by Region and Country',
    'donut',
    {
      xLevels: [{ field: 'Region' }, { field: 'Country' }],
      y: [{ field: 'Total' }],
      color: { field: 'Segment' },
    },
  ],
  [
    'Sold against Price by Segment',
    'scatter',
    { x: { field: 'Price' }, y: [{ field: 'Sold', aggregation: 'SUM' }], color: { field: 'Segment' } },
  ],
  ['Sold against Price', 'scatter', { y: [{ field: 'Price' }, { field: 'Sold' }] }],
])('%s', (text, visualType, encoding) => {
  expect(describeShelves({ visualType, encoding })).toBe(text)
})

// Months form a timeline and are named at any count above 1. Other groups are mentioned only above
// 24, so 1,600 are and 4 are not.
test.each<[string, InsightEncoding['x'], number]>([
  ['35 months', { field: 'OrderDate', dateBucket: 'iso_month' }, 35],
  ['1,600 groups', { field: 'OrderID' }, 1600],
  ['', { field: 'Status' }, 4],
  ['', undefined, 1],
])('a chart reaches over "%s"', (text, x, groupCount) => {
  expect(describeExtent({ x, y: [] }, groupCount)).toBe(text)
})
