/** The periods that have one before them. */
export const COMPARISON_PRESETS = ['mtd', 'qtd', 'ytd', 'rolling_30d', 'rolling_90d', 'yoy'] as const

/**
 * Derived from the list, so a preset added there must also get its texts below, or the code
 * doesn't compile.
 */
export type ComparisonPreset = (typeof COMPARISON_PRESETS)[number]

/**
 * All time stands apart because nothing lies before it: code that needs a prior window takes
 * `ComparisonPreset` instead.
 */
export type ScorecardPeriodPreset = 'all_time' | ComparisonPreset

interface PeriodTexts {
  label: string
  /** With what it is compared. */
  comparison: string
  short: string
  /** Behind a figure's name: "Total Amount MTD". */
  suffix: string
}

/**
 * The `Record` type demands an entry for each preset. The suffix of `all_time` is empty, as the
 * figure's bare name already says it.
 */
export const PERIOD_TEXTS: Record<ScorecardPeriodPreset, PeriodTexts> = {
  all_time: { label: 'All Time', comparison: 'All Time', short: 'All Time', suffix: '' },
  mtd: { label: 'Month-to-Date (MTD)', comparison: 'MTD vs Prior Month', short: 'MTD', suffix: 'MTD' },
  qtd: { label: 'Quarter-to-Date (QTD)', comparison: 'QTD vs Prior Quarter', short: 'QTD', suffix: 'QTD' },
  ytd: { label: 'Year-to-Date (YTD)', comparison: 'YTD vs Prior Year', short: 'YTD', suffix: 'YTD' },
  rolling_30d: {
    label: 'Rolling 30 Days',
    comparison: 'Rolling 30d vs Prior 30d',
    short: '30d',
    suffix: '30d',
  },
  rolling_90d: {
    label: 'Rolling 90 Days',
    comparison: 'Rolling 90d vs Prior 90d',
    short: '90d',
    suffix: '90d',
  },
  yoy: {
    label: 'Trailing 12 Months (YoY)',
    comparison: 'Trailing 12m (YoY)',
    short: 'YoY',
    suffix: '12m',
  },
}

/** The day on which a period ends. */
export type ScorecardAnchorMode = 'latest_data' | 'today'

/**
 * The preset alone gives no days: they are counted back from the anchor and tested against
 * `dateField`.
 */
export interface ScorecardDateWindow {
  dateField: string
  preset: ScorecardPeriodPreset
  /** Absent: `latest_data`. */
  anchorMode?: ScorecardAnchorMode
}
