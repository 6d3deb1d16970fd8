/*
 * Holds the kinds of insight that can be picked first and given a source later, as plain data: a
 * type, the texts to show and a tinted icon. Nothing here reacts to a choice, so that is up to the
 * reader of the list. The chart entry is the one without a hint, so a reader has to cope with a
 * missing one.
 */
import { CalendarDays, ChartColumn, GitFork, Sheet, Target } from 'lucide-react'
import type { Icon } from '@/frontend/ui/icon'
import { tinted } from '@/frontend/ui/tinted'
import type { InsightVisualType } from '@/shared/insights/visualType'

interface NewVisual {
  /**
   * One type can stand for a family: 'bar' is labelled "Chart / Map", and its description covers
   * line, donut, KPI card and geo map too.
   */
  visualType: InsightVisualType
  label: string
  description: string
  icon: Icon
  /** What to do next, once it is chosen without a source. */
  hint?: string
}

/** The kinds of insight that can be started before there are rows. */
export const NEW_VISUALS: NewVisual[] = [
  {
    visualType: 'bar',
    label: 'Chart / Map',
    description: 'Bar, line, donut, KPI card, or geo map',
    icon: tinted(ChartColumn, 'text-accent'),
  },
  {
    visualType: 'pivot_grid',
    label: 'Pivot View',
    description: 'Rows, columns, subtotals & data bars',
    icon: tinted(Sheet, 'text-mint-fg'),
    hint: 'Pivot View selected — pick any saved query or table below to open it directly as a Pivot Grid.',
  },
  {
    visualType: 'decomp',
    label: 'Decomp Tree',
    description: 'Interactive root-cause drilldown & smart splits',
    icon: tinted(GitFork, 'rotate-90 text-warm'),
    hint: 'Decomp Tree selected — pick any saved query or table below to explore root-cause breakdowns.',
  },
  {
    visualType: 'calendar',
    label: 'Activity Calendar',
    description: 'Year-at-a-glance daily heatmap & streak tracker',
    icon: tinted(CalendarDays, 'text-mint-fg'),
    hint: 'Activity Calendar selected — pick any saved query or table with a Date column below.',
  },
  {
    visualType: 'scorecard',
    label: 'Scorecard',
    description: 'Executive KPIs, targets, bullet gauges & health',
    icon: tinted(Target, 'text-accent'),
    hint: 'Scorecard selected — pick a query below, generate a Scorecard SQL query, or build a Multi-Metric scorecard across tables & worksheets.',
  },
]
