import { formatExportCount } from '@/shared/counts'
import { describeUnfollowed } from '@/shared/insights/engine/rows/followCrossFilters'
import type { ScorecardDrillTarget } from '@/shared/insights/scorecard/scorecardDrillTarget'
import type { ScorecardPolarity } from '@/shared/insights/scorecard/scorecardMetric'
import type { ScorecardStatus } from '@/shared/insights/scorecard/scorecardStatus'
import type { MetricReading, ScorecardMetricResult } from './scorecardResult'

interface StatusFacts {
  label: string
  shortLabel: string
  glyph: string
  /** Of the theme's status colours. */
  tone: 'mint' | 'amber' | 'rose' | 'neutral'
  /** The lower, the more it calls for attention. */
  rank: number
  /** Its member of the status counts. */
  counted: 'exceeded' | 'onTrack' | 'atRisk' | 'offTrack' | 'noTarget' | 'error'
}

/** One table for pills, exports and the metric editor. */
export const STATUSES: Readonly<Record<ScorecardStatus, StatusFacts>> = {
  exceeded: { label: 'Exceeded', shortLabel: 'Exc', glyph: '★', tone: 'mint', rank: 5, counted: 'exceeded' },
  on_track: {
    label: 'On Track',
    shortLabel: 'On Trk',
    glyph: '●',
    tone: 'mint',
    rank: 4,
    counted: 'onTrack',
  },
  at_risk: { label: 'At Risk', shortLabel: 'Risk', glyph: '◆', tone: 'amber', rank: 2, counted: 'atRisk' },
  off_track: {
    label: 'Off Track',
    shortLabel: 'Off Trk',
    glyph: '▼',
    tone: 'rose',
    rank: 1,
    counted: 'offTrack',
  },
  no_target: {
    label: 'No Target',
    shortLabel: 'Info',
    glyph: '○',
    tone: 'neutral',
    rank: 3,
    counted: 'noTarget',
  },
  error: { label: 'Error', shortLabel: 'Err', glyph: '!', tone: 'rose', rank: 0, counted: 'error' },
}

export type ScorecardStatusCounts = Record<StatusFacts['counted'], number>

const POLARITY_LABELS: Record<ScorecardPolarity, string> = {
  higher_better: '↑ Higher is better',
  lower_better: '↓ Lower is better',
  target_band: '↔ Target band',
}

export const formatPolarityLabel = (polarity: ScorecardPolarity): string => POLARITY_LABELS[polarity]

export const getDrillActionLabel = (target: ScorecardDrillTarget | undefined): string => {
  switch (target?.kind) {
    case 'insight':
      return `Open ${target.insightNameSnapshot || 'Linked Insight'}`
    case 'saved_query':
      return `Open ${target.queryNameSnapshot || 'Saved Query'}`
    case 'worksheet':
      return `Open ${target.worksheetNameSnapshot || 'Worksheet'}`
    case 'calendar':
      return 'View Activity Calendar'
    default:
      return 'Explain in Decomp'
  }
}

const formatRowCut = (rowCount: number): string => `First ${formatExportCount(rowCount)} rows`

/** The note on a metric's missing rows, ignored texts and ignored selections; empty when it has none. */
export const describeGaps = ({
  cutAtRows,
  leftOut,
  unfollowed,
}: Pick<MetricReading, 'cutAtRows' | 'leftOut' | 'unfollowed'>): string =>
  [cutAtRows !== undefined && formatRowCut(cutAtRows), leftOut, describeUnfollowed(unfollowed)]
    .filter(Boolean)
    .join(' · ')

/** Each note once, for the whole scorecard. It names its metrics, unless all have it. */
export const listGaps = (metrics: ScorecardMetricResult[]): string[] => {
  const gaps = metrics.map(describeGaps)
  return [...new Set(gaps)].filter(Boolean).map((text) => {
    const names = metrics.filter((_, index) => gaps[index] === text).map(({ name }) => name)
    return names.length === metrics.length ? text : `${names.join(', ')}: ${text}`
  })
}

/** The note on missing rows for all other visuals. */
export const describeCutRows = (rowCount: number): string =>
  `${formatRowCut(rowCount)} only: the figures may be incomplete`
