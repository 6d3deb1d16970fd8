/*
 * Checks that stored scorecard settings are repaired where possible and dropped where not. Raw
 * values go through normalizeScorecardConfig or normalizeThresholds, and the results are compared.
 * Unlike toEqual, toStrictEqual also fails on a key that is present but undefined, so it proves
 * that absent settings leave no key behind.
 */
import { expect, test } from 'vitest'
import { DEFAULT_SCORECARD_CONFIG, normalizeScorecardConfig } from './normalizeScorecardConfig'
import { normalizeThresholds } from './normalizeThresholds'

test.each([undefined, null, 7, 'text', [{}], {}])('%j reads as the defaults', (raw) => {
  expect(normalizeScorecardConfig(raw)).toStrictEqual(DEFAULT_SCORECARD_CONFIG)
})

test('complete settings stay as they are, others go', () => {
  // showNotes is false against a default of true, so a fallback on falsy values would fail here.
  const scorecard = { ...DEFAULT_SCORECARD_CONFIG, sortBy: 'name', showNotes: false, periodLabel: 'May' }
  expect(normalizeScorecardConfig({ ...scorecard, other: 1 })).toStrictEqual(scorecard)
})

test('a perspective without a name or colour takes them from its place', () => {
  // The blank id is dropped but keeps its place, so " b " at index 2 becomes Perspective 3 with
  // slot 2.
  const perspectives = [
    { id: 'a', accentSlot: -1, weight: -2 },
    { id: ' ' },
    { id: ' b ', collapsed: true },
    { id: 'b', name: 'Again' },
    { id: 'c', name: ' Sales ', accentSlot: 9, weight: '3' },
  ]
  // Slot 9 wraps round to 1. Weight -2 rises to 0, and the text "3" is no number, so 1 is used.
  expect(normalizeScorecardConfig({ perspectives }).perspectives).toStrictEqual([
    { id: 'a', name: 'Perspective 1', weight: 0, accentSlot: 7 },
    { id: 'b', name: 'Perspective 3', weight: 1, accentSlot: 2, collapsed: true },
    { id: 'c', name: 'Sales', weight: 1, accentSlot: 1 },
  ])
  expect(normalizeScorecardConfig({ perspectives: [] }).perspectives).toEqual([])
})

test('a metric needs an id of its own and a source', () => {
  const actualSource = { kind: 'primary_dataset', valueField: 'v' }
  // The first has no source, and the third has an id that is taken once trimmed. The unknown
  // member "from" is not checked and stays.
  const metrics = [
    { id: 'a' },
    { id: 'b', actualSource, thresholds: { onTrackRatio: 0.9 }, from: 'tomorrow' },
    { id: ' b', actualSource },
  ]
  expect(normalizeScorecardConfig({ metrics }).metrics).toStrictEqual([
    {
      id: 'b',
      name: 'Metric 2',
      weight: 1,
      enabled: true,
      polarity: 'higher_better',
      actualSource,
      targetBinding: { kind: 'none' },
      thresholds: { exceededRatio: 1.05, onTrackRatio: 0.9, atRiskRatio: 0.8, bandWarnMarginRatio: 0.5 },
      from: 'tomorrow',
    },
  ])
})

test('bindings may be under construction, but not half there', () => {
  const read = (singleQueryBindings: object) =>
    normalizeScorecardConfig({ singleQueryBindings }).singleQueryBindings
  const bindings = { metricField: '', actualField: 'v', ownerField: 'who' }
  // An empty text is still a text, so metricField stays, while the unknown rollup goes.
  expect(read({ ...bindings, periodRollup: 'none' })).toStrictEqual(bindings)
  expect(read({ metricField: 'm' })).toBeUndefined()
})

test('adjustments are kept under any name', () => {
  // JSON.parse makes "__proto__" an ordinary key; in an object literal it would set the prototype.
  const rowOverrides = JSON.parse(
    '{"__proto__": {"weight": -1}, "constructor": {"polarity": "up", "note": "n"}, "text": "no"}',
  )
  const read = normalizeScorecardConfig({ rowOverrides }).rowOverrides
  expect(JSON.stringify(read)).toBe('{"__proto__":{"weight":0},"constructor":{"note":"n"}}')
  // With its one entry dropped, the whole member disappears.
  expect(normalizeScorecardConfig({ rowOverrides: { text: 'no' } })).not.toHaveProperty('rowOverrides')
})

// Expected values run exceeded, on track, at risk, margin. In the second row, on track 5 is cut to
// 2 and lifts the missing exceeded ratio from 1.05 to 2.
test.each([
  [{ onTrackRatio: 0.5, atRiskRatio: 0.7 }, [1.05, 0.5, 0.5, 0.5]],
  [{ onTrackRatio: 5, bandWarnMarginRatio: 0 }, [2, 2, 0.8, 0.05]],
  [{ exceededRatio: 9, onTrackRatio: '1' }, [3, 0.95, 0.8, 0.5]],
  [{ exceededRatio: 0.1, atRiskRatio: -1 }, [0.95, 0.95, 0.01, 0.5]],
])('thresholds stay in order: %j', (stored, read) => {
  const { exceededRatio, onTrackRatio, atRiskRatio, bandWarnMarginRatio } = normalizeThresholds(stored)
  expect([exceededRatio, onTrackRatio, atRiskRatio, bandWarnMarginRatio]).toEqual(read)
})
