import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { buildStarterCalendarConfig } from '@/shared/insights/starters/buildStarterCalendarConfig'
import { buildStarterDecompConfig } from '@/shared/insights/starters/buildStarterDecompConfig'
import { buildStarterScorecardConfig } from '@/shared/insights/starters/buildStarterScorecardConfig'
import type { InsightVisualType, MapVisualType } from '@/shared/insights/visualType'
import { ALL_PIVOT_OPTIONS } from './allPivotOptions'
import { buildDefaultMapConfigForVisual } from './buildDefaultMapConfigForVisual'

export interface VisualContext {
  classifiedFields: ClassifiedField[]
  streetBasemapEnabled: boolean
}

type Adapt = (draft: InsightRecord, context: VisualContext) => Partial<InsightRecord>

/** Shelves and settings in the shape that the visual needs. None is dropped, so that switching back finds them. */
export const switchVisualType = (
  draft: InsightRecord,
  visualType: InsightVisualType,
  context: VisualContext,
): InsightRecord => ({ ...draft, ...adaptations[visualType]?.(draft, context), visualType })

const groupBars: Adapt = ({ encoding }) =>
  encoding.stackMode === 'stacked' && !encoding.color && encoding.y.length < 2
    ? { encoding: { ...encoding, stackMode: 'grouped' } }
    : {}

/** Bars have their names on the axis, slices only in the legend. */
const nameSlices: Adapt = ({ encoding }) => ({ encoding: { ...encoding, showLegend: true } })

const placeOnMap =
  (visualType: MapVisualType): Adapt =>
  ({ encoding, mapConfig: existing }, { classifiedFields, streetBasemapEnabled }) => {
    const mapConfig = buildDefaultMapConfigForVisual(
      visualType,
      classifiedFields,
      existing,
      streetBasemapEnabled,
    )
    const { locationField } = mapConfig
    const needsPlace = visualType === 'geo_region' && locationField && !encoding.x
    return { mapConfig, encoding: needsPlace ? { ...encoding, x: { field: locationField } } : encoding }
  }

const categoriesOf = ({ x, xLevels }: InsightEncoding) => (xLevels?.length ? xLevels : x && [x])

const adaptations: Partial<Record<InsightVisualType, Adapt>> = {
  bar: groupBars,
  horizontal_bar: groupBars,
  stacked_bar: ({ encoding }) => ({
    encoding: { ...encoding, stackMode: encoding.stackMode === 'percent' ? 'percent' : 'stacked' },
  }),
  pie: nameSlices,
  donut: nameSlices,
  geo_points: placeOnMap('geo_points'),
  geo_region: placeOnMap('geo_region'),

  pivot_grid: ({ encoding }) => ({
    encoding: {
      ...encoding,
      pivotOptions: { ...ALL_PIVOT_OPTIONS, ...encoding.pivotOptions },
      pivotRows: encoding.pivotRows ?? categoriesOf(encoding),
      pivotColumns: encoding.pivotColumns ?? (encoding.color && [encoding.color]),
    },
  }),

  decomp: ({ encoding, decompConfig: existing }, { classifiedFields }) => {
    const { decompConfig, measureField } = buildStarterDecompConfig(classifiedFields, encoding, existing)
    const levels = decompConfig.explainByFields.slice(0, 3)
    return {
      decompConfig,
      encoding: {
        ...encoding,
        y: encoding.y.length > 0 ? encoding.y : [measureField],
        ...(levels.length > 0 && { x: levels[0], xLevels: levels }),
      },
    }
  },

  calendar: ({ encoding, calendarConfig: existing }, { classifiedFields }) => {
    const { calendarConfig, dateField, measureField } = buildStarterCalendarConfig(
      classifiedFields,
      encoding,
      existing,
    )
    return {
      calendarConfig,
      encoding: {
        ...encoding,
        y: encoding.y.length === 0 && measureField ? [measureField] : encoding.y,
        ...(dateField && { x: dateField, xLevels: [dateField] }),
      },
    }
  },

  scorecard: ({ scorecardConfig }, { classifiedFields }) => ({
    scorecardConfig: buildStarterScorecardConfig(classifiedFields, scorecardConfig),
  }),

  scatter: ({ encoding }, { classifiedFields }) => {
    const measures = classifiedFields.filter(({ kind }) => kind === 'measure').map(({ name }) => name)
    const [first, second] = measures
    if (!first || !second || (encoding.x && measures.includes(encoding.x.field))) return {}
    const needsMeasure = !encoding.y[0] || encoding.y[0].field === first
    return {
      encoding: {
        ...encoding,
        x: { field: first },
        y: needsMeasure ? [{ field: second, aggregation: 'NONE' }] : encoding.y,
      },
    }
  },
}
