import type { CalendarCellShape, CalendarColorRamp } from '@/shared/insights/calendarConfig'
import type { DateBucket } from '@/shared/insights/dateBucket'
import type { NumberScale } from '@/shared/insights/numbers/numberScale'
import type { ScorecardStatus } from '@/shared/insights/scorecard/scorecardStatus'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import type { ExportKpiCard } from './insightExport'

export interface BriefcaseMeasure {
  name: string
  format?: ValueFormat
  scale: NumberScale
}

/** How a chart writes its labels. The window uses functions for this, which a file can't hold. */
export interface BriefcaseChartWording {
  /** One for each series; of a scatter chart x, y and perhaps the size. */
  measures: BriefcaseMeasure[]
  /** The values are shares of 100. */
  isPercent?: boolean
  /** The categories are months or days. */
  isCalendar?: boolean
}

export interface BriefcaseKpi extends ExportKpiCard {
  rawValue: number | null
  subtitle: string
  accentColor: string
  sparkline?: { label: string; value: number }[]
}

export interface BriefcasePivot {
  headers: string[]
  rows: BriefcasePivotRow[]
  totalsRow?: string[]
  /** Which part of the whole table this is. */
  cut?: string
  showDataBars: boolean
  /** The scale of the data bars. */
  maxCellValue: number
  accentColor: string
}

export interface BriefcasePivotRow {
  id: string
  /** The label, the shown columns, then the row total when there are several columns. */
  cells: string[]
  /** Of the shown columns alone. */
  numericCells: (number | null)[]
  isSubtotal: boolean
  depth: number
  /** The row's value of the primary row field, by which it can be selected. */
  dimensionKey?: string
}

export interface BriefcaseScorecard {
  /** 0 to 100. */
  overallScore: number | null
  overallScoreText: string
  overallStatus: Exclude<ScorecardStatus, 'exceeded' | 'error'>
  periodLabel?: string
  summaryCounts: { exceeded: number; onTrack: number; atRisk: number; offTrack: number }
  metrics: BriefcaseMetric[]
}

export interface BriefcaseMetric {
  id: string
  name: string
  perspective?: string
  owner?: string
  actualFormatted: string
  targetFormatted?: string
  attainmentPercent: number | null
  deltaFormatted?: string
  status: ScorecardStatus
  note?: string
  /** Which rows or values the figure lacks. */
  gaps?: string
}

export interface BriefcaseDecomp {
  measureLabel: string
  root: BriefcaseDecompRoot
  levels: BriefcaseDecompLevel[]
}

export interface BriefcaseDecompLevel {
  levelIndex: number
  field: string
  dateBucket?: DateBucket
  label: string
  nodes: BriefcaseDecompNode[]
}

interface DecompCard {
  id: string
  /** The root has 0, like the first level. */
  levelIndex: number
  field: string
  label: string
  valueFormatted: string
  value: number | null
  /** Null where shares mean nothing, as for averages. */
  percentOfParent: number | null
  percentOfTotal: number | null
  /** 0 to 1. */
  barFraction: number
  isActive: boolean
}

export interface BriefcaseDecompRoot extends DecompCard {
  parentId: null
}

export interface BriefcaseDecompNode extends DecompCard {
  parentId: string
  /** The value that a click filters by: the full label, as in other tiles, where `label` may be shortened. */
  filterValue: string
  isNegative: boolean
  /** Stands for the nodes beyond the level's limit. */
  isOtherBucket: boolean
}

export interface BriefcaseCalendar {
  dateField: string
  measureLabel: string
  rangeLabel?: string
  cellShape: CalendarCellShape
  colorRamp: CalendarColorRamp
  summary: {
    totalFormatted: string
    activeDays: number
    dailyAverageFormatted: string
    peakDayLabel?: string
    longestStreakDays: number
  }
  days: BriefcaseCalendarDay[]
}

export interface BriefcaseCalendarDay {
  /** `YYYY-MM-DD` */
  date: string
  value: number | null
  valueFormatted?: string
  /** The colour step; 0 for an empty day. */
  level: number
  isNegative: boolean
  /** `YYYY-MM` */
  isoMonth: string
}

/** A map as a picture. */
export interface BriefcaseGeoStatic {
  imageDataUrl: string
  /** In the colours of the dark mode. */
  darkImageDataUrl?: string
  alt?: string
  caption?: string
  /** How many places the map shows; `summaryRows` names only the first. */
  placeCount?: number
  summaryRows?: { region: string; valueFormatted: string }[]
}
