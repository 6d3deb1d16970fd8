/*
 * Chooses the first chart of a dataset by asking a fixed list of starters in turn and keeping the
 * first answer that isn't null. Before that, the fields are filtered and sorted into one set of
 * candidates, so that the starters work from the same measure and dimensions. Each starter in the
 * list checks its own preconditions and declines with null; the pivot comes after them and can't
 * decline. The title is made last, from the chosen encoding.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import { titleOfShelves } from '@/shared/insights/engine/shelf/titleOfShelves'
import { isBlank } from '@/shared/insights/engine/values/cells'
import type { LocationRole } from '@/shared/insights/fieldOverride'
import type { MapConfig } from '@/shared/insights/mapConfig'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import type { ClassifiedField } from './classifiedField'
import { countRows } from './countRows'
import { pickBestDateBucket } from './pickBestDateBucket'
import { pickBestDimension, pickBestMeasure } from './pickBestFields'
import { shelfMeasure } from './shelfMeasure'
import type { StarterInsight } from './showMeRecommendation'

const ROWS_SEEN = 300
const ENOUGH_LABELS = 50

/** Over the different values of a column's first rows; 0 when there are none. */
const averageLabelLength = (fieldName: string, rows: RowValues[]): number => {
  const read = cellReader(fieldName)
  const labels = new Set<string>()
  let total = 0
  for (const row of rows.slice(0, ROWS_SEEN)) {
    // Checked before the next row is read, so the work stops at 50 different labels even if rows
    // remain. Repeats add nothing: "Paris", "Paris", "Rome" average (5 + 4) / 2 = 4.5.
    if (labels.size === ENOUGH_LABELS) break
    const value = read(row)
    if (isBlank(value)) continue
    const label = plainCellText(value)
    if (!labels.has(label)) total += label.length
    labels.add(label)
  }
  return labels.size === 0 ? 0 : total / labels.size
}

/** The columns of a dataset by what they are good for. */
interface Candidates {
  fields: ClassifiedField[]
  rows: RowValues[]
  measures: ClassifiedField[]
  measure: ClassifiedField | undefined
  dimension: ClassifiedField | undefined
  secondDimension: ClassifiedField | undefined
}

type Untitled = Omit<StarterInsight, 'title'>

/** A first visual, when the columns allow it. */
type Starter = (candidates: Candidates) => Untitled | null

/** Without a measure, the rows are counted. */
const figureOf = (measure: ClassifiedField | undefined, { name }: ClassifiedField): ShelfItem =>
  measure ? shelfMeasure(measure) : countRows(name)

/**
 * A single value would give one color that separates nothing, and beyond eight the colors are left
 * out.
 */
const hasFewValues = ({ stats }: ClassifiedField): boolean =>
  stats.distinctCount >= 2 && stats.distinctCount <= 8

/**
 * Both coordinates are required; with a latitude alone the next starter gets its turn. Measure and
 * dimensions are optional here, so y may stay empty. At 150 rows each point is still drawn, from
 * 151 on they are clustered.
 */
const startPinMap: Starter = ({ fields, rows, measure, dimension, secondDimension }) => {
  const latitude = fields.find(({ geoRole }) => geoRole === 'latitude')
  const longitude = fields.find(({ geoRole }) => geoRole === 'longitude')
  if (!latitude || !longitude) return null
  return {
    visualType: 'geo_points',
    encoding: {
      ...(dimension && { x: { field: dimension.name } }),
      y: measure ? [shelfMeasure(measure)] : [],
      ...(secondDimension && hasFewValues(secondDimension) && { color: { field: secondDimension.name } }),
      showLegend: true,
    },
    mapConfig: {
      scope: 'auto',
      mode: rows.length > 150 ? 'clusters' : 'points',
      basemap: 'offline_vector',
      latField: latitude.name,
      lonField: longitude.name,
      clusterRadiusPx: 45,
    },
  }
}

const LEAST_PERIODS = 4

/** The rows of a single day have no course over time. Of two period columns, such as a year and a month, neither tells the time alone. */
const findTime = (fields: ClassifiedField[]): ClassifiedField | undefined => {
  // A date without a known first day passes too, since a missing range doesn't prove that all rows
  // share one day.
  const date = fields.find(
    ({ kind, stats: { minDate, maxDate } }) => kind === 'date' && (!minDate || minDate !== maxDate),
  )
  // Taking two elements is enough to learn whether the period column stands alone. A real date
  // wins over it in any case.
  const [period, another] = fields.filter(({ meaning }) => meaning.role === 'period')
  const isTime = period?.stats.isTimeline && period.stats.distinctCount >= LEAST_PERIODS && !another
  return date ?? (isTime ? period : undefined)
}

const startTrend: Starter = ({ fields, measure, dimension }) => {
  const date = findTime(fields)
  if (!date) return null
  // The best dimension can be the very period column that already runs along x, and coloring by it
  // would repeat the axis. More than five fields also rule the color out.
  const isColored =
    dimension !== undefined && dimension !== date && hasFewValues(dimension) && fields.length <= 5
  // Only a real date gets a bucket. A period column is already divided into its own steps and goes
  // on the axis as it is.
  return {
    visualType: 'line',
    encoding: {
      x: { field: date.name, ...(date.kind === 'date' && { dateBucket: pickBestDateBucket(date) }) },
      y: [figureOf(measure, date)],
      ...(isColored && { color: { field: dimension.name } }),
      showLegend: isColored,
      smoothLine: false,
    },
  }
}

/** A map without most of its places tells less than bars. */
const withoutUnknownTowns = (field: ClassifiedField): ClassifiedField =>
  field.stats.hasUnknownTowns ? { ...field, kind: 'dimension', geoRole: 'none' } : field

/** Postal codes alone don't tell their country. */
const PLACES: [role: LocationRole, mode: MapConfig['mode']][] = [
  ['country', 'choropleth'],
  ['state', 'choropleth'],
  ['city', 'bubbles'],
]

/**
 * The order of the places decides, not that of the columns: a dataset with both a city and a
 * country is drawn by country.
 */
const startRegionMap: Starter = ({ fields, measure }) => {
  for (const [locationRole, mode] of PLACES) {
    const place = fields.find(({ geoRole }) => geoRole === locationRole)
    if (!place) continue
    // This matters where there is no measure: the rows are then counted under another dimension's
    // name, and under the place's own name if there is none.
    const other = fields.find(({ name, kind }) => kind === 'dimension' && name !== place.name)
    return {
      visualType: 'geo_region',
      encoding: {
        x: { field: place.name },
        y: [figureOf(measure, other ?? place)],
        showLegend: true,
      },
      mapConfig: { scope: 'auto', mode, basemap: 'offline_vector', locationField: place.name, locationRole },
    }
  }
  return null
}

const startBars: Starter = ({ fields, rows, measure, dimension: group }) => {
  // If only a description tells what the figures are about, it names the bars. A few notes don't.
  const describesRows = ({ meaning, stats }: ClassifiedField) =>
    meaning.role === 'text' && stats.nonNullCount * 2 > stats.sampleSize
  // A text column is considered only beside a measure and when more than half of the sample is
  // filled: 101 of 200 will do, 100 won't.
  const dimension = group ?? (measure && fields.find(describesRows))
  if (!dimension) return null
  // Periods run from left to right, in their own order.
  const isPeriod = dimension.meaning.role === 'period'
  // More than eight bars, or labels of over 14 characters on average, are laid on their side. The
  // rows are read for their labels only when the count hasn't settled it.
  const needsRoom =
    !isPeriod && (dimension.stats.distinctCount > 8 || averageLabelLength(dimension.name, rows) > 14)
  return {
    visualType: needsRoom ? 'horizontal_bar' : 'bar',
    encoding: {
      x: { field: dimension.name },
      y: [figureOf(measure, dimension)],
      ...(!isPeriod && { sortBy: { target: 'y', measureIndex: 0, direction: 'desc' } }),
      showLegend: false,
    },
  }
}

const startScatter: Starter = ({ measures: [first, second, third] }) => {
  if (!first || !second) return null
  // Takes the aggregation off, so that each mark stands for a row's own values instead of a total;
  // y says so outright with 'NONE'.
  const plain = (field: ClassifiedField): ShelfItem => {
    const { aggregation, ...item } = shelfMeasure(field)
    return item
  }
  return {
    visualType: 'scatter',
    encoding: {
      x: plain(first),
      y: [{ ...plain(second), aggregation: 'NONE' }],
      ...(third && { size: plain(third) }),
      showLegend: false,
    },
  }
}

const startKpi: Starter = ({ measure }) =>
  measure ? { visualType: 'kpi', encoding: { y: [shelfMeasure(measure)] } } : null

/**
 * The last resort, so it must return a visual whatever the columns are. Without a dimension there
 * is nothing to count by, and the grid starts with no rows or values.
 */
const startPivot = ({ dimension }: Candidates): Untitled => {
  const pivotOptions = { showSubtotals: true, showGrandTotal: true, showDataBars: true }
  if (!dimension) return { visualType: 'pivot_grid', encoding: { y: [], pivotOptions } }
  const item = { field: dimension.name }
  return {
    visualType: 'pivot_grid',
    encoding: { x: item, y: [countRows(dimension.name)], pivotRows: [item], pivotOptions },
  }
}

/**
 * The order is the priority. Bars accept any dataset with a dimension, so the scatter and the
 * single figure are reached only where the bars found nothing to stand on; a scatter needs two
 * measures, the figure one.
 */
const STARTERS = [startPinMap, startTrend, startRegionMap, startBars, startScatter, startKpi]

/** The first picture of a newly opened dataset: the most telling one that its columns allow. */
export const autoBuildInitialEncoding = (
  classifiedFields: ClassifiedField[],
  rows: RowValues[] = [],
): StarterInsight => {
  // A date that no row has, such as that of a deletion, would draw nothing.
  const filled = classifiedFields.filter(({ stats }) => stats.nonNullCount > 0)
  // If every column is empty, all of them are kept, so there is still something to choose from.
  // Unknown towns must lose their role before the kinds are separated below, or they would be
  // missing among the dimensions.
  const fields = (filled.length > 0 ? filled : classifiedFields).map(withoutUnknownTowns)
  const measures = fields.filter(({ kind }) => kind === 'measure')
  const dimensions = fields.filter(({ kind }) => kind === 'dimension')
  const dimension = pickBestDimension(dimensions)
  const candidates: Candidates = {
    fields,
    rows,
    measures,
    measure: pickBestMeasure(measures),
    dimension,
    secondDimension: pickBestDimension(dimensions, dimension?.name),
  }
  let starter: Untitled | null = null
  // Once a starter has answered, the assignment no longer evaluates its right side, so the later
  // ones aren't called.
  for (const start of STARTERS) starter ??= start(candidates)
  starter ??= startPivot(candidates)
  return { ...starter, title: titleOfShelves(starter) }
}
