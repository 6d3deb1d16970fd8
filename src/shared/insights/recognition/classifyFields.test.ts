/*
 * Pins down how columns get their kind, geographic role and statistics. Most cases go through a
 * helper that classifies a single column; those that depend on a neighboring column call the
 * classifier with a whole table. The long tables set similar names or cells against each other, so
 * a changed rule shows up as one failing row.
 */
import { expect, test } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import type { FieldOverride } from '@/shared/insights/fieldOverride'
import { classifyFields } from './classifyFields'

/** The kind and role of a single column. */
const classify = (name: string, cells: CellValue[], dataType = 'text', override?: FieldOverride) => {
  // Each cell becomes a row of its own with one key. Without an override, undefined is passed on
  // and the classifier's empty default applies.
  const rows = cells.map((cell) => Object.fromEntries([[name, cell]]))
  const [field] = classifyFields(
    [{ name, dataType }],
    rows,
    override && Object.fromEntries([[name, override]]),
  )
  return field!
}

/**
 * Repeats the whole group, not each cell: five times a number and a dash makes ten cells.
 */
const times = (count: number, ...cells: CellValue[]) => Array.from({ length: count }, () => cells).flat()

// Neither name nor cells decide alone. Country codes count under "country" but not under "region"
// or "department", while "country" keeps its role even for places that don't exist. The second
// assertion ties the kind to the role.
test.each<[string, CellValue[], string]>([
  ['lat', [40.7, '-33.9'], 'latitude'],
  ['store_latitude', [40.7], 'latitude'],
  ['lat', [120, 40], 'none'],
  ['pickup_lng', [-74], 'longitude'],
  ['zip', [2134, 90210], 'postal_code'],
  ['zip', [12, 400], 'none'],
  ['ship_postal_code', ['M5V 3L9', '75001'], 'postal_code'],
  ['ship_state', ['CA', 'TX', 'Ohio'], 'state'],
  ['state', [1, 2, 3, 4, 5], 'none'],
  ['order_state', ['CA', 'NY'], 'none'],
  ['ship_status', ['France', 'Germany'], 'none'],
  ['country', ['Narnia', 'Mordor'], 'country'],
  ['ship_country', ['Narnia', 'Mordor'], 'none'],
  ['billing_city', ['Paris', 'Atlantis'], 'city'],
  ['town', ['Little Snoring', 'Atlantis', 'Paris'], 'city'],
  ['town', [1, 2, 3], 'none'],
  ['region', ['France', 'Germany', 'Japan'], 'country'],
  ['country', ['FR', 'JP', 'GB', 'CO'], 'country'],
  ['department', ['IT', 'HR', 'PR'], 'none'],
  ['region', ['CA', 'IN', 'GA', 'CO'], 'none'],
  ['region', ['France'], 'none'],
  ['main dish', [...times(9, 'Turkey'), 'Tofurkey'], 'none'],
  ['region', ['France', 'East', 'West', 'North'], 'none'],
  ['answer', ['No', 'No'], 'none'],
  ['unit', ['KG', 'ML', 'CM'], 'none'],
])('%s with %j has the role %s', (name, cells, role) => {
  const field = classify(name, cells)
  expect(field.geoRole).toBe(role)
  expect(field.kind === 'geo').toBe(role !== 'none')
})

// The mixed columns mark the tolerance: 19 numbers among 20 cells make a measure, 18 don't. Dashes
// aren't held against a column, as five of them among eleven cells show. Ones and zeros together
// read as a flag, whereas ones alone need a name such as "is_paid".
test.each<[string, string, CellValue[], string]>([
  ['amount', 'text', [1234, 12500.5], 'measure'],
  ['amount', 'text', ['1.250', '850'], 'dimension'],
  ['amount', 'text', [...times(19, 5), 'n/a'], 'measure'],
  ['amount', 'text', [...times(18, 5), 'n/a', 'n/a'], 'dimension'],
  ['amount', 'text', [...times(5, 1234.5, '-'), 7], 'measure'],
  ['amount', 'decimal(10,2)', [], 'measure'],
  ['year', 'int', [2023, 2024], 'dimension'],
  ['EnrollYear', 'int', [1998, 2024], 'dimension'],
  ['vintage', 'year', [1998, 2024], 'dimension'],
  ['took', 'interval', ['1 day 02:00:00'], 'dimension'],
  ['ThisYear', 'int', [1998, 20240], 'measure'],
  ['Code', 'int', [7, 8], 'dimension'],
  ['order_number', 'int', [7, 8], 'dimension'],
  ['CustomerID', 'int', [7, 8], 'dimension'],
  ['userid', 'int', [7, 8], 'dimension'],
  ['IncidentLat', 'real', [40.7, 41.2], 'dimension'],
  ['ReportsTo', 'int', [7, 8], 'dimension'],
  ['paid', 'int', [7, 8], 'measure'],
  ['paid', 'int', [0, 1], 'dimension'],
  ['paid', 'int', [1, 1], 'measure'],
  ['is_paid', 'int', [1, 1], 'dimension'],
  ['paid', 'bit', [5, 6], 'dimension'],
  ['paid', 'number', [true, false], 'dimension'],
  ['day_of', 'timestamp', [], 'date'],
  ['opens', 'time without time zone', ['10:00:00'], 'dimension'],
  ['day_of', 'text', ['2024-01-15', '2024/1/5', '2024-01', '2024-01-15T10:30:00Z', 'soon'], 'date'],
  ['day_of', 'text', ['15/01/2024', '16/01/2024'], 'dimension'],
  ['day_of', 'bigint', [1709632800000], 'dimension'],
])('%s of type %s with %j is a %s', (name, dataType, cells, kind) => {
  expect(classify(name, cells, dataType).kind).toBe(kind)
})

test('the first 200 values are summed up, however late they begin', () => {
  // The 1000 nulls are skipped and the sample fills up with 0 to 199. It ends before the numbers
  // start again at 250 and before the empty text, hence 200 distinct values and a maximum of 199.
  const cells = [...times(1000, null), ...Array.from({ length: 300 }, (_, index) => index % 250), '']
  expect(classify('amount', cells).stats).toEqual({
    sampleSize: 200,
    nonNullCount: 200,
    distinctCount: 200,
    minNumber: 0,
    maxNumber: 199,
  })
})

test('a date column knows its first and last day in UTC', () => {
  // Half past eleven at two hours behind UTC is already 01:30 on the 6th, which makes that the
  // last day. The text "soon" is no day and drops out.
  const { stats } = classify(
    'at',
    ['2024-03-05T23:30:00-02:00', '2024-01-15', 'soon', 1709632800000],
    'datetime',
  )
  expect([stats.minDate, stats.maxDate]).toEqual(['2024-01-15', '2024-03-06'])
  expect(classify('at', [], 'datetime').stats).not.toHaveProperty('minDate')

  // Day 400 counted from 1 January 2024 is 3 February 2025. A range taken from the first 200
  // values would end in July 2024.
  const days = Array.from({ length: 400 }, (_, day) => new Date(Date.UTC(2024, 0, 1 + day)).toISOString())
  expect(classify('at', days, 'datetime').stats.maxDate).toBe('2025-02-03')
})

const FRENCH = ['France', 'Japan']

// A kind other than 'geo' alone leaves the role at 'none', and a role alone settles the kind as
// well. Where both are given, both stay, even if they seem to disagree.
test.each<[FieldOverride, CellValue[], string, string]>([
  [{ kind: 'measure' }, FRENCH, 'measure', 'none'],
  [{ geoRole: 'city' }, [1, 2], 'geo', 'city'],
  [{ kind: 'geo' }, [1, 2], 'geo', 'none'],
  [{ geoRole: 'none' }, FRENCH, 'dimension', 'none'],
  [{ kind: 'measure', geoRole: 'latitude' }, FRENCH, 'measure', 'latitude'],
])('the user says %j', (override, cells, kind, geoRole) => {
  // Plain objects inherit a property called "constructor", so a column of that name mustn't pick
  // up anything from an empty row or an empty set of overrides.
  expect(classify('constructor', cells, 'text', override)).toMatchObject({
    kind,
    geoRole,
    isOverridden: true,
  })
})

test('an empty override changes nothing, nor does one for another column', () => {
  expect(classify('region', FRENCH, 'text', {})).not.toHaveProperty('isOverridden')
  expect(classifyFields([{ name: 'constructor', dataType: 'text' }], [{}], {})[0]).toMatchObject({
    kind: 'dimension',
  })
})

test('a period column tells the time where the rows follow it', () => {
  // Repeated periods don't break the order, and running backwards is an order too; a single step
  // back among steps forward is not.
  const isTimeline = (cells: CellValue[]) => classify('period', cells).stats.isTimeline ?? false
  expect(isTimeline(['Q3 2023', 'Q4 2023', 'Q4 2023', 'Q1 2024'])).toBe(true)
  expect(isTimeline(['Q3 2023', 'Q1 2024', 'Q4 2023'])).toBe(false)
  expect(isTimeline(['Feb 24', 'Jan 24', 'Dec 23', 'Nov 23'])).toBe(true)
})

test('dates that all stand for a month or a year are known as such', () => {
  const stepOf = (...days: string[]) => classify('at', days, 'date').stats.step
  // Repeated days count once, so January and February remain, both in 2024. In the last case
  // January holds two different days, which rules out any step.
  expect(stepOf('2024-01-01', '2024-02-01', '2024-02-01')).toBe('month')
  expect(stepOf('2023-12-31', '2024-12-31')).toBe('year')
  expect(stepOf('2024-01-01', '2024-01-02', '2024-02-01')).toBeUndefined()
})

test('numbers that are all alike are keys, but beside a date of their own they were measured', () => {
  const kindBeside = (dayOf: (row: number) => string) => {
    const rows = Array.from({ length: 30 }, (_, row) => ({
      month: dayOf(row),
      employed: 151_000_000 + ((row * 7919) % 30) * 9000,
    }))
    const columns = ['month', 'employed'].map((name) => ({ name, dataType: '' }))
    return classifyFields(columns, rows)[1]?.kind
  }
  // Thirty different days give each row a date of its own. With three days shared by ten rows
  // each, the same numbers count as keys.
  expect(kindBeside((row) => `${1990 + row}-01-01`)).toBe('measure')
  expect(kindBeside((row) => `${1990 + (row % 3)}-01-01`)).toBe('dimension')
})
