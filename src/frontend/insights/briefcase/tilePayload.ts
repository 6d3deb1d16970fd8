/*
 * Turns one visual into the data that the report shows for it. `buildBriefcaseTilePayload` picks a
 * builder by visual type; each runs the shared engine on the rows and filters, then copies the
 * results into plain fields, with numbers already formatted as text. Types without a builder of
 * their own go to `buildChartPayload`. Pivots and decomp trees also say by which values they can
 * be selected, if the setting asks for filters.
 */
import { resolvePrimaryColor } from '@/frontend/insights/charts/colors/resolveChartColors'
import { buildPivotSummary, describeKpi, resolveKpiColor } from '@/frontend/insights/exports/visualSummaries'
import type {
  BriefcaseCalendar,
  BriefcaseDecomp,
  BriefcaseGeoStatic,
  BriefcaseKpi,
  BriefcaseMetric,
  BriefcasePivot,
  BriefcaseScorecard,
} from '@/shared/exports/briefcaseBlocks'
import type { BriefcaseTile } from '@/shared/exports/briefcaseTile'
import { describeCut } from '@/shared/exports/cutTable'
import { normalizeCalendarConfig } from '@/shared/insights/configs/normalizeCalendarConfig'
import { normalizeDecompConfig } from '@/shared/insights/configs/normalizeDecompConfig'
import { buildCalendarHeatmapData } from '@/shared/insights/engine/calendar/buildCalendarHeatmapData'
import { isoMonthOf } from '@/shared/insights/engine/calendar/calendarDays'
import { formatCalendarNumber } from '@/shared/insights/engine/calendar/formatCalendarNumber'
import { buildDecompTree } from '@/shared/insights/engine/decomp/buildDecompTree'
import type { DecompNode } from '@/shared/insights/engine/decomp/decompTree'
import { formatDecompNumber } from '@/shared/insights/engine/decomp/formatDecompNumber'
import { buildKpiCards } from '@/shared/insights/engine/kpi/buildKpiData'
import { buildPivotMatrix } from '@/shared/insights/engine/pivot/buildPivotMatrix'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { buildScorecardResult } from '@/shared/insights/engine/scorecard/buildScorecardResult'
import {
  formatScorecardNumber,
  formatTargetDisplay,
} from '@/shared/insights/engine/scorecard/scorecardNumbers'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { describeGaps } from '@/shared/insights/engine/scorecard/statusTexts'
import { getPivotShelves } from '@/shared/insights/engine/shelf/effectiveLevels'
import { MISSING_NUMBER } from '@/shared/insights/numbers/numberFormats'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import { buildChartPayload } from './chartPayload'
import { type BriefcaseTileInput, describeSelection, type TileSetting } from './tileInput'

/**
 * The limits apply to the texts and to the raw numbers of a pivot alike, so that a cell and its
 * number stay in the same column.
 */
const PIVOT_EXTENT = { rows: 200, columns: 10, totals: true }
const MAP_ROWS = 50

/**
 * The colour of a card is resolved with its place and all the cards, so it can depend on the
 * others. An empty sparkline is left out.
 */
const buildKpis = ({ rows, encoding, filters }: BriefcaseTileInput, { theme }: TileSetting): BriefcaseKpi[] =>
  buildKpiCards(rows, encoding, filters).map((card, index, cards) => ({
    ...describeKpi(card),
    rawValue: card.value,
    accentColor: resolveKpiColor(card, index, cards, encoding, theme),
    ...(card.sparkline.length > 0 && { sparkline: card.sparkline }),
  }))

const buildPivot = (input: BriefcaseTileInput, { theme }: TileSetting): BriefcasePivot => {
  const { encoding } = input
  // Built once and handed on to the summary: the texts and the numbers are joined by place below,
  // so both must come from the same rows in the same order.
  const matrix = buildPivotMatrix(input.rows, encoding, input.filters)
  const summary = buildPivotSummary(input, theme, PIVOT_EXTENT, matrix)
  const { headers, rows: texts, totalsRow } = summary
  const hasRowField = getPivotShelves(encoding).rows.length > 0
  // If the summary holds 200 texts for 250 matrix rows, the last 50 are dropped. Subtotals, and
  // rows without a key, get no `dimensionKey`, so they can't become a value to filter by.
  return {
    headers,
    rows: matrix.rows
      .slice(0, texts.length)
      .map(({ id, cells, isSubtotal, depth, rowValues: [key] }, place) => ({
        id,
        cells: texts[place] ?? [],
        numericCells: cells.slice(0, PIVOT_EXTENT.columns),
        isSubtotal,
        depth,
        ...(hasRowField && !isSubtotal && key && { dimensionKey: key }),
      })),
    totalsRow,
    cut: describeCut(summary),
    showDataBars: encoding.pivotOptions?.showDataBars !== false,
    maxCellValue: matrix.maxCellValue,
    accentColor: resolvePrimaryColor(theme, encoding.colorConfig),
  }
}

/** Details that the user has switched off are left out of the file, not just hidden. */
const describeMetric = (metric: ScorecardMetricResult, config: ScorecardConfig): BriefcaseMetric => {
  const { id, name, perspectiveName, owner, note, status, attainmentPct, deltaVsTarget } = metric
  const write = (value: number | null) => formatScorecardNumber(value, metric.format, metric.unitSuffix)
  // A metric without a target is written as `MISSING_NUMBER`. It is compared with that text so
  // that the field is left out and no placeholder gets into the file.
  const target = formatTargetDisplay(metric)
  const gaps = describeGaps(metric)
  // An attainment of null stays null and doesn't become 0, while 87.6 is rounded to 88. A
  // difference of zero or more gets a plus sign; for a negative one the formatter writes the sign.
  return {
    id,
    name,
    ...(perspectiveName && { perspective: perspectiveName }),
    ...(config.showOwners && owner && { owner }),
    actualFormatted: write(metric.actual),
    ...(target !== MISSING_NUMBER && { targetFormatted: target }),
    attainmentPercent: attainmentPct === null ? null : Math.round(attainmentPct),
    ...(deltaVsTarget !== null && { deltaFormatted: (deltaVsTarget >= 0 ? '+' : '') + write(deltaVsTarget) }),
    status,
    ...(config.showNotes && note && { note }),
    ...(gaps && { gaps }),
  }
}

const buildScorecard = (input: BriefcaseTileInput): BriefcaseScorecard => {
  // The same normalized config computes the result and decides which details `describeMetric` may
  // write, so the two can't disagree about defaults.
  const config = normalizeScorecardConfig(input.scorecardConfig)
  // Besides the tile's own rows a scorecard gets the sources of its metrics, which is why it is
  // built even when `isUnread` is set.
  const result = buildScorecardResult({ ...input, config, resolvedSources: input.scorecardSources })
  const { exceeded, onTrack, atRisk, offTrack } = result.statusCounts
  return {
    overallScore: result.healthScore0to100,
    overallScoreText: result.healthScoreText,
    overallStatus: result.healthStatus,
    periodLabel: result.periodLabel,
    summaryCounts: { exceeded, onTrack, atRisk, offTrack },
    metrics: result.flatMetrics.map((metric) => describeMetric(metric, config)),
  }
}

const buildDecomp = (input: BriefcaseTileInput): BriefcaseDecomp => {
  const { encoding, classifiedFields } = input
  const config = normalizeDecompConfig(input.decompConfig)
  // The tree takes no filters, so the rows are filtered beforehand. Pivots and KPI cards pass the
  // filters to their engine instead.
  const tree = buildDecompTree({
    rows: filterRows(input.rows, input.filters),
    encoding,
    config,
    classifiedFields,
  })
  // Shared by the root and the nodes of every level. Formatting needs the whole tree, not just the
  // value.
  const describe = (node: DecompNode, field: string) => ({
    id: node.id,
    levelIndex: node.levelIndex,
    field,
    label: node.label,
    valueFormatted: formatDecompNumber(node.value, tree),
    value: node.value,
    percentOfParent: node.percentOfParent,
    percentOfTotal: node.percentOfTotal,
    barFraction: node.barFraction,
    isActive: node.isActive,
  })
  // The root has no parent, and its field is the first measure, or empty if there is none. Nodes
  // on one level share a parent, so `parentId` links each level to the node that was opened above
  // it.
  return {
    measureLabel: tree.measureLabel,
    root: { ...describe(tree.root, encoding.y[0]?.field ?? ''), parentId: null, levelIndex: 0 },
    levels: tree.levels.map(({ levelIndex, field, dateBucket, label, parent, nodes }) => ({
      levelIndex,
      field,
      ...(dateBucket !== 'raw' && { dateBucket }),
      label,
      nodes: nodes.map((node) => ({
        ...describe(node, field),
        parentId: parent.id,
        filterValue: node.rawValue,
        isNegative: node.isNegative,
        isOtherBucket: node.isOtherBucket,
      })),
    })),
  }
}

const buildCalendar = ({
  rows,
  encoding,
  filters,
  calendarConfig,
}: BriefcaseTileInput): BriefcaseCalendar => {
  const config = normalizeCalendarConfig(calendarConfig)
  // As with the decomp tree, the rows are filtered before the engine sees them.
  const model = buildCalendarHeatmapData({ rows: filterRows(rows, filters), encoding, config })
  const write = (value: number | null) => formatCalendarNumber(value, model)
  const { total, activeDays, dailyAverage, peakDay, longestStreak } = model.summary
  // The days come from the first grid. Without a grid the list is empty and the range has no
  // label.
  const [grid] = model.grids
  // A day without a value keeps its null and gets no text, so it can't be mistaken for a day with
  // 0. Without a peak day the label is left out, and a missing streak counts as 0 days.
  return {
    dateField: model.dateField,
    measureLabel: model.measureLabel,
    rangeLabel: grid?.label,
    cellShape: config.cellShape,
    colorRamp: config.colorRamp,
    summary: {
      totalFormatted: write(total),
      activeDays,
      dailyAverageFormatted: write(dailyAverage),
      ...(peakDay && { peakDayLabel: `${peakDay.date} (${write(peakDay.value)})` }),
      longestStreakDays: longestStreak?.days ?? 0,
    },
    days: (grid?.cells ?? []).map(({ date, value, level, isNegative }) => ({
      date,
      value,
      ...(value !== null && { valueFormatted: write(value) }),
      level,
      isNegative,
      isoMonth: isoMonthOf(date),
    })),
  }
}

const buildGeoStatic = (input: BriefcaseTileInput): BriefcaseGeoStatic | undefined => {
  const { light, dark, table } = input.map ?? {}
  // If the light picture is missing, the dark one serves for both modes. With neither, the tile
  // keeps its frame and has no map.
  const imageDataUrl = light ?? dark
  if (!imageDataUrl) return undefined
  const { headers = [], rows = [] } = table ?? {}
  // In a table of points the coordinates come before the value.
  const valueColumn = headers[2] === 'Longitude' ? 3 : 1
  // The count covers more than the list: 80 rows in the table and 20 left out of it make 100
  // places, of which 50 are listed.
  return {
    imageDataUrl,
    darkImageDataUrl: dark,
    alt: input.frame.title,
    caption: 'Offline static map snapshot',
    placeCount: rows.length + (table?.leftOut?.rows ?? 0),
    summaryRows: rows
      .slice(0, MAP_ROWS)
      .map((row) => ({ region: row[0] ?? '', valueFormatted: row[valueColumn] ?? '' })),
  }
}

/** What a visual shows, computed and formatted as in the window. */
export const buildBriefcaseTilePayload = (input: BriefcaseTileInput, setting: TileSetting): BriefcaseTile => {
  const { visualType } = input
  // Without notes the joined text is empty and becomes undefined, so there is no blank subtitle.
  const frame = { ...input.frame, subtitle: input.notes.join(' · ') || undefined }
  // The rows failed to load: a count of 0 would look like a real figure.
  if (input.isUnread && visualType !== 'scorecard') return { ...frame, visualType }
  switch (visualType) {
    case 'kpi':
      return { ...frame, visualType, kpis: buildKpis(input, setting) }
    case 'scorecard':
      return { ...frame, visualType, scorecard: buildScorecard(input) }
    case 'calendar':
      return { ...frame, visualType, calendar: buildCalendar(input) }
    case 'geo_region':
    case 'geo_points':
      return { ...frame, visualType, geoStatic: buildGeoStatic(input) }
    case 'pivot_grid': {
      const pivot = buildPivot(input, setting)
      if (pivot.rows.length === 0) return { ...frame, visualType }
      // Tiles are selected by their first dimension, so just the outermost row level is passed on.
      // It belongs to the `dimensionKey` of the rows, which is the first of their values.
      const shelves = getPivotShelves(input.encoding).rows.slice(0, 1)
      // Inner rows repeat the key of their outer level. `describeSelection` removes the duplicates
      // before it cuts the list.
      const keys = pivot.rows.flatMap(({ dimensionKey }) => dimensionKey ?? [])
      // When the setting is false, spreading it adds no fields.
      return { ...frame, visualType, pivot, ...(setting.isFilterable && describeSelection(shelves, keys)) }
    }
    case 'decomp': {
      const decomp = buildDecomp(input)
      const first = decomp.levels.slice(0, 1)
      // The gathered rest stands for several values, so it is no value that a filter could match.
      const values = first
        .flatMap(({ nodes }) => nodes)
        .flatMap((node) => (node.isOtherBucket ? [] : node.filterValue))
      return { ...frame, visualType, decomp, ...(setting.isFilterable && describeSelection(first, values)) }
    }
    default:
      return { ...frame, visualType, ...buildChartPayload(input, setting) }
  }
}
