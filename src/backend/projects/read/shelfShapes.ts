/*
 * Holds the shapes for what an insight draws and filters: shelf items, the encoding built from
 * them, filters and value formats. The small choices underneath are exported as well, and the
 * scorecard shapes reuse several of them, so a change to one of these reaches both kinds of
 * configuration.
 */
import { AGGREGATIONS } from '@/shared/insights/aggregation'
import { CATEGORICAL_PALETTE_IDS } from '@/shared/insights/colorConfig'
import { DATE_BUCKETS } from '@/shared/insights/dateBucket'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import { FILTER_OPERATORS, type InsightFilter } from '@/shared/insights/insightFilter'
import { MAX_DECIMALS } from '@/shared/insights/numbers/numberFormats'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import {
  among,
  between,
  FLAG,
  listOf,
  mapOf,
  need,
  orElse,
  record,
  TEXT,
  TEXT_OR_BLANK,
  when,
} from './shapes'

export const AGGREGATION = among(...AGGREGATIONS)

export const DATE_BUCKET = among(...DATE_BUCKETS)

/**
 * Whole numbers from 0 up to 2^53 - 1. Text, NaN and fractions fail the first test, so '3' and 2.5
 * don't fit.
 */
export const COUNT = when((value): value is number => Number.isSafeInteger(value) && Number(value) >= 0)

/**
 * Exactly six hex digits after the #, in either case: '#fff' and 'red' don't fit.
 */
export const COLOR = when(
  (value): value is string => typeof value === 'string' && /^#[0-9a-f]{6}$/i.test(value),
)

/**
 * With no needed member, { style: 'x' } reads as {} and not as undefined.
 */
export const VALUE_FORMAT = record<ValueFormat>({
  style: among('auto', 'number', 'currency', 'percent', 'compact'),
  decimals: between(0, MAX_DECIMALS),
  currencyCode: TEXT,
  isFraction: FLAG,
})

/**
 * An item without a text field is dropped from a shelf, or leaves a single slot such as x unset.
 */
const SHELF_ITEM = record<ShelfItem>({
  field: need(TEXT),
  aggregation: AGGREGATION,
  dateBucket: DATE_BUCKET,
  alias: TEXT,
  countsRows: FLAG,
  format: VALUE_FORMAT,
})

const SHELF = listOf(SHELF_ITEM)

/**
 * y is an array after each reading, even when it was missing, so readers can loop over it without
 * a check. sortBy needs both target and direction, and seriesColors loses just the entries whose
 * color doesn't fit.
 */
export const ENCODING = record<InsightEncoding>({
  x: SHELF_ITEM,
  xLevels: SHELF,
  y: orElse(SHELF, []),
  color: SHELF_ITEM,
  size: SHELF_ITEM,
  tooltip: SHELF,
  stackMode: among('grouped', 'stacked', 'percent'),
  sortBy: record({
    target: need(among('x', 'y')),
    direction: need(among('asc', 'desc')),
    measureIndex: COUNT,
    topN: COUNT,
    groupOther: FLAG,
  }),
  kpiComparison: SHELF_ITEM,
  kpiTrendDate: SHELF_ITEM,
  pivotRows: SHELF,
  pivotColumns: SHELF,
  pivotOptions: record({ showSubtotals: FLAG, showGrandTotal: FLAG, showDataBars: FLAG }),
  showLegend: FLAG,
  smoothLine: FLAG,
  showDataLabels: FLAG,
  colorConfig: record({
    paletteId: among(...CATEGORICAL_PALETTE_IDS),
    primaryColor: COLOR,
    secondaryColor: COLOR,
    colorByCategory: FLAG,
    seriesColors: mapOf(COLOR),
  }),
})

export const FILTER_OPERATOR = among(...FILTER_OPERATORS)

/**
 * null, objects and arrays don't fit, so listOf drops them from a list of values.
 */
export const FILTER_VALUE = when(
  (value) => typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean',
)

const BOUND = when((value) => typeof value === 'string' || typeof value === 'number')

/**
 * A filter without an enabled flag counts as switched on; a stored false is kept.
 */
export const FILTER = record<InsightFilter>({
  id: TEXT_OR_BLANK,
  field: need(TEXT),
  operator: need(FILTER_OPERATOR),
  values: listOf(FILTER_VALUE),
  min: BOUND,
  max: BOUND,
  dateBucket: DATE_BUCKET,
  enabled: orElse(FLAG, true),
})
