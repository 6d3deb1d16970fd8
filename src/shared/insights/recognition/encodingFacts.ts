/*
 * Boils the shelves, the columns and the settings of map and tree down to one flat record of flags
 * and counts, by which the visuals are rated. Shelf items are matched to their columns by name,
 * and the columns are grouped by kind and by geo role. The record's type is taken from the
 * function's result, so a fact added there is in the type at once.
 */
import { decompDimKey } from '@/shared/insights/configs/decompDimKey'
import type { DecompConfig } from '@/shared/insights/decompConfig'
import { isCanonicalScorecardDataset } from '@/shared/insights/engine/scorecard/autoDetectScorecardBindings'
import type { GeoRole } from '@/shared/insights/fieldOverride'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { MapConfig } from '@/shared/insights/mapConfig'
import type { ClassifiedField } from './classifiedField'
import { tellsRowsApart } from './pickBestFields'

/** What decides how well a visual fits: the shelves as they are, and what the columns could fill them with. */
export type EncodingFacts = ReturnType<typeof readEncodingFacts>

const PLACE_ROLES: GeoRole[] = ['country', 'state', 'postal_code', 'city']

export const readEncodingFacts = (
  { x, xLevels, y, color }: InsightEncoding,
  fields: ClassifiedField[],
  mapConfig: MapConfig = {},
  decompConfig?: DecompConfig,
) => {
  const byName = new Map(fields.map((field) => [field.name, field]))
  // An item whose column is gone finds nothing here: it still counts as a category, but is neither
  // date, measure nor place.
  const xField = x && byName.get(x.field)
  const colorField = color && byName.get(color.field)
  // Without a bucket the axis counts as daily, even if its shelf is empty.
  const bucket = x?.dateBucket ?? 'raw'

  const ofKind = (...kinds: ClassifiedField['kind'][]) => fields.filter(({ kind }) => kinds.includes(kind))
  const hasRole = (...roles: GeoRole[]) => fields.some(({ geoRole }) => roles.includes(geoRole))
  const categorical = ofKind('dimension', 'geo')
  const dates = ofKind('date')
  const measureCount = ofKind('measure').length

  // Levels, where given, stand in for x. Dates on the shelves explain nothing here, but an item
  // without a column has no kind and stays.
  const shelved = [...(xLevels ?? [x]), color].filter(
    (item) => item && byName.get(item.field)?.kind !== 'date',
  )
  const explainedBy = [...(decompConfig?.explainByFields ?? []), ...shelved].flatMap((item) =>
    item ? [decompDimKey(item.field, item.dateBucket)] : [],
  )
  // What is bound twice under the same key, say on x and as colour, counts once.
  const boundExplainCount = new Set(explainedBy).size

  return {
    hasCategory: x !== undefined,
    hasColor: colorField !== undefined,
    yCount: y.length,
    isDateX: xField?.kind === 'date' || bucket !== 'raw',
    isDailyX: ['raw', 'day', 'iso_day'].includes(bucket),
    isMeasureX: xField?.kind === 'measure',
    isCategoryX: xField?.kind === 'dimension' || xField?.kind === 'geo',
    isPlaceX: xField?.kind === 'geo' && !xField.stats.hasUnknownTowns,
    distinctX: xField?.stats.distinctCount ?? 0,
    fieldCount: fields.length,
    measureCount,
    hasCategorical: categorical.length > 0,
    /** Without keys and notes. */
    categoricalCount: categorical.filter((field) => !tellsRowsApart(field)).length,
    hasDate: dates.length > 0,
    /** Two weeks of days make a calendar. */
    hasManyDates: dates.some(({ stats }) => stats.distinctCount >= 14),
    hasCoordinates:
      (hasRole('latitude') && hasRole('longitude')) || Boolean(mapConfig.latField && mapConfig.lonField),
    hasPlace: hasRole(...PLACE_ROLES) || Boolean(mapConfig.locationField && mapConfig.locationRole),
    hasPlaceOnMap: Boolean(mapConfig.locationField),
    boundExplainCount,
    explainCount: Math.max(fields.length - measureCount, boundExplainCount),
    isScorecard: isCanonicalScorecardDataset(fields),
  }
}
