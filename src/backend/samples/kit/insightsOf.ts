import { makeDashboardInsight } from './dashboards'
import {
  makeCalendarInsight,
  makeChartInsight,
  makeDecompInsight,
  makeGeoInsight,
  makeKpiInsight,
  makePivotInsight,
} from './insights'
import { itemIdsOf } from './itemIds'
import { makeScorecardInsight } from './scorecards'

/** What makes a sample's insights: each from the name that its id ends with, and what it shows. */
export const insightsOf = (slug: string) => {
  const { insight: idOf } = itemIdsOf(slug)
  const named =
    <Options, Insight>(make: (id: string, options: Options) => Insight) =>
    (name: string, options: Options): Insight =>
      make(idOf(name), options)
  return {
    kpi: named(makeKpiInsight),
    chart: named(makeChartInsight),
    map: named(makeGeoInsight),
    pivot: named(makePivotInsight),
    calendar: named(makeCalendarInsight),
    tree: named(makeDecompInsight),
    scorecard: named(makeScorecardInsight),
    dashboard: named(makeDashboardInsight),
  }
}
