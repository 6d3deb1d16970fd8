import type { InsightRecord } from '@/shared/insights/insightRecord'

/** The insight without its fields. How it is drawn stays, and so do the metrics of a scorecard. */
export const clearShelves = ({
  encoding,
  mapConfig,
  decompConfig,
  calendarConfig,
  scorecardConfig,
}: InsightRecord): Partial<InsightRecord> => ({
  encoding: { y: [], showLegend: encoding.showLegend ?? true, pivotOptions: encoding.pivotOptions },
  mapConfig: mapConfig && {
    ...mapConfig,
    latField: undefined,
    lonField: undefined,
    locationField: undefined,
    locationRole: undefined,
  },
  decompConfig: decompConfig && {
    ...decompConfig,
    explainByFields: [],
    expandedDimensions: [],
    activePath: [],
    lockedLevels: [],
  },
  calendarConfig: calendarConfig && { ...calendarConfig, selectedYear: undefined },
  scorecardConfig:
    scorecardConfig?.mode === 'single_query'
      ? { ...scorecardConfig, singleQueryBindings: undefined }
      : scorecardConfig,
})
