/*
 * Checks the verdicts, the gauges and the written numbers of scorecard metrics, mostly with tables
 * of cases. `evaluate` runs the whole evaluation on the few figures that a case names, so a
 * verdict and a gauge are tested through the same entry point. The number texts are tested apart
 * from it, with the functions that write them.
 */
import { expect, test } from 'vitest'
import type { ScorecardPolarity } from '@/shared/insights/scorecard/scorecardMetric'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import { evaluateMetricMath, type MetricMathInput, resolveScorecardThresholds } from './metricMath'
import {
  formatMetricTarget,
  formatScorecardExportNumber,
  formatScorecardNumber,
  formatTargetDisplay,
  inferFormatFromUnit,
} from './scorecardNumbers'

const thresholds = resolveScorecardThresholds('standard')

/**
 * A figure that a case leaves out is null, and its polarity `higher_better`, so a case spells out
 * only what it depends on.
 */
const evaluate = (input: Partial<MetricMathInput>) =>
  evaluateMetricMath({
    actual: null,
    target: null,
    prior: null,
    polarity: 'higher_better',
    thresholds,
    ...input,
  })

// After the status come the attainment and the score. Attainment may pass 100 or, where higher is
// better, fall below 0, while the score stays between the two. For 18 against a ceiling of 20 the
// ratio is 1 + 2 / 20, which gives 110 and 100.
test.each<[ScorecardPolarity, number, number, string, number, number]>([
  ['higher_better', 105, 100, 'exceeded', 105, 100],
  ['higher_better', 0.285, 0.3, 'on_track', 95, 95],
  ['higher_better', 80, 100, 'at_risk', 80, 80],
  ['higher_better', 79.9, 100, 'off_track', 79.9, 79.9],
  ['higher_better', -20, 100, 'off_track', -20, 0],
  ['higher_better', -40, -50, 'exceeded', 120, 100],
  ['higher_better', 5, 0, 'exceeded', 100, 100],
  ['higher_better', 0, 0, 'on_track', 100, 100],
  ['higher_better', -1, 0, 'off_track', 0, 0],
  ['lower_better', 18, 20, 'exceeded', 110, 100],
  ['lower_better', 50, 20, 'off_track', 0, 0],
  ['lower_better', -3, 0, 'on_track', 100, 100],
  ['lower_better', 0.1, 0, 'off_track', 0, 0],
])('%s, %d against %d is %s', (polarity, actual, target, status, attainment, score) => {
  expect(evaluate({ polarity, actual, target })).toMatchObject({
    status,
    attainmentPct: expect.closeTo(attainment),
    score0to100: expect.closeTo(score),
  })
})

// After the status come the distance to the nearest bound and the score. 50 lies 5 below a band
// that is 15 wide, a third of its width, and half of that third is taken off: 83.33. Bands without
// width are measured by a fifth of their middle, or by 1 around zero.
test.each([
  [62, 70, 55, 'on_track', 0, 100],
  [50, 55, 70, 'at_risk', -5, 83.33],
  [80, 55, 70, 'off_track', 10, 66.67],
  [70.01, 55, 70, 'at_risk', 0.01, 99],
  [9, 10, 10, 'at_risk', -1, 75],
  [-1, 0, 0, 'off_track', -1, 50],
])('%d against the band from %d to %d is %s', (actual, bandMin, bandMax, status, delta, score) => {
  expect(evaluate({ polarity: 'target_band', actual, bandMin, bandMax })).toMatchObject({
    status,
    deltaVsTarget: expect.closeTo(delta),
    score0to100: expect.closeTo(score),
  })
})

test('what lacks a figure or has failed is not scored, but still compared with its prior', () => {
  // NaN counts as a missing figure, not as a bad one.
  expect(evaluate({ actual: Number.NaN, target: 1 }).status).toBe('no_target')
  // A single bound makes no band, and the target doesn't stand in for it.
  expect(evaluate({ polarity: 'target_band', actual: 1, target: 1, bandMin: 0 }).status).toBe('no_target')
  // The fall from 100 to 90 is still reported, and is favorable because lower is better.
  expect(
    evaluate({ polarity: 'lower_better', actual: 90, target: 100, prior: 100, error: 'Gone' }),
  ).toMatchObject({
    status: 'error',
    score0to100: null,
    deltaVsPriorPct: -10,
    priorTrendFavorable: true,
  })
})

test("a metric's own thresholds refine the scorecard's", () => {
  // The 0.99 asked for comes back as 0.98: an override isn't simply taken as it stands.
  expect(resolveScorecardThresholds('strict', undefined, { atRiskRatio: 0.99 })).toMatchObject({
    exceededRatio: 1.02,
    atRiskRatio: 0.98,
  })
  // `custom` without thresholds of its own equals the standard preset.
  expect(resolveScorecardThresholds('custom')).toEqual(thresholds)
})

// 125 lies exactly at the end of a scale to 1.25 × 100, so it doesn't overflow yet. Without a
// target, 50 gets a pad of 7.5. On the scale from -38 to 118, zero stands at 38 / 156.
test.each<[Partial<MetricMathInput>, object]>([
  [
    { actual: 125, target: 100 },
    { actualPct: 100, targetPct: 80, isOverflow: false },
  ],
  [
    { actual: 150, target: 100 },
    { actualPct: 100, isOverflow: true, overflowPct: 25 },
  ],
  [{ actual: 50 }, { scaleMax: 57.5, targetPct: null }],
  [
    { actual: -20, target: 100 },
    { scaleMin: -38, scaleMax: 118, zeroPct: expect.closeTo(24.36) },
  ],
  [
    { actual: 62, bandMin: 55, bandMax: 70, polarity: 'target_band' },
    { scaleMax: 81.25, bandStartPct: expect.closeTo(67.69) },
  ],
])('the gauge of %o', (input, geometry) => {
  expect(evaluate(input).bullet).toMatchObject(geometry)
})

// The flag asks for compact numbers, and the last two columns are the texts on screen and in
// exports. They may differ in decimals or in where the sign and symbol stand. A percentage with
// the unit `%` is written as it is, whereas 1.18 without a unit becomes 118 %.
test.each<[number, ValueFormat, string, boolean, string, string]>([
  [1234.5, { style: 'currency' }, '', false, '$1,235', '$1,234.50'],
  [15_200_000, { style: 'currency' }, '', true, '$15.2M', '$15.2M'],
  [1_400_000, { style: 'currency', decimals: 0 }, '', true, '$1.4M', '$1.4M'],
  [5, { style: 'currency', currencyCode: 'XX' }, '', false, '$5.00', '$5'],
  [0.8, { style: 'percent' }, '%', false, '0.8%', '0.8%'],
  [1.18, { style: 'percent' }, '', false, '118.0%', '118%'],
  [45, { style: 'percent' }, '', false, '45.0%', '45%'],
  [5, { style: 'number', decimals: 2 }, 'x', false, '5.00x', '5x'],
  [-1200, {}, ' € ', false, '-1,200 €', '-€1,200'],
  [12_345, {}, 'kg', true, '12.3K kg', '12.3K kg'],
])(
  '%d as %o with "%s" reads alike on screen and in exports',
  (value, format, unit, compact, screen, exported) => {
    // The order of the two writers must match that of the expected texts.
    const texts = [formatScorecardNumber, formatScorecardExportNumber].map((write) =>
      write(value, format, unit, compact),
    )
    expect(texts).toEqual([screen, exported])
  },
)

test('targets show their band or their ceiling, and units their format', () => {
  const ceiling = { polarity: 'lower_better', target: 5 } as const
  expect([formatTargetDisplay(ceiling), formatMetricTarget(ceiling)]).toEqual(['≤ 5', '5'])
  const band = { polarity: 'target_band', target: null, bandMin: 10, bandMax: 20 } as const
  // A currency sign goes before both bounds, a word once after them.
  const bands = ['', 'days', '$'].map((unitSuffix) => formatMetricTarget({ ...band, unitSuffix }))
  expect([formatTargetDisplay(band), ...bands]).toEqual(['10–20', '10–20', '10–20 days', '$10–$20'])
  // A currency code is recognized despite spaces and small letters; another unit stays a suffix,
  // and a blank one gives nothing.
  expect([' eur ', 'hrs', ' '].map((unit) => inferFormatFromUnit(unit))).toEqual([
    { format: { style: 'currency', currencyCode: 'EUR', decimals: 0 } },
    { unitSuffix: 'hrs' },
    {},
  ])
})
