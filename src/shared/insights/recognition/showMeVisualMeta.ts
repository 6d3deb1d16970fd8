/*
 * Holds the fixed list of visuals with the texts that describe them. Its order settles ties. With
 * one measure, at least three categorical columns, something to explain by, and no category, date,
 * place or coordinates, kpi and decomp both rate 96, and kpi stands first here. Moving an entry
 * can therefore change a recommendation.
 */
import type { InsightVisualType } from '@/shared/insights/visualType'

interface VisualMeta {
  /**
   * The list is an array, so the compiler does not notice a visual type without an entry, unlike
   * the record VISUAL_FITS.
   */
  visualType: InsightVisualType
  label: string
  /**
   * Wording only. The test itself is the rating of the same visual in VISUAL_FITS, so a changed
   * rule needs its hint changed by hand.
   */
  requirementHint: string
}

/** Of two visuals that fit equally well, the earlier is recommended. */
export const SHOW_ME_VISUAL_META: VisualMeta[] = [
  { visualType: 'bar', label: 'Bar Chart', requirementHint: '1 Dimension or Date + 1+ Measure' },
  { visualType: 'horizontal_bar', label: 'Horizontal Bar', requirementHint: '1 Dimension + 1+ Measure' },
  {
    visualType: 'stacked_bar',
    label: 'Stacked Bar',
    requirementHint: '1 Dimension + Color (or 2+ Measures)',
  },
  { visualType: 'line', label: 'Line Chart', requirementHint: '1 Date or Ordered Axis + 1+ Measure' },
  { visualType: 'area', label: 'Area Chart', requirementHint: '1 Date or Ordered Axis + 1+ Measure' },
  { visualType: 'pie', label: 'Pie Chart', requirementHint: '1 Dimension (≤8 categories) + 1 Measure' },
  { visualType: 'donut', label: 'Donut Chart', requirementHint: '1 Dimension (≤8 categories) + 1 Measure' },
  {
    visualType: 'scatter',
    label: 'Scatter / Bubble',
    requirementHint: '2+ Measures (optional Size & Color)',
  },
  { visualType: 'kpi', label: 'KPI Stat Card', requirementHint: '1+ Measure (optional Comparison & Trend)' },
  { visualType: 'pivot_grid', label: 'Pivot Grid', requirementHint: 'Any Dimensions + Measures' },
  { visualType: 'geo_points', label: 'Pin & Cluster Map', requirementHint: 'Latitude + Longitude fields' },
  {
    visualType: 'geo_region',
    label: 'Regional / Bubble Map',
    requirementHint: 'Country, State, ZIP, or City field',
  },
  {
    visualType: 'decomp',
    label: 'Decomp',
    requirementHint: '1 Measure (or Count) + 1–8 Explain By Dimensions',
  },
  {
    visualType: 'calendar',
    label: 'Calendar',
    requirementHint: '1 Date field (optional Measure, defaults to Count)',
  },
  {
    visualType: 'scorecard',
    label: 'Scorecard',
    requirementHint: 'Metric + Actual (+ optional Target/Prior) or Multi-Metric Composer',
  },
]
