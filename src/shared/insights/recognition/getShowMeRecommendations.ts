/*
 * Rates every visual for the shelves and columns at hand and recommends at most one. The facts are
 * read once, the rule of each visual in VISUAL_FITS judges them, and its verdict is merged with
 * the label and hint from the table. Visuals that don't fit stay in the list, with their scores.
 */
import type { DecompConfig } from '@/shared/insights/decompConfig'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { MapConfig } from '@/shared/insights/mapConfig'
import type { InsightVisualType } from '@/shared/insights/visualType'
import { keysOf } from '@/shared/keysOf'
import type { ClassifiedField } from './classifiedField'
import { readEncodingFacts } from './encodingFacts'
import type { ShowMeRecommendation } from './showMeRecommendation'
import { VISUAL_FITS } from './visualFits'

/** Of two visuals that fit equally well, the earlier is recommended. */
const SHOW_ME_VISUALS: Record<InsightVisualType, Pick<ShowMeRecommendation, 'label' | 'requirementHint'>> = {
  bar: { label: 'Bar Chart', requirementHint: '1 Dimension or Date + 1+ Measure' },
  horizontal_bar: { label: 'Horizontal Bar', requirementHint: '1 Dimension + 1+ Measure' },
  stacked_bar: { label: 'Stacked Bar', requirementHint: '1 Dimension + Color (or 2+ Measures)' },
  line: { label: 'Line Chart', requirementHint: '1 Date or Ordered Axis + 1+ Measure' },
  area: { label: 'Area Chart', requirementHint: '1 Date or Ordered Axis + 1+ Measure' },
  pie: { label: 'Pie Chart', requirementHint: '1 Dimension (≤8 categories) + 1 Measure' },
  donut: { label: 'Donut Chart', requirementHint: '1 Dimension (≤8 categories) + 1 Measure' },
  scatter: { label: 'Scatter / Bubble', requirementHint: '2+ Measures (optional Size & Color)' },
  kpi: { label: 'KPI Stat Card', requirementHint: '1+ Measure (optional Comparison & Trend)' },
  pivot_grid: { label: 'Pivot Grid', requirementHint: 'Any Dimensions + Measures' },
  geo_points: { label: 'Pin & Cluster Map', requirementHint: 'Latitude + Longitude fields' },
  geo_region: { label: 'Regional / Bubble Map', requirementHint: 'Country, State, ZIP, or City field' },
  decomp: { label: 'Decomp', requirementHint: '1 Measure (or Count) + 1–8 Explain By Dimensions' },
  calendar: { label: 'Calendar', requirementHint: '1 Date field (optional Measure, defaults to Count)' },
  scorecard: {
    label: 'Scorecard',
    requirementHint: 'Metric + Actual (+ optional Target/Prior) or Multi-Metric Composer',
  },
}

/** Every visual with how well it fits; the best is recommended. */
export const getShowMeRecommendations = (
  encoding: InsightEncoding,
  fields: ClassifiedField[],
  mapConfig?: MapConfig,
  decompConfig?: DecompConfig,
): ShowMeRecommendation[] => {
  const facts = readEncodingFacts(encoding, fields, mapConfig, decompConfig)
  // The verdict is spread last, so a key that it shared with the table would win.
  const rated = keysOf(SHOW_ME_VISUALS).map((visualType) => ({
    visualType,
    ...SHOW_ME_VISUALS[visualType],
    ...VISUAL_FITS[visualType](facts),
  }))
  // Only compatible visuals compete, whatever the others score. The sort is stable and works on a
  // copy, so a tie goes to the earlier visual and the list keeps the order of the table.
  const [best] = rated.filter(({ compatible }) => compatible).toSorted((a, b) => b.score - a.score)
  // This compares identity, so the best must be an element of the rated list and not a copy. If
  // nothing is compatible it is undefined, and none is marked.
  return rated.map((visual) => ({ ...visual, recommended: visual === best }))
}
