/*
 * Ties each shelf to the part of the visual settings that stores it, so that gestures can treat
 * every shelf as a plain list of items. A binding reads that list and turns a changed one into a
 * patch. What it reads can be less than what is stored, so some writes look at the current
 * settings to carry hidden data over. `buildItemForShelf` comes before a write and reshapes a
 * field or a foreign pill into what the target shelf can hold.
 */
import { hasParseableDates } from '@/frontend/insights/studio/fields/dateParts'
import type { VisualPatch, VisualSettings } from '@/frontend/insights/visuals/visualPatch'
import { decompDimKey } from '@/shared/insights/configs/decompDimKey'
import { normalizeDecompConfig } from '@/shared/insights/configs/normalizeDecompConfig'
import type { DateBucket } from '@/shared/insights/dateBucket'
import {
  asXLevels,
  getEffectiveXLevels,
  getPivotShelves,
} from '@/shared/insights/engine/shelf/effectiveLevels'
import type { LocationRole } from '@/shared/insights/fieldOverride'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { ROW_COUNT } from '@/shared/insights/recognition/countRows'
import { shelfMeasure } from '@/shared/insights/recognition/shelfMeasure'
import type { ScorecardSingleQueryBindings } from '@/shared/insights/scorecard/scorecardSingleQuery'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { oneOf, withoutAbsent } from '@/shared/storedValues'
import { getShelvesForVisual, type ShelfId } from './shelfLayouts'

/** What shelves show and write to. */
export interface ShelfContext {
  settings: VisualSettings
  fields: ClassifiedField[]
}

export const findField = (fields: ClassifiedField[], name: string): ClassifiedField | undefined =>
  fields.find((field) => field.name === name)

/** How a shelf's items are stored in the settings. */
interface Binding {
  read: (settings: VisualSettings) => ShelfItem[]
  /**
   * Takes the complete new list, empty to clear the shelf, and returns a patch without touching
   * the settings.
   */
  write: (items: ShelfItem[], context: ShelfContext) => VisualPatch
}

const listOf = (item: ShelfItem | undefined): ShelfItem[] => (item ? [item] : [])

const named = (field: string | undefined, more?: Partial<ShelfItem>): ShelfItem[] =>
  field ? [withoutAbsent({ field, ...more })] : []

/** These visuals hide further measures, which are kept for the next chart. */
const showsOneMeasure = ({ visualType }: VisualSettings) =>
  visualType === 'decomp' || visualType === 'calendar'

/**
 * Only the first item is stored. An empty list writes the member as undefined instead of leaving
 * it out, so the patch says that it is to be cleared.
 */
const single = (member: 'color' | 'size' | 'kpiComparison' | 'kpiTrendDate'): Binding => ({
  read: ({ encoding }) => listOf(encoding[member]),
  write: ([item]) => ({ encoding: { [member]: item } }),
})

const coordinate = (member: 'latField' | 'lonField'): Binding => ({
  read: ({ mapConfig }) => named(mapConfig?.[member]),
  write: ([item]) => ({ mapConfig: { [member]: item?.field } }),
})

const LOCATION_ROLES: LocationRole[] = ['country', 'state', 'city', 'postal_code']

const location: Binding = {
  read: ({ mapConfig }) => named(mapConfig?.locationField),
  write: ([item], { settings, fields }) => {
    // Clearing removes the field and its role but leaves the map's mode and the x levels alone.
    if (!item) return { mapConfig: { locationField: undefined, locationRole: undefined } }
    const { field } = item
    // The role comes from the classified field, with 'state' as the fallback for a field that is
    // unknown or has no role from the list.
    const locationRole = oneOf(LOCATION_ROLES, findField(fields, field)?.geoRole, 'state')
    // A map with pins keeps them when one country or state field replaces another. A city switches
    // it to bubbles.
    const regions =
      settings.mapConfig?.mode === 'choropleth_with_pins' ? 'choropleth_with_pins' : 'choropleth'
    const mode = locationRole === 'country' || locationRole === 'state' ? regions : 'bubbles'
    return { mapConfig: { locationField: field, locationRole, mode }, encoding: asXLevels([{ field }]) }
  },
}

/** A level whose field leaves the shelf closes, with all below it. */
const explainBy: Binding = {
  read: ({ decompConfig }) => normalizeDecompConfig(decompConfig).explainByFields,
  write: (items, { settings }) => {
    const { expandedDimensions, activePath, lockedLevels } = normalizeDecompConfig(settings.decompConfig)
    const keys = new Set(items.map(({ field, dateBucket }) => decompDimKey(field, dateBucket)))
    // The first open level whose field is no longer on the shelf. Levels below it were opened
    // inside it, so they cannot stay without it.
    const lost = expandedDimensions.findIndex(
      (level) => !keys.has(decompDimKey(level.field, level.dateBucket)),
    )
    // With region, city and product open, removing city gives lost = 1 and cut = 1: region stays
    // open, and the path and the locks are cut to level 0. If no level is lost, the cut is the
    // full length and everything stays.
    const cut = lost < 0 ? expandedDimensions.length : lost
    return {
      decompConfig: {
        explainByFields: items,
        expandedDimensions: expandedDimensions.slice(0, cut),
        activePath: activePath.slice(0, cut),
        lockedLevels: lockedLevels?.filter((level) => level < cut),
      },
      encoding: asXLevels(items.slice(0, 3)),
    }
  },
}

const UNBOUND: ScorecardSingleQueryBindings = { metricField: '', actualField: '' }

export const scorecardBindingsOf = ({ scorecardConfig }: VisualSettings): ScorecardSingleQueryBindings =>
  scorecardConfig?.singleQueryBindings ?? UNBOUND

/**
 * Lays the change over the present bindings, so writing one column keeps the others. The format is
 * passed on only when given, and the mode becomes a single query in any case.
 */
export const bindScorecard = (
  settings: VisualSettings,
  change: Partial<ScorecardSingleQueryBindings>,
  defaultFormat?: ShelfItem['format'],
): VisualPatch => ({
  scorecardConfig: {
    mode: 'single_query',
    singleQueryBindings: { ...scorecardBindingsOf(settings), ...change },
    ...(defaultFormat && { defaultFormat }),
  },
})

const scorecardColumn = (member: 'metricField' | 'targetField' | 'priorField' | 'groupField'): Binding => ({
  read: (settings) => named(scorecardBindingsOf(settings)[member]),
  // Clearing takes the value from `UNBOUND`: the metric gets its unbound value, while the optional
  // members are absent there and become undefined.
  write: ([item], { settings }) => bindScorecard(settings, { [member]: item?.field ?? UNBOUND[member] }),
})

/**
 * The `Record` type demands an entry for each shelf id, and `isShelfId` uses these same keys to
 * recognise one at run time.
 */
const BINDINGS: Record<ShelfId, Binding> = {
  x: {
    // Scatter charts hide inner levels, which are kept for the next chart.
    read: ({ visualType, encoding }) =>
      visualType === 'scatter'
        ? listOf(encoding.x)
        : getEffectiveXLevels(encoding).slice(0, visualType === 'calendar' ? 1 : undefined),
    write: (items) => ({ encoding: asXLevels(items) }),
  },
  y: {
    read: (settings) => settings.encoding.y.slice(0, showsOneMeasure(settings) ? 1 : undefined),
    write: (items, { settings }) => {
      // On a tree or calendar, y = [a, b, c] shows only a. Replacing it with d writes [d, b, c].
      // Removing it writes an empty list, because b would otherwise move up and appear in its
      // place.
      const unseen = showsOneMeasure(settings) && items.length === 1 ? settings.encoding.y.slice(1) : []
      return { encoding: { y: [...items, ...unseen] } }
    },
  },
  color: single('color'),
  size: single('size'),
  kpiComparison: single('kpiComparison'),
  kpiTrendDate: single('kpiTrendDate'),
  tooltip: {
    read: ({ encoding }) => encoding.tooltip ?? [],
    write: (tooltip) => ({ encoding: { tooltip } }),
  },
  pivotRows: {
    read: ({ encoding }) => getPivotShelves(encoding).rows,
    // Rows double as x levels, which keeps the fields on the axis when the pivot becomes another
    // chart.
    write: (pivotRows) => ({ encoding: { pivotRows, ...asXLevels(pivotRows) } }),
  },
  pivotColumns: {
    read: ({ encoding }) => getPivotShelves(encoding).columns,
    // The first column doubles as the colour; without columns the colour becomes undefined.
    write: (pivotColumns) => ({ encoding: { pivotColumns, color: pivotColumns[0] } }),
  },
  decompExplainBy: explainBy,
  geoLat: coordinate('latField'),
  geoLon: coordinate('lonField'),
  geoLocation: location,
  scorecardMetric: scorecardColumn('metricField'),
  scorecardTarget: scorecardColumn('targetField'),
  scorecardPrior: scorecardColumn('priorField'),
  scorecardGroup: scorecardColumn('groupField'),
  scorecardActual: {
    // The format is stored on the scorecard, not with the bindings, so it is joined to the item
    // here and split off again on write.
    read: (settings) => {
      const { actualField, actualAggregation = 'SUM' } = scorecardBindingsOf(settings)
      return named(actualField, {
        aggregation: actualAggregation,
        format: settings.scorecardConfig?.defaultFormat,
      })
    },
    // An empty list unbinds the field but leaves aggregation and format as they were, since
    // neither is written without a value.
    write: ([item], { settings }) =>
      bindScorecard(
        settings,
        { actualField: item?.field ?? '', ...(item?.aggregation && { actualAggregation: item.aggregation }) },
        item?.format,
      ),
  },
  scorecardDate: {
    // The default granularity matches the bucket that `buildItemForShelf` gives a date dropped
    // here.
    read: (settings) => {
      const { dateField, sparklineGranularity = 'month' } = scorecardBindingsOf(settings)
      return named(dateField, { dateBucket: sparklineGranularity })
    },
    write: ([item], { settings }) =>
      bindScorecard(settings, {
        dateField: item?.field,
        ...(item?.dateBucket && { sparklineGranularity: item.dateBucket }),
      }),
  },
}

/**
 * The id can come from drag data. `Object.hasOwn` rejects inherited names such as `toString`,
 * which a plain `in` test would accept.
 */
export const isShelfId = (id: unknown): id is ShelfId => typeof id === 'string' && Object.hasOwn(BINDINGS, id)

export const getItemsForShelf = (shelfId: ShelfId, settings: VisualSettings): ShelfItem[] =>
  BINDINGS[shelfId].read(settings)

/** The names of the fields that lie on the visual's shelves. */
export const findFieldsInUse = (settings: VisualSettings): string[] =>
  getShelvesForVisual(settings.visualType).flatMap(({ id }) =>
    getItemsForShelf(id, settings).map(({ field }) => field),
  )

/** Fields on shelves and in filters that the rows lack: the query may have been changed since. */
export const findMissingFields = (
  { filters, ...settings }: VisualSettings & Pick<InsightRecord, 'filters'>,
  columns: { name: string }[],
): string[] => {
  // A disabled filter does not affect the query, so its field may be missing.
  const filtered = filters.flatMap(({ enabled, field }) => (enabled ? [field] : []))
  // The row count is not a column of the data, yet it can lie on a shelf, so it counts as known.
  const known = new Set([ROW_COUNT.field, ...columns.map(({ name }) => name)])
  // The set reports a field once even if it lies on several shelves and in a filter.
  return [...new Set([...findFieldsInUse(settings), ...filtered])].filter((field) => !known.has(field))
}

/** The patch that puts these items on the shelf. */
export const writeShelfItems = (shelfId: ShelfId, items: ShelfItem[], context: ShelfContext): VisualPatch =>
  BINDINGS[shelfId].write(items, context)

/** Makes an item of this shelf from a field or another shelf's pill. Keeps only what applies here. */
export const buildItemForShelf = (
  shelfId: ShelfId,
  { field, dateBucket, aggregation, format, alias, countsRows }: ShelfItem,
  { settings: { visualType, encoding }, fields }: ShelfContext,
): ShelfItem => {
  const known = findField(fields, field)
  // A bucket the item already has wins. Otherwise a field with parseable dates gets the usual one,
  // and other fields get none.
  const grouped = (usual: DateBucket): ShelfItem =>
    withoutAbsent({ field, dateBucket: dateBucket ?? (hasParseableDates(known) ? usual : undefined) })
  switch (shelfId) {
    case 'y':
    case 'kpiComparison':
    case 'scorecardActual': {
      // A field that is not a measure can still lie here, as a count of its values.
      const own: ShelfItem = known?.kind === 'measure' ? shelfMeasure(known) : { field, aggregation: 'COUNT' }
      // A total is compared with a total.
      const compared = shelfId === 'kpiComparison' && known?.kind === 'measure' ? encoding.y[0] : undefined
      // An aggregation the item already has comes first. Failing that, a scatter chart uses none,
      // and a comparison copies the first y measure: if that is an average, the comparison is one
      // too, even where its own default is a sum.
      const usual = visualType === 'scatter' ? 'NONE' : (compared ?? own).aggregation
      return withoutAbsent({
        field,
        aggregation: aggregation ?? usual,
        format: format ?? own.format,
        alias,
        countsRows,
      })
    }
    case 'x':
    case 'pivotRows':
    case 'pivotColumns':
      // A calendar starts from days, the other visuals from months.
      return grouped(visualType === 'calendar' ? 'iso_day' : 'iso_month')
    case 'color':
      // Years keep the number of colours low: three years of data make 3 series, where separate
      // months would make 36.
      return grouped('year')
    case 'decompExplainBy':
      return withoutAbsent({ ...grouped('iso_month'), alias })
    case 'kpiTrendDate':
      // Unlike `grouped`, this sets a bucket without checking that the dates can be parsed, so a
      // trend always has one.
      return { field, dateBucket: dateBucket ?? 'iso_month' }
    case 'scorecardDate':
      // A scorecard keeps the same month of different years apart by itself.
      return { field, dateBucket: dateBucket ?? 'month' }
    case 'tooltip':
      return withoutAbsent({ field, dateBucket })
    default:
      // The remaining shelves store a bare field, so bucket, aggregation, format and alias are
      // dropped when a pill arrives.
      return { field }
  }
}
