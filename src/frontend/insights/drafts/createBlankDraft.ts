import { DEFAULT_CALENDAR_CONFIG } from '@/shared/insights/configs/normalizeCalendarConfig'
import { DEFAULT_DECOMP_CONFIG } from '@/shared/insights/configs/normalizeDecompConfig'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import {
  DEFAULT_SCORECARD_CONFIG,
  normalizeScorecardConfig,
} from '@/shared/insights/scorecard/normalizeScorecardConfig'
import { STARTER_PERSPECTIVES } from '@/shared/insights/starters/buildStarterScorecardConfig'
import type { InsightVisualType } from '@/shared/insights/visualType'
import { ALL_PIVOT_OPTIONS } from './allPivotOptions'
import { newDraft } from './newDraft'

const NAMES: Partial<Record<InsightVisualType, string>> = {
  pivot_grid: 'Untitled Pivot View',
  decomp: 'Untitled Decomp Tree',
  calendar: 'Untitled Activity Calendar',
  scorecard: 'Untitled Scorecard',
}

const settingsOf = (visualType: InsightVisualType): Partial<InsightRecord> => {
  const encoding = { y: [], showLegend: true }
  switch (visualType) {
    case 'pivot_grid':
      return { encoding: { ...encoding, pivotOptions: { ...ALL_PIVOT_OPTIONS } } }
    case 'decomp':
      return { encoding, decompConfig: { ...DEFAULT_DECOMP_CONFIG } }
    case 'calendar':
      return { encoding, calendarConfig: { ...DEFAULT_CALENDAR_CONFIG } }
    case 'scorecard':
      return {
        encoding,
        scorecardConfig: normalizeScorecardConfig({
          ...DEFAULT_SCORECARD_CONFIG,
          mode: 'multi_metric',
          metrics: [],
          perspectives: STARTER_PERSPECTIVES,
        }),
      }
    default:
      return { encoding }
  }
}

/** An insight whose source is still to be chosen. */
export const createBlankDraft = (connectionId: string, visualType: InsightVisualType): InsightRecord =>
  newDraft({
    connectionId,
    name: NAMES[visualType] ?? 'Untitled Insight',
    visualType,
    source: { kind: 'sql', sql: '', title: 'Select a Data Source' },
    ...settingsOf(visualType),
  })
