/*
 * Chooses a place for a field when no shelf was named, and fills trees and calendars from starter
 * configurations. `placeField` picks a strategy by visual type first and by kind of field second.
 * Each strategy computes a patch from the settings and leaves the settings themselves alone;
 * undefined tells the caller that there is nothing to update. Lists with a limit give up their
 * last item when a new one arrives, so a placement is not refused for lack of room.
 */
import type { DatePart } from '@/frontend/insights/studio/fields/dateParts'
import type { StudioPatch, VisualPatch, VisualSettings } from '@/frontend/insights/visuals/visualPatch'
import { decompDimKey } from '@/shared/insights/configs/decompDimKey'
import { normalizeDecompConfig } from '@/shared/insights/configs/normalizeDecompConfig'
import { asXLevels, getEffectiveXLevels } from '@/shared/insights/engine/shelf/effectiveLevels'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { shelfMeasure } from '@/shared/insights/recognition/shelfMeasure'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { buildStarterCalendarConfig } from '@/shared/insights/starters/buildStarterCalendarConfig'
import { buildStarterDecompConfig } from '@/shared/insights/starters/buildStarterDecompConfig'
import type { MapVisualType } from '@/shared/insights/visualType'
import { withoutAbsent } from '@/shared/storedValues'
import { bindScorecard, getItemsForShelf, type ShelfContext, scorecardBindingsOf } from './shelfBindings'

type Place = (field: ClassifiedField, settings: VisualSettings, part?: DatePart) => StudioPatch | undefined

/** A full list gives up its last item. */
const appended = <Item>(items: Item[], item: Item, maxItems: number): Item[] => [
  ...items.slice(0, maxItems - 1),
  item,
]

/**
 * Compares names alone, so a field counts as present whatever its date bucket.
 */
const uses = (items: ShelfItem[], name: string): boolean => items.some(({ field }) => field === name)

/**
 * Compares field and date bucket together, so one date can appear as several levels, such as year
 * and month.
 */
const holds = (items: ShelfItem[], { field, dateBucket }: ShelfItem): boolean =>
  items.some((item) => decompDimKey(item.field, item.dateBucket) === decompDimKey(field, dateBucket))

/**
 * The new measure takes the first place and the later ones stay, without a duplicate. Placing b on
 * [a, b, c] gives [b, c].
 */
const replaceMeasure: Place = (measure, { encoding }) => ({
  encoding: {
    y: [shelfMeasure(measure), ...encoding.y.slice(1).filter(({ field }) => field !== measure.name)],
  },
})

const addTooltip = (name: string, { encoding: { tooltip = [] } }: VisualSettings, maxItems: number) =>
  uses(tooltip, name) ? undefined : { encoding: { tooltip: appended(tooltip, { field: name }, maxItems) } }

const placeOnScorecard: Place = ({ name, kind }, settings, part) => {
  if (kind === 'date') {
    // The granularity is written only when a part was chosen, so that a plain date keeps the one
    // already set.
    return bindScorecard(settings, { dateField: name, ...(part && { sparklineGranularity: part }) })
  }
  const bindings = scorecardBindingsOf(settings)
  const members =
    kind === 'measure'
      ? (['actualField', 'targetField', 'priorField'] as const)
      : (['metricField', 'groupField'] as const)
  // Finds the first empty member, provided no earlier one already holds this field. With only the
  // actual field set to sales, placing cost fills the target. Placing sales again finds nothing
  // free and falls back to the actual field, which already holds it. The same fallback replaces
  // the first member when all are taken.
  const free = members.find(
    (member, index) =>
      !bindings[member] && members.slice(0, index).every((other) => bindings[other] !== name),
  )
  return bindScorecard(settings, { [free ?? members[0]]: name })
}

const placeOnCalendar: Place = (field, settings) => {
  // A calendar has one date level, so a new date replaces the x levels instead of joining them.
  if (field.kind === 'date') return { encoding: asXLevels([{ field: field.name }]) }
  return field.kind === 'measure' ? replaceMeasure(field, settings) : addTooltip(field.name, settings, 6)
}

const placeOnTree: Place = (field, settings, part) => {
  const { name, kind, geoRole } = field
  if (kind === 'measure') return replaceMeasure(field, settings)
  if (geoRole === 'latitude' || geoRole === 'longitude') return undefined
  const item = withoutAbsent<ShelfItem>({
    field: name,
    dateBucket: kind === 'date' ? (part ?? 'iso_month') : undefined,
  })
  const { explainByFields: known, expandedDimensions: opened } = normalizeDecompConfig(settings.decompConfig)
  // Keeps the very same array when the item is already listed; the identity test below relies on
  // that to detect that nothing changed.
  const explainByFields = holds(known, item) ? known : appended(known, item, 8)
  // Only the first two levels open by themselves. A third field joins the list of choices but
  // leaves the open levels as they are.
  const opens = opened.length < 2 && !holds(opened, item)
  if (explainByFields === known && !opens) return undefined
  return {
    decompConfig: {
      explainByFields,
      expandedDimensions: opens ? [...opened, { ...item, splitMode: 'manual' }] : opened,
    },
    encoding: asXLevels(explainByFields.slice(0, 3)),
  }
}

const placeGeography: Place = ({ name, geoRole }, { visualType }) => {
  if (geoRole === 'none') return undefined
  // Either kind of map keeps its type; any other visual turns into the map passed in.
  const asMap = (map: MapVisualType) =>
    visualType === 'geo_points' || visualType === 'geo_region' ? {} : { visualType: map }
  if (geoRole === 'latitude') return { mapConfig: { latField: name }, ...asMap('geo_points') }
  if (geoRole === 'longitude') return { mapConfig: { lonField: name }, ...asMap('geo_points') }
  // Countries and states are drawn as filled areas, finer or other locations as bubbles.
  const mode = geoRole === 'country' || geoRole === 'state' ? 'choropleth' : 'bubbles'
  return {
    mapConfig: { locationField: name, locationRole: geoRole, mode },
    encoding: asXLevels([{ field: name }]),
    ...asMap('geo_region'),
  }
}

const placeMeasure: Place = (measure, { visualType, encoding: { y } }) => {
  const total = shelfMeasure(measure)
  // A scatter chart plots single rows, so its measures are not aggregated.
  const item: ShelfItem = visualType === 'scatter' ? { ...total, aggregation: 'NONE' } : total
  // Four measures at most: adding e to [a, b, c, d] gives [a, b, c, e].
  return uses(y, measure.name) ? undefined : { encoding: { y: appended(y, item, 4) } }
}

const placeDate: Place = (field, settings, part) => {
  const { visualType, encoding } = settings
  const item: ShelfItem = { field: field.name, dateBucket: part ?? 'iso_month' }
  if (visualType === 'kpi') return { encoding: { kpiTrendDate: item } }
  if (visualType === 'pivot_grid') {
    const columns = getItemsForShelf('pivotColumns', settings)
    return holds(columns, item) ? undefined : { encoding: { pivotColumns: appended(columns, item, 3) } }
  }
  // A plain date takes over the x-axis. A chosen part joins the existing levels further down, up
  // to three, except on a scatter chart, which shows a single level.
  if (!part || visualType === 'scatter') return { encoding: asXLevels([item]) }
  const levels = getEffectiveXLevels(encoding)
  return holds(levels, item) ? undefined : { encoding: asXLevels(appended(levels, item, 3)) }
}

const placeDimension: Place = ({ name }, settings) => {
  const item = { field: name }
  const { x, color } = settings.encoding
  if (settings.visualType === 'pivot_grid') {
    const rows = getItemsForShelf('pivotRows', settings)
    // The rows are also written as x levels, the same pairing that the `pivotRows` binding keeps.
    const pivotRows = appended(rows, item, 4)
    return uses(rows, name) ? undefined : { encoding: { pivotRows, ...asXLevels(pivotRows) } }
  }
  // Fills x first, then colour, then the tooltip. A field that is already on x skips colour,
  // because splitting by it again would add nothing.
  if (!x) return { encoding: asXLevels([item]) }
  if (x.field !== name && !color) return { encoding: { color: item } }
  // An infinite limit makes the slice in `appended` keep the whole list.
  return addTooltip(name, settings, Number.POSITIVE_INFINITY)
}

/** Puts a field, or a part of a date, where it most likely belongs. Undefined if that changes nothing. */
export const placeField: Place = (field, settings, part) => {
  switch (settings.visualType) {
    case 'scorecard':
      return placeOnScorecard(field, settings, part)
    case 'calendar':
      return placeOnCalendar(field, settings)
    case 'decomp':
      return placeOnTree(field, settings, part)
    default: {
      const byKind = {
        geo: placeGeography,
        measure: placeMeasure,
        date: placeDate,
        dimension: placeDimension,
      }
      // A kind without an entry is treated as a dimension.
      return (byKind[field.kind] ?? placeDimension)(field, settings, part)
    }
  }
}

/** Fills the empty shelves of a tree or a calendar with what the data offer. */
export const autoBuild = ({ settings, fields }: ShelfContext): VisualPatch => {
  const { encoding } = settings
  // Adds only what is there: without levels the x-axis stays as it is, and a measure is written
  // only while y is empty, so the user's own choice survives.
  const fill = (levels: ShelfItem[], measure: ShelfItem | undefined) => ({
    ...(levels.length > 0 && asXLevels(levels)),
    ...(encoding.y.length === 0 && measure && { y: [measure] }),
  })
  if (settings.visualType === 'calendar') {
    const { calendarConfig, dateField, measureField } = buildStarterCalendarConfig(
      fields,
      encoding,
      settings.calendarConfig,
    )
    return { calendarConfig, encoding: fill(dateField ? [dateField] : [], measureField) }
  }
  // Any type other than a calendar is built as a tree, so this is meant to be called for those two
  // alone.
  const { decompConfig, measureField } = buildStarterDecompConfig(fields, encoding, settings.decompConfig)
  return { decompConfig, encoding: fill(decompConfig.explainByFields.slice(0, 3), measureField) }
}
