/*
 * Checks what the exports of a tree contain: the texts and size of the SVG picture, the rows of
 * the summary table and those of the flat dataset. The trees come from the shared sample data,
 * except for the picture, which needs one overlong label.
 */
import { expect, test } from 'vitest'
import { DEFAULT_PALETTE } from '@/frontend/appearance/palettes'
import { toChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { resolveDecompColors } from '@/frontend/insights/visuals/decomp/nodeColors'
import { configOf, SALES, treeOf } from '@/shared/insights/testing/testTrees'
import { buildDecompSvgMarkup } from './decompSvg'
import { buildDecompFlatExportDataset, buildDecompSummaryTable } from './decompTables'

const colors = resolveDecompColors('active_path', toChartTheme(DEFAULT_PALETTE.light, 'light'))
const textsOf = (svg: string) => [...svg.matchAll(/>([^<>]+)<\/text>/g)].map(([, text]) => text)

test('the picture has title, path and badges, and cuts a long label before its value', () => {
  const config = configOf([{ field: 'Area', splitMode: 'high', locked: true }])
  const rows = [{ Area: 'Clearwater Manufacturing #164', Amount: 123_400 }]
  const { svgMarkup, width, height } = buildDecompSvgMarkup(
    treeOf(config, rows, { format: { style: 'currency' } }),
    config,
    colors,
    '',
  )
  // The height is the 420 of the tree plus the 56 of the header band.
  expect([width, height]).toEqual([616, 476])
  expect(textsOf(svgMarkup)).toEqual([
    'SUM(Amount) Decomposition',
    'SUM(Amount) ($123.4K)  ›  Clearwater Manufacturing #164 (100.0%)',
    'Area · ★ High · Locked',
    ...['SUM(Amount)', '$123.4K', '1 rows'],
    ...[expect.stringMatching(/^Clearwater M\w{3,9}…$/), '$123.4K', '100.0%'],
  ])
})

test('the summary lists the path and every member at its end, and counts the others', () => {
  const { headers, rows, leftOut } = buildDecompSummaryTable(
    treeOf(configOf(['Area', 'Line']), SALES, { aggregation: 'AVG' }),
  )
  expect(headers.slice(3)).toEqual(['AVG(Amount)', 'vs Parent', '% of Total'])
  // Averages don't add up, so the shares are changes against the parent: Desks at 30 is 20% above
  // West's 25, and Lamps at 15 is 40% below it.
  expect(rows.slice(1)).toEqual([
    ['Level 1', 'Area', 'West', '25', '+50.0%', '—'],
    ['Level 2', 'Line', 'Desks', '30', '+20.0%', '—'],
    ['Level 2', 'Line', 'Lamps', '15', '-40.0%', '—'],
  ])
  // These are the two Area members beside West, which are neither active nor in the last level.
  expect(leftOut?.rows).toBe(2)
})

test('a measure named like a column of the data export overwrites nothing', () => {
  const { rows } = buildDecompFlatExportDataset(
    treeOf(configOf(['Area', 'Line']), SALES, { alias: 'Records' }),
  )
  // One root, three Area members and the two Line members under West.
  expect(rows).toHaveLength(6)
  // Desks has 60 of West's 75 and of 100 in total, hence 80 and 60. `Records` still holds the row
  // count, and the measure moves to `Records_2`.
  expect(rows[4]).toEqual({
    Level: 'Level 2',
    Dimension: 'Line',
    Member: 'Desks',
    'Active Path': 'Records › West › Desks',
    Records_2: 60,
    '% of Parent': 80,
    '% of Total': 60,
    Records: 2,
    'Is Active': true,
  })
})
