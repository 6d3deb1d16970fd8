/*
 * Rates how well each visual suits one set of facts about the chosen fields. Each rating is a pure
 * function from EncodingFacts to a VisualFit, and VISUAL_FITS finds it by visual type. The scores
 * share one scale and count by comparison, so changing one number can change which visual comes
 * out on top. Compatibility and score are worked out separately: a visual that does not fit may
 * still score above 0.
 */
import type { InsightVisualType } from '@/shared/insights/visualType'
import type { EncodingFacts } from './encodingFacts'

/** How well a visual fits, 0 to 99, and why. */
export interface VisualFit {
  compatible: boolean
  score: number
  reason: string
}

type Rate = (facts: EncodingFacts) => VisualFit

/**
 * 8 itself still counts as few. On an uncoloured category axis with a measure, 8 values favour the
 * vertical bar, 92 to 84, and 9 the horizontal one, 94 to 82.
 */
const FEW = 8

const rateBar: Rate = ({ hasCategory, hasColor, yCount, isCategoryX, isDateX, distinctX }) => {
  // Colour is tested first, so the number of categories no longer matters then, and stacked_bar
  // leads with 95.
  const forCategories = hasColor ? 78 : distinctX > FEW ? 82 : 92
  return {
    compatible: hasCategory || yCount > 0,
    score: yCount === 0 ? 15 : isCategoryX ? forCategories : isDateX ? 74 : 55,
    reason: isCategoryX ? 'Clear comparison across categories' : 'Compare aggregated values',
  }
}

/**
 * A category without a measure gets 60 here but 15 as a vertical bar.
 */
const rateHorizontalBar: Rate = ({ hasCategory, yCount, isCategoryX, distinctX }) => ({
  compatible: hasCategory || yCount > 0,
  score: isCategoryX && yCount > 0 ? (distinctX > FEW ? 94 : 84) : hasCategory ? 60 : 15,
  reason: distinctX > FEW ? 'Ideal for many or long category labels' : 'Clean ranked horizontal comparison',
})

/**
 * Colour beside a category is enough to be compatible, but without a measure the score stays at
 * 10.
 */
const rateStackedBar: Rate = ({ hasCategory, hasColor, yCount }) => ({
  compatible: hasCategory && (hasColor || yCount >= 2),
  score: hasCategory && hasColor && yCount > 0 ? 95 : hasCategory && yCount >= 2 ? 86 : 10,
  reason: hasColor ? 'Compares totals and part-to-whole breakdown by color' : 'Requires Color or 2+ Measures',
})

/**
 * Makes the ratings of line and area. A date axis is tested before hasCategory, so the second
 * number is for other axes.
 */
const rateTrend =
  (overTime: number, otherwise: number, timeReason: string, otherReason: string): Rate =>
  ({ hasCategory, yCount, isDateX }) => ({
    compatible: hasCategory && yCount > 0,
    score: yCount === 0 ? 10 : isDateX ? overTime : hasCategory ? otherwise : 10,
    reason: isDateX ? timeReason : otherReason,
  })

/**
 * Makes the ratings of pie and donut. A date axis rules them out; more than 8 categories do not,
 * they just lower the score to 58.
 */
const rateShares =
  (best: number): Rate =>
  ({ hasCategory, yCount, isCategoryX, isDateX, distinctX }) => ({
    compatible: hasCategory && !isDateX && yCount > 0,
    score: isCategoryX && yCount > 0 ? (distinctX <= FEW ? best : 58) : 10,
    reason:
      distinctX > FEW
        ? 'Auto-groups into Top 8 + Other for clean proportions'
        : 'Shows share of total across categories',
  })

const rateScatter: Rate = ({ hasCategory, yCount, isMeasureX, measureCount }) => {
  // Without this pair, two measures on Y reach 95 only if there is no category.
  const isMeasureByMeasure = isMeasureX && yCount > 0
  return {
    compatible: isMeasureByMeasure || yCount >= 2 || measureCount >= 2,
    score: isMeasureByMeasure || (!hasCategory && yCount >= 2) ? 95 : measureCount >= 2 ? 50 : 10,
    reason: 'Reveals correlation & outliers between two measures',
  }
}

/**
 * A category or a second measure lowers 96 to 65. With nothing on Y, measureCount alone keeps it
 * compatible, at 20.
 */
const rateKpi: Rate = ({ hasCategory, yCount, measureCount }) => ({
  compatible: yCount > 0 || measureCount > 0,
  score: !hasCategory && yCount === 1 ? 96 : yCount > 0 ? 65 : 20,
  reason: 'Headline metric with optional comparison & sparkline',
})

const ratePivotGrid: Rate = ({ hasCategory, yCount, fieldCount }) => ({
  compatible: fieldCount > 0,
  score: !hasCategory && yCount === 0 ? 75 : 70,
  reason: 'Exact numbers with row/column subtotals and grand total',
})

const rateGeoPoints: Rate = ({ hasCoordinates }) => ({
  compatible: hasCoordinates,
  score: hasCoordinates ? 97 : 0,
  reason: hasCoordinates
    ? 'Plot exact Latitude & Longitude pins or clusters offline'
    : 'Requires Latitude and Longitude fields',
})

/**
 * Both scores for a place stay below the 97 of geo_points, so exact coordinates win over place
 * names.
 */
const rateGeoRegion: Rate = ({ hasPlace, isPlaceX, hasPlaceOnMap }) => ({
  compatible: hasPlace,
  score: hasPlace ? (isPlaceX || hasPlaceOnMap ? 96 : 80) : 0,
  reason: hasPlace
    ? 'Offline choropleth or bubble map for Country/State/ZIP/City'
    : 'Requires Country, State, Postal Code, or City field',
})

const rateDecomp: Rate = (facts) => {
  const { yCount, measureCount, explainCount } = facts
  if (explainCount === 0) {
    return { compatible: false, score: 0, reason: 'Requires at least 1 Explain By dimension' }
  }
  // One measure and two bound explain fields, with no date on X, already describe a breakdown.
  const isSplit = yCount === 1 && !facts.isDateX && facts.boundExplainCount >= 2
  // Fewer than three categorical columns count as another use too, so isOpen needs at least three.
  const hasOtherUse =
    facts.hasCategory || facts.hasCoordinates || facts.hasPlace || facts.hasDate || facts.categoricalCount < 3
  const isOpen = !hasOtherUse && (yCount > 0 || measureCount > 0)
  return {
    compatible: true,
    score: isSplit || isOpen ? 96 : yCount > 0 && explainCount >= 2 ? 88 : 74,
    reason: 'Interactive root-cause drilldown with local Smart Splits',
  }
}

const rateCalendar: Rate = ({ hasDate, hasManyDates, hasColor, yCount, isDateX, isDailyX, distinctX }) => {
  if (!hasDate && !isDateX) {
    return { compatible: false, score: 0, reason: 'Requires at least 1 Date or Timestamp field' }
  }
  // Without a measure, 14 distinct dates on X are enough for 99; 13 give 88 unless hasManyDates
  // holds.
  const countsDays = yCount === 0 && (hasManyDates || (isDateX && distinctX >= 14))
  // With a measure the rival is the line at 98: 60 daily values lift the calendar to 99, 59 leave
  // it at 88.
  const showsDays = isDateX && isDailyX && distinctX >= 60 && yCount <= 1 && !hasColor
  return {
    compatible: true,
    score: countsDays || showsDays ? 99 : 88,
    reason: 'Daily activity calendar with streaks and an intensity scale',
  }
}

const rateScorecard: Rate = ({ isScorecard, hasCategorical, measureCount }) => ({
  compatible: true,
  score: isScorecard ? 99 : hasCategorical && measureCount > 0 ? 78 : 65,
  reason: isScorecard
    ? 'Executive KPI scorecard with health ring, bullet gauges & target tracking'
    : 'Track Actual vs Target KPIs from a query or Multi-Metric Composer',
})

/**
 * The Record type makes the compiler demand a rating for a new visual type.
 */
export const VISUAL_FITS: Record<InsightVisualType, Rate> = {
  bar: rateBar,
  horizontal_bar: rateHorizontalBar,
  stacked_bar: rateStackedBar,
  line: rateTrend(98, 62, 'Best for trends over time', 'Shows progression across X-axis'),
  area: rateTrend(90, 52, 'Emphasizes volume trend over time', 'Shows cumulative trend'),
  pie: rateShares(82),
  donut: rateShares(86),
  scatter: rateScatter,
  kpi: rateKpi,
  pivot_grid: ratePivotGrid,
  geo_points: rateGeoPoints,
  geo_region: rateGeoRegion,
  decomp: rateDecomp,
  calendar: rateCalendar,
  scorecard: rateScorecard,
}
