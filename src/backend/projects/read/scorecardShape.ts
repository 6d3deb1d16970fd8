/*
 * Turns a stored scorecard configuration of unknown shape into a typed one. Small shapes for
 * periods, sources, bindings and presentation are combined into metric and builder shapes, those
 * into NESTED, and SCORECARD_CONFIG lays the result of NESTED over the remaining settings before
 * the normalizer runs. An optional member that doesn't fit is left out, a needed one takes its
 * whole record with it, and a list loses only the entry that doesn't fit. The constants are built
 * when the module loads, so each must stand below the ones it uses.
 */
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import { normalizeThresholds } from '@/shared/insights/scorecard/normalizeThresholds'
import type {
  ScorecardPriorBinding,
  ScorecardTargetBinding,
  ScorecardTrendBinding,
} from '@/shared/insights/scorecard/scorecardBindings'
import type {
  JoinBuilderParams,
  PopBuilderParams,
  ScorecardBuilderState,
  UnionBuilderParams,
} from '@/shared/insights/scorecard/scorecardBuilderState'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import type { ScorecardDrillTarget } from '@/shared/insights/scorecard/scorecardDrillTarget'
import { type ScorecardMetric, VALID_POLARITIES } from '@/shared/insights/scorecard/scorecardMetric'
import type {
  ScorecardMetricSource,
  ScorecardSourceFilter,
} from '@/shared/insights/scorecard/scorecardMetricSource'
import { COMPARISON_PRESETS, type ScorecardDateWindow } from '@/shared/insights/scorecard/scorecardPeriod'
import { VALID_ROLLUPS } from '@/shared/insights/scorecard/scorecardSingleQuery'
import type { ScorecardThresholds } from '@/shared/insights/scorecard/scorecardThresholds'
import { isRecord } from '@/shared/isRecord'
import type { CellAnchor } from '@/shared/worksheets/cellAnchor'
import type { CellCoord } from '@/shared/worksheets/cellRange'
import {
  among,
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
} from './shapes'
import { AGGREGATION, COUNT, DATE_BUCKET, FILTER_OPERATOR, FILTER_VALUE, VALUE_FORMAT } from './shelfShapes'

/**
 * The previous_period prior further down takes the comparison presets alone, without 'all_time'
 * added.
 */
const PERIOD = among('all_time', ...COMPARISON_PRESETS)
const ANCHOR = among('latest_data', 'today')

/**
 * Half a window is no window: { dateField: 'Day', preset: 'x' } reads as undefined, and the source
 * goes on without dateWindow. An unknown anchorMode costs only itself.
 */
const DATE_WINDOW = record<ScorecardDateWindow>({
  dateField: need(TEXT),
  preset: need(PERIOD),
  anchorMode: ANCHOR,
})

/**
 * Bare members rather than a shape, so that three source kinds can spread them beside their own.
 * After a reading valueField is there in any case, as '' when it was missing or not text. A filter
 * needs a text column and a known operator to stay in the list.
 */
const COLUMN_VALUE = {
  valueField: TEXT_OR_BLANK,
  aggregation: AGGREGATION,
  dateField: TEXT,
  filters: listOf(
    record<ScorecardSourceFilter>({
      column: need(TEXT),
      operator: need(FILTER_OPERATOR),
      value: FILTER_VALUE,
      values: listOf(FILTER_VALUE),
    }),
  ),
}

const WORKSHEET = { worksheetId: TEXT_OR_BLANK, worksheetNameSnapshot: TEXT, sheetId: TEXT }
/**
 * sourceEnd and sourceRow are each taken whole or not at all: { row: 3 } without col gives no
 * sourceEnd. A stray column name is milder, since columns: ['A', 5] becomes ['A'] and the row
 * stays.
 */
const CELL = {
  ...WORKSHEET,
  sheetName: TEXT,
  cellA1: TEXT_OR_BLANK,
  totalsRow: COUNT,
  sourceEnd: record<CellCoord>({ row: need(COUNT), col: need(COUNT) }),
  sourceRow: record<NonNullable<CellAnchor['sourceRow']>>({
    row: need(COUNT),
    columns: need(listOf(TEXT)),
    name: TEXT_OR_BLANK,
  }),
}

/**
 * Only the members of the matching kind are read, so maxRows on a primary_dataset source is left
 * behind. An unknown kind reads as undefined, which costs a metric its place in the list but a
 * binding only its sourceOverride.
 */
const METRIC_SOURCE: Shape<ScorecardMetricSource> = byTag('kind', {
  primary_dataset: { ...COLUMN_VALUE, dateWindow: DATE_WINDOW },
  table: {
    ...COLUMN_VALUE,
    schema: TEXT_OR_BLANK,
    tableName: TEXT_OR_BLANK,
    fullName: TEXT,
    dateWindow: DATE_WINDOW,
    maxRows: COUNT,
  },
  saved_query: {
    ...COLUMN_VALUE,
    savedQueryId: TEXT_OR_BLANK,
    nameSnapshot: TEXT_OR_BLANK,
    sqlSnapshot: TEXT_OR_BLANK,
    maxRows: COUNT,
  },
  worksheet_cell: CELL,
})

const FIELD_BINDING = { field: TEXT_OR_BLANK, aggregation: AGGREGATION, sourceOverride: METRIC_SOURCE }

/**
 * { kind: 'static', value: '5' } fails as a whole, because text is not a NUMBER, and METRIC then
 * puts { kind: 'none' } in its place. Band members are optional and drop out one by one.
 */
const TARGET: Shape<ScorecardTargetBinding> = byTag('kind', {
  none: {},
  static: { value: need(NUMBER), bandMin: NUMBER, bandMax: NUMBER },
  prior_percent: { deltaPercent: need(NUMBER), bandTolerancePercent: NUMBER },
  query_field: { ...FIELD_BINDING, bandMinField: TEXT, bandMaxField: TEXT },
  worksheet_cell: { ...CELL, bandMinCellA1: TEXT, bandMaxCellA1: TEXT },
})

/**
 * METRIC gives this no fallback, unlike the target: a prior that doesn't fit leaves the metric
 * without a priorBinding.
 */
const PRIOR: Shape<ScorecardPriorBinding> = byTag('kind', {
  none: {},
  static: { value: need(NUMBER) },
  previous_period: {
    dateField: TEXT_OR_BLANK,
    preset: need(among(...COMPARISON_PRESETS)),
    anchorMode: ANCHOR,
  },
  query_field: FIELD_BINDING,
  worksheet_cell: CELL,
})

/**
 * An empty columns list is enough for period_columns, since need asks only for a value that fits
 * and [] does.
 */
const TREND: Shape<ScorecardTrendBinding> = byTag('kind', {
  date_field: { dateField: TEXT_OR_BLANK, granularity: DATE_BUCKET, maxPoints: COUNT },
  period_columns: { columns: need(listOf(TEXT)), labels: listOf(TEXT) },
})

/**
 * An insight or saved_query target is lost without its id. The other kinds stand on the tag alone,
 * a worksheet then getting a blank worksheetId.
 */
const DRILL_TARGET: Shape<ScorecardDrillTarget> = byTag('kind', {
  decomp: { explainByField: TEXT },
  calendar: { dateField: TEXT },
  insight: { insightId: need(TEXT), insightNameSnapshot: TEXT },
  saved_query: { savedQueryId: need(TEXT), queryNameSnapshot: TEXT },
  worksheet: WORKSHEET,
})

/**
 * The fallback is added in METRIC and not here, because row overrides use this too. With a
 * fallback built in, an override that says nothing about polarity would come out with one.
 */
const POLARITY = among(...VALID_POLARITIES)

const THRESHOLDS: Shape<ScorecardThresholds> = {
  // The shared normalizer does the member checks, so this only makes sure that it is handed a
  // record.
  read: (value) => (isRecord(value) ? normalizeThresholds(value) : undefined),
}

/**
 * Nothing in here is needed, so a row override may carry just one of these members, or none.
 */
const PRESENTATION = {
  format: VALUE_FORMAT,
  unitSuffix: TEXT,
  owner: TEXT,
  note: TEXT,
  thresholds: THRESHOLDS,
  drillTarget: DRILL_TARGET,
}

/**
 * A text id and a source of a known kind decide whether a metric survives. { id: 'b',
 * actualSource: { kind: 'primary_dataset' } } comes out with name '', weight 1, enabled true,
 * polarity 'higher_better' and target 'none'. A stored weight of 0 or enabled of false is kept,
 * since orElse steps in only when the reading gives nothing.
 */
const METRIC = record<ScorecardMetric>({
  ...PRESENTATION,
  id: need(TEXT),
  name: TEXT_OR_BLANK,
  description: TEXT,
  perspectiveId: TEXT,
  weight: orElse(NUMBER, 1),
  enabled: orElse(FLAG, true),
  polarity: orElse(POLARITY, 'higher_better'),
  actualSource: need(METRIC_SOURCE),
  targetBinding: orElse(TARGET, { kind: 'none' }),
  priorBinding: PRIOR,
  trendBinding: TREND,
})

/**
 * The aggregation is needed here, though it is optional in COLUMN_VALUE, so a row with an unknown
 * one leaves the list. targetValueStr is text: the number 5 would become ''.
 */
const BUILDER_ROW = {
  id: need(TEXT),
  metricName: TEXT_OR_BLANK,
  perspective: TEXT_OR_BLANK,
  valueColumn: TEXT_OR_BLANK,
  aggregation: need(AGGREGATION),
  targetValueStr: TEXT_OR_BLANK,
}

/**
 * Text members fall back to '', but choices and flags are needed. One unknown preset in
 * period_over_period therefore removes params and with it the whole builder state, while the
 * configuration stays. In multi_metric_union the period belongs to each row, so the same mistake
 * costs that row alone.
 */
const BUILDER_STATE: Shape<ScorecardBuilderState> = byTag('templateKind', {
  period_over_period: {
    params: need(
      record<PopBuilderParams>({
        title: TEXT_OR_BLANK,
        tableFullName: TEXT_OR_BLANK,
        dateColumn: TEXT_OR_BLANK,
        preset: need(PERIOD),
        anchorMode: need(ANCHOR),
        includeTrendRows: need(FLAG),
        metrics: need(listOf(record(BUILDER_ROW))),
      }),
    ),
  },
  multi_metric_union: {
    params: need(
      record<UnionBuilderParams>({
        title: TEXT_OR_BLANK,
        metrics: need(
          listOf(
            record({
              ...BUILDER_ROW,
              tableFullName: TEXT_OR_BLANK,
              priorValueStr: TEXT_OR_BLANK,
              dateColumn: TEXT_OR_BLANK,
              periodPreset: need(PERIOD),
              anchorMode: need(ANCHOR),
            }),
          ),
        ),
      }),
    ),
  },
  category_target_join: {
    params: need(
      record<JoinBuilderParams>({
        title: TEXT_OR_BLANK,
        factTableFullName: TEXT_OR_BLANK,
        factKeyColumn: TEXT_OR_BLANK,
        factValueColumn: TEXT_OR_BLANK,
        factAggregation: need(AGGREGATION),
        factDateColumn: TEXT_OR_BLANK,
        factPerspectiveColumn: TEXT_OR_BLANK,
        periodPreset: need(PERIOD),
        anchorMode: need(ANCHOR),
        targetTableFullName: TEXT_OR_BLANK,
        targetKeyColumn: TEXT_OR_BLANK,
        targetValueColumn: TEXT_OR_BLANK,
        targetMetricNameColumn: TEXT_OR_BLANK,
        targetPerspectiveColumn: TEXT_OR_BLANK,
        targetPriorColumn: TEXT_OR_BLANK,
        targetDateColumn: TEXT_OR_BLANK,
        driveFromTargets: need(FLAG),
      }),
    ),
  },
})

/** The fields that the normalizer doesn't check. */
const NESTED = record<
  Pick<
    ScorecardConfig,
    'singleQueryBindings' | 'rowOverrides' | 'metrics' | 'defaultFormat' | 'queryBuilderState'
  >
>({
  singleQueryBindings: record({
    metricField: need(TEXT),
    actualField: need(TEXT),
    actualAggregation: AGGREGATION,
    targetField: TEXT,
    priorField: TEXT,
    groupField: TEXT,
    dateField: TEXT,
    periodRollup: among(...VALID_ROLLUPS),
    sparklineGranularity: DATE_BUCKET,
    ownerField: TEXT,
    noteField: TEXT,
    unitField: TEXT,
    polarityField: TEXT,
    weightField: TEXT,
    bandMinField: TEXT,
    bandMaxField: TEXT,
  }),
  rowOverrides: mapOf(
    record({
      ...PRESENTATION,
      hidden: FLAG,
      staticTarget: NUMBER,
      bandMin: NUMBER,
      bandMax: NUMBER,
      polarity: POLARITY,
      weight: NUMBER,
    }),
  ),
  metrics: listOf(METRIC),
  defaultFormat: VALUE_FORMAT,
  queryBuilderState: BUILDER_STATE,
})

export const SCORECARD_CONFIG: Shape<ScorecardConfig> = {
  read: (value) => {
    if (!isRecord(value)) return undefined
    // These five are taken out of the settings so that a rejected one can't come back raw. With
    // metrics: 'x', NESTED yields no metrics member, and a plain spread of value would leave the
    // 'x' in place. A field added to NESTED must be added here too.
    const { singleQueryBindings, rowOverrides, metrics, defaultFormat, queryBuilderState, ...settings } =
      value
    // NESTED has no needed member, so for a record it gives an object, if perhaps an empty one.
    // The other settings arrive here as they were stored and rely on the normalizer.
    return normalizeScorecardConfig({ ...settings, ...NESTED.read(value) })
  },
}
