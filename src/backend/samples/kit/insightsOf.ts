import { makeDashboard } from './dashboards'
import { makeCalendar, makeChart, makeKpi, makeMap, makePivot, makeTree } from './insights'
import { itemIdsOf } from './itemIds'
import { makeScorecard } from './scorecards'

/** What makes a sample's insights: each from the name that its id ends with, and what it shows. */
export const insightsOf = (slug: string) => {
  const { insight: idOf } = itemIdsOf(slug)
  const named =
    <Options, Insight>(make: (id: string, options: Options) => Insight) =>
    (name: string, options: Options): Insight =>
      make(idOf(name), options)
  return {
    kpi: named(makeKpi),
    chart: named(makeChart),
    map: named(makeMap),
    pivot: named(makePivot),
    calendar: named(makeCalendar),
    tree: named(makeTree),
    scorecard: named(makeScorecard),
    dashboard: named(makeDashboard),
  }
}
