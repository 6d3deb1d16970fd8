/*
 * Runs small scorecards through normalising, evaluation and both exports, then checks the
 * picture's markup and the table rows against literal values. The two data rows add up to 104.256,
 * which makes rounding visible: formatted texts show 104.26, while the flat dataset keeps the full
 * number. The picture's size, escaping, gap messages and crowded units are checked, most of them
 * in both layouts.
 */
import { expect, test } from 'vitest'
import { DEFAULT_PALETTE } from '@/frontend/appearance/palettes'
import { toChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { buildScorecardResult } from '@/shared/insights/engine/scorecard/buildScorecardResult'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import { metricOf, tableOf } from '@/shared/insights/testing/testMetrics'
import { buildScorecardSvgMarkup } from './scorecardSvg'
import { buildScorecardFlatExportDataset, buildScorecardSummaryTable } from './scorecardTables'

const theme = toChartTheme(DEFAULT_PALETTE.light, 'light')
const own = { kind: 'primary_dataset', valueField: 'amount' } as const

/**
 * Settings are spread last, so a case can override the mode or period label. The result and the
 * picture come from the same normalised config, which lets a test compare tables and markup for
 * one evaluation.
 */
const evaluate = (settings: Partial<ScorecardConfig>, rowsTruncated = false) => {
  const config = normalizeScorecardConfig({ mode: 'multi_metric', periodLabel: 'Q3', ...settings })
  const result = buildScorecardResult({ rows: [{ amount: 100 }, { amount: 4.256 }], rowsTruncated, config })
  return { result, picture: buildScorecardSvgMarkup(result, theme, config, 'Goals & more') }
}

/**
 * The metrics differ just in name, so a change in height comes from their count, owner or layout.
 * Five rows grow from 482 to 552 with owners, which is 14 for each row.
 */
const several = (count: number, owner?: string) =>
  Array.from({ length: count }, (_, index) => metricOf(`m${index}`, own, { owner }))

test.each<[string, Partial<ScorecardConfig>, number]>([
  ['five rows', { metrics: several(5) }, 482],
  ['five rows with owners', { metrics: several(5, 'Ann') }, 552],
  ['seven cards', { metrics: several(7), layoutMode: 'bento' }, 698],
  [
    'next to nothing',
    { metrics: several(1), periodLabel: '', showHealthHeader: false, showPerspectives: false },
    180,
  ],
])('the picture of %s', (_, config, height) => {
  const { picture } = evaluate(config)
  expect(picture).toMatchObject({ width: 1080, height })
  // Optional parts of a drawing are written as conditions that can yield false, so a part that
  // isn't dropped before joining would show up here as text.
  expect(picture.svgMarkup).not.toMatch(/NaN|undefined|false/)
})

test.each(['matrix', 'bento'] as const)(
  'errors and missing rows are told in %s and in both tables, and no text is markup',
  (layoutMode) => {
    // The first name would be an element if it weren't escaped. The second metric reads a table
    // that isn't loaded, so its error must replace the note "Hidden" in the tables.
    const metrics = [
      metricOf('<script>', own, { note: 'Late' }),
      metricOf('Lost', tableOf('Gone'), { note: 'Hidden' }),
    ]
    const { result, picture } = evaluate({ metrics, layoutMode, showNotes: false }, true)
    expect(picture.svgMarkup).toContain('>First 2 rows<')
    expect(picture.svgMarkup).toContain('>! Source &quot;Gone&quot; not loaded<')
    expect(picture.svgMarkup).not.toContain('<script>')

    // Turning notes off affects the picture, not the tables: "Late" is still expected here, after
    // the gap message.
    const comments = ['First 2 rows · Late', 'Error: Source "Gone" not loaded']
    const { rows, totalsRow } = buildScorecardSummaryTable(result)
    expect(rows).toEqual([
      ['General', '<script>', '104.26', '100', '—', '—', 'Not Scored', '—', comments[0]],
      ['General', 'Lost', '—', '—', '—', '—', 'Error', '—', comments[1]],
    ])
    expect(totalsRow?.join('|')).toBe(
      'Composite Health|0 of 2 KPIs scored|—|100.0|—|—|No Target|—|Q3 (0 Exceeded · 0 On Track · 0 At Risk · 0 Off Track)',
    )
    // Here the actual is unrounded and the status is its code, unlike the texts of the summary
    // table. Columns that aren't named in the expectation aren't compared.
    expect(buildScorecardFlatExportDataset(result).rows).toMatchObject([
      { Actual: 104.256, DeltaVsTarget: null, BandMin: null, Status: 'no_target', Note: comments[0] },
      { Actual: null, Status: 'error', Note: comments[1] },
    ])
  },
)

test.each(['matrix', 'bento'] as const)(
  'a unit that has no room in %s is left out, so that no figure covers another',
  (layoutMode) => {
    const metrics = [
      metricOf('Weight', own, { unitSuffix: 'kg' }),
      metricOf('Demand', own, { unitSuffix: 'customers per quarter' }),
    ]
    const { svgMarkup } = evaluate({ metrics, layoutMode }).picture
    // Comparing the complete list of matches also proves that the long unit appears in no text.
    // The target may have words before it, so just its ending is fixed.
    expect(svgMarkup.match(/>[^<]*(kg|customers)[^<]*</g)).toEqual([
      '>104.26 kg<',
      expect.stringMatching(/100 kg<$/),
    ])
  },
)
