/*
 * Turns the raw insights of a project file into records that can be stored. Shapes describe the
 * nested members, such as sources, map settings and dashboard tiles, and drop or replace what
 * doesn't fit. The validator refuses an insight that lacks something essential, then joins two
 * readings of it: the store's normalizer for the head and the shapes for the content. Insights and
 * their tiles share one set of definition shapes, so a change there affects both.
 */
import { buildInsightRecord } from '@/backend/insights/buildInsightRecord'
import { normalizeInsightRecord } from '@/backend/insights/normalizeInsightRecord'
import { normalizeOptionalCalendarConfig } from '@/backend/insights/optionalConfigs'
import { isPresent } from '@/backend/projects/format/portableValues'
import { CHOROPLETH_RAMP_IDS } from '@/shared/insights/colorConfig'
import { normalizeDecompConfig } from '@/shared/insights/configs/normalizeDecompConfig'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { DecompConfig } from '@/shared/insights/decompConfig'
import type { InsightDefinition } from '@/shared/insights/insightDefinition'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightSource } from '@/shared/insights/insightSource'
import type { MapConfig } from '@/shared/insights/mapConfig'
import type { InsightVisualType } from '@/shared/insights/visualType'
import { isRecord } from '@/shared/isRecord'
import { hasTables } from './readRecords'
import { refuseUnless } from './refusal'
import { SCORECARD_CONFIG } from './scorecardShape'
import {
  among,
  between,
  byTag,
  FLAG,
  listOf,
  mapOf,
  NUMBER,
  need,
  orElse,
  record,
  type Shape,
  TEXT,
  TEXT_OR_BLANK,
  when,
} from './shapes'
import { COLOR, COUNT, DATE_BUCKET, ENCODING, FILTER } from './shelfShapes'

/**
 * Spread into each kind of source, so that a row limit survives whichever kind it is.
 */
const ROW_LIMIT = { maxRows: COUNT, isLimitChosen: FLAG }
const SQL = { sql: TEXT_OR_BLANK, title: TEXT, given: TEXT, ...ROW_LIMIT }

/**
 * The member "kind" selects the shape that reads the rest.
 */
const SOURCE: Shape<InsightSource> = byTag('kind', {
  table: { schema: TEXT_OR_BLANK, tableName: TEXT_OR_BLANK, fullName: TEXT_OR_BLANK, ...ROW_LIMIT },
  saved_query: {
    savedQueryId: TEXT_OR_BLANK,
    nameSnapshot: TEXT_OR_BLANK,
    sqlSnapshot: TEXT_OR_BLANK,
    ...ROW_LIMIT,
  },
  sql: { ...SQL, resultSetIndex: COUNT },
  wizard: { ...SQL, queryGraphIr: when(hasTables) },
})

/**
 * Used for the map's location field and for field overrides, so that both accept the same roles.
 */
const LOCATION_ROLES = ['country', 'state', 'postal_code', 'city'] as const

/**
 * Limits apply to both signs: with 90 as the second limit, -90 and 90 pass and 91 does not.
 */
const pointWithin = (maxX: number, maxY: number) =>
  when((value): value is [number, number] => {
    // Anything but a list of exactly two leaves both undefined, which the type checks below then
    // reject. NaN fails the comparisons.
    const [x, y] = Array.isArray(value) && value.length === 2 ? value : []
    return typeof x === 'number' && typeof y === 'number' && Math.abs(x) <= maxX && Math.abs(y) <= maxY
  })

/**
 * These settings are optional, apart from the two switches of the pin overlay, which fall back to
 * off.
 */
const MAP_CONFIG = record<MapConfig>({
  scope: among(
    'auto',
    'world',
    'us',
    'north_america',
    'south_america',
    'europe',
    'africa',
    'asia',
    'oceania',
  ),
  mode: among('points', 'clusters', 'heatmap', 'choropleth', 'bubbles', 'choropleth_with_pins'),
  basemap: among('offline_vector', 'online_street'),
  latField: TEXT,
  lonField: TEXT,
  locationField: TEXT,
  locationRole: among(...LOCATION_ROLES),
  disambiguateStateField: TEXT,
  disambiguateCountryField: TEXT,
  pinOverlay: record({
    enabled: orElse(FLAG, false),
    latField: TEXT,
    lonField: TEXT,
    cluster: orElse(FLAG, false),
  }),
  clusterRadiusPx: between(1, 1000),
  heatmapRadiusPx: between(1, 1000),
  showRegionLabels: FLAG,
  showBubbleLabels: FLAG,
  viewport: record({
    zoom: between(0.01, 10_000),
    center: pointWithin(1e6, 1e6),
    focusedRegion: TEXT,
    outline: among('world', 'us'),
    streetZoom: between(-2, 24),
    // The street map repeats sideways.
    streetCenter: pointWithin(1e6, 90),
  }),
  colorConfig: record({
    pinColor: COLOR,
    clusterColor: COLOR,
    bubbleColor: COLOR,
    choroplethRampId: among(...CHOROPLETH_RAMP_IDS),
    choroplethCustomColor: COLOR,
    heatmapRampId: among('thermal', 'ocean', 'emerald', 'violet'),
  }),
})

/** The normalizer doesn't check a dimension's bucket and alias, so this does. */
const DECOMP_CONFIG: Shape<DecompConfig> = {
  read: (value) => {
    if (!isRecord(value)) return undefined
    // Reads the two doubtful members of each entry through their shapes and keeps the others as
    // they are. The spread comes first, so that the checked values replace the raw ones. A list
    // that can't be read stays undefined.
    const mend = (list: unknown) =>
      listOf(when(isRecord))
        .read(list)
        ?.map((entry) => ({
          ...entry,
          dateBucket: DATE_BUCKET.read(entry.dateBucket),
          alias: TEXT.read(entry.alias),
        }))
    // The mended lists must follow the spread, or the normalizer would get the raw ones.
    return normalizeDecompConfig({
      ...value,
      explainByFields: mend(value.explainByFields),
      expandedDimensions: mend(value.expandedDimensions),
      activePath: mend(value.activePath),
    })
  },
}

/**
 * The fallbacks let an insight with an unreadable source or encoding still be opened, with empty
 * SQL or no measures. Tiles replace these two with stricter versions.
 */
const DEFINITION = {
  source: orElse(SOURCE, { kind: 'sql', sql: '' }),
  encoding: orElse(ENCODING, { y: [] }),
  filters: orElse(listOf(FILTER), []),
  mapConfig: MAP_CONFIG,
  decompConfig: DECOMP_CONFIG,
  calendarConfig: { read: normalizeOptionalCalendarConfig },
  scorecardConfig: SCORECARD_CONFIG,
}

/** The page allows for a newer version's visuals, but looks names up in objects: "constructor" won't do. */
const namesVisual = (value: unknown): value is string => isPresent(value) && !(value in Object.prototype)

/** Far more than anybody scrolls through. */
const MAX_GRID_ROW = 100_000

const TILE = record<DashboardTile>({
  ...DEFINITION,
  source: need(SOURCE),
  encoding: need(ENCODING),
  id: TEXT_OR_BLANK,
  title: TEXT_OR_BLANK,
  sourceInsightId: TEXT,
  visualType: need(when((value): value is InsightVisualType => namesVisual(value) && value !== 'dashboard')),
  layout: need(
    record({
      col: COUNT,
      row: between(0, MAX_GRID_ROW),
      colSpan: orElse(NUMBER, 6),
      rowSpan: orElse(among(1, 2), 1),
      heightPx: NUMBER,
      order: orElse(NUMBER, 0),
    }),
  ),
  crossFilterSource: orElse(FLAG, true),
  crossFilterTarget: orElse(FLAG, true),
})

/** The fields that the store doesn't check, because it has written them itself. */
const CONTENT = record<InsightDefinition & Pick<InsightRecord, 'description' | 'fieldOverrides' | 'tiles'>>({
  ...DEFINITION,
  description: TEXT,
  fieldOverrides: mapOf(
    record({
      kind: among('dimension', 'measure', 'date', 'geo'),
      geoRole: among('none', 'latitude', 'longitude', ...LOCATION_ROLES),
    }),
  ),
  tiles: listOf(TILE),
})

/**
 * The position is only used in messages and counts from 1 there: index 0 is reported as "Insight
 * #1".
 */
export const validateInsight = (raw: unknown, index: number): InsightRecord => {
  const nth = `Insight #${index + 1}`
  refuseUnless(isRecord(raw), `${nth} must be an object.`)
  refuseUnless(isPresent(raw.id), `${nth} is missing a valid id.`)
  refuseUnless(isPresent(raw.connectionId), `${nth} is missing a valid connectionId.`)
  // Any other name passes, even one that this program doesn't know, so a file with newer visuals
  // can still be imported.
  refuseUnless(namesVisual(raw.visualType), `${nth} is missing a valid visualType.`)
  const { id, connectionId, visualType, source, name, background, dashboardConfig, createdAt, updatedAt } =
    raw
  // Only the members listed here go through the store's normalizer. The others are left to the
  // shapes, so a new member has to be added to one of the two or it gets lost.
  const head = normalizeInsightRecord({
    id,
    connectionId,
    visualType,
    source,
    name,
    background,
    dashboardConfig,
    createdAt,
    updatedAt,
  })
  const content = CONTENT.read(raw)
  // Either reading can fail as a whole, and the insight is refused if one does.
  refuseUnless(head && content, `${nth} is missing a valid source.`)

  // A blank id is replaced by one made from the tile's place: the third tile becomes "tile-3".
  // Existing ids are kept.
  const tiles = content.tiles?.map((tile, place) => ({ ...tile, id: tile.id || `tile-${place + 1}` }))
  // The content is spread last, so its checked source wins over the one in the head. The last
  // argument says that there is no earlier record to build on.
  const insight = buildInsightRecord(head.id, { ...head, ...content, tiles }, undefined)
  // Puts back the times from the head, whatever the builder has set, so that an import doesn't
  // make old insights look new.
  return { ...insight, createdAt: head.createdAt, updatedAt: head.updatedAt }
}
