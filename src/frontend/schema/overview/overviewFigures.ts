/*
 * Builds the four figures of a strip for each of three roles from the stats of one database. Every
 * list is a plain value computed from its arguments, without state or effects. The lists share
 * small builders, so the number of tables and the row estimate read alike wherever they appear.
 * The developer list picks its last figure by what the database has, while the other two have
 * fixed places.
 */
import type { Figure } from '@/frontend/schema/FigureStrip'
import { countOf, plural } from '@/shared/counts'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { DatabaseOverviewStats as Stats } from './computeDatabaseOverviewStats'
import { formatCompactNumber, formatStorageBytes } from './formatFigures'

const figure = (label: string, count: number, subLabel: string): Figure => ({
  label,
  value: String(count),
  subLabel,
})

const tablesFigure = ({ tableCount, schemaCount, totalColumns }: Stats) =>
  figure('Tables', tableCount, `${countOf(schemaCount, 'schema')} · ${totalColumns} cols`)

/**
 * Leaves out the title and shows a dash where nothing is estimated, so that an unknown total isn't
 * taken for 0. A known one is shortened and keeps its full digits in the title: 3,000,000,000 has
 * the value "3.0B".
 */
const rowTotal = ({ hasRowEstimates, totalEstimatedRows: total }: Stats, noun: string) =>
  hasRowEstimates
    ? { value: formatCompactNumber(total), title: `${total.toLocaleString()} estimated ${noun}` }
    : { value: '—' }

const rowsFigure = (stats: Stats): Figure => ({
  label: 'Estimated Rows',
  ...rowTotal(stats, 'rows'),
  subLabel: stats.hasRowEstimates ? 'Across all tables' : 'Row counts unavailable',
})

/** What tells most of this database besides its tables. */
const chooseFourthKpi = ({ viewCount, routineCount, totalStorageBytes, totalIndexes }: Stats): Figure => {
  if (viewCount + routineCount > 0) {
    // A count of 0 stays in the array as 0 and is dropped by filter(Boolean) below: without views
    // but with 3 routines, only the part on routines is left, with no stray dot.
    const parts = [viewCount && countOf(viewCount, 'view'), routineCount && countOf(routineCount, 'routine')]
    return figure('Programmability', viewCount + routineCount, parts.filter(Boolean).join(' · '))
  }
  // A total of 0 passes on to the indexes, which are shown even if there are none.
  if (totalStorageBytes > 0)
    return { label: 'Storage', value: formatStorageBytes(totalStorageBytes), subLabel: 'Estimated footprint' }
  return figure('Indexes', totalIndexes, plural(totalIndexes, 'Defined index', 'Defined indexes'))
}

export const developerFigures = (stats: Stats): Figure[] => [
  tablesFigure(stats),
  rowsFigure(stats),
  figure('Relationships', stats.totalForeignKeys, plural(stats.totalForeignKeys, 'Foreign key constraint')),
  chooseFourthKpi(stats),
]

export const dbaFigures = (stats: Stats): Figure[] => {
  const { totalStorageBytes: bytes, totalIndexes, totalForeignKeys, viewCount, routineCount } = stats
  // The later spread replaces the subLabel of rowsFigure. With 0 bytes it spreads false, which
  // adds nothing, and the sub-label on rows stays.
  return [
    tablesFigure(stats),
    {
      ...rowsFigure(stats),
      ...(bytes > 0 && { subLabel: `${formatStorageBytes(bytes)} storage footprint` }),
    },
    figure('Indexes & FKs', totalIndexes, countOf(totalForeignKeys, 'foreign key')),
    figure(
      'Programmability',
      viewCount + routineCount,
      `${countOf(viewCount, 'view')} · ${countOf(routineCount, 'routine')}`,
    ),
  ]
}

export const analystFigures = (
  stats: Stats,
  insights: InsightRecord[],
  savedQueryCount: number,
): Figure[] => {
  const { tableCount, viewCount, hasRowEstimates } = stats
  // Whatever isn't a dashboard counts as a visual: 5 insights with 2 dashboards make 2 and 3.
  const dashboards = insights.filter(({ visualType }) => visualType === 'dashboard').length
  const kinds = `${countOf(dashboards, 'dashboard')} · ${countOf(insights.length - dashboards, 'visual')}`
  return [
    figure('Vuzuveru & Dashboards', insights.length, kinds),
    figure('Saved Queries', savedQueryCount, 'Reusable reports & visual queries'),
    figure(
      'Data Tables & Views',
      tableCount + viewCount,
      `${countOf(tableCount, 'table')} · ${countOf(viewCount, 'view')}`,
    ),
    {
      label: 'Total Records',
      ...rowTotal(stats, 'records'),
      subLabel: hasRowEstimates ? 'Across available datasets' : 'Record counts unavailable',
    },
  ]
}
