/*
 * Registers the pivot as a visual: its lazily loaded parts, its starting encodings and the step
 * that fits any encoding to a pivot.
 */
import { Sheet } from 'lucide-react'
import { lazyPart } from '@/frontend/common/lazyPart'
import type { Visual } from '@/frontend/insights/visuals/visual'
import { getEffectiveXLevels } from '@/shared/insights/engine/shelf/effectiveLevels'
import { ALL_PIVOT_OPTIONS } from './allPivotOptions'
import { buildStarterPivotEncoding } from './buildStarterPivotEncoding'

export const PIVOT_VISUAL: Visual = {
  label: 'Pivot',
  icon: Sheet,
  tone: 'mint',
  View: lazyPart(() => import('./PivotGridVisual'), 'PivotGridVisual'),
  Style: lazyPart(() => import('./PivotStyle'), 'PivotStyle'),
  styleHeading: 'Grid Options',
  // Options that are set win over the defaults. Rows fall back to the x levels and columns to the
  // colour field, but only where they are undefined or null: an empty list stays empty.
  adapt: ({ encoding }) => ({
    encoding: {
      ...encoding,
      pivotOptions: { ...ALL_PIVOT_OPTIONS, ...encoding.pivotOptions },
      pivotRows: encoding.pivotRows ?? getEffectiveXLevels(encoding),
      pivotColumns: encoding.pivotColumns ?? (encoding.color && [encoding.color]),
    },
  }),
  starter: {
    blankName: 'Untitled Pivot View',
    nameSuffix: 'Pivot',
    // Copies the options, so that no two blank pivots share one object.
    blank: () => ({ encoding: { y: [], showLegend: true, pivotOptions: { ...ALL_PIVOT_OPTIONS } } }),
    fromFirstRows: ({ encoding }, { classifiedFields }) => ({
      encoding: buildStarterPivotEncoding(classifiedFields, encoding),
    }),
  },
}
