import { renderChartTile } from '@/briefcase/charts/chartTile'
import { classes, html } from '@/briefcase/elements'
import { followFilters } from '@/briefcase/filters'
import { clamp } from '@/shared/clamp'
import { describeUnfollowed } from '@/shared/insights/engine/rows/followCrossFilters'
import type { InsightVisualType } from '@/shared/insights/visualType'
import { renderCalendarTile } from './calendarTile'
import { renderDecompTile } from './decompTile'
import { renderGeoStaticTile } from './geoStaticTile'
import { renderKpiTile } from './kpiTile'
import { renderPivotTile } from './pivotTile'
import { renderScorecardTile } from './scorecardTile'
import type { TileView } from './tileView'

/** All other types are charts. */
const RENDERERS: Partial<Record<InsightVisualType, (view: TileView) => HTMLElement>> = {
  kpi: renderKpiTile,
  scorecard: renderScorecardTile,
  pivot_grid: renderPivotTile,
  decomp: renderDecompTile,
  calendar: renderCalendarTile,
  geo_region: renderGeoStaticTile,
  geo_points: renderGeoStaticTile,
}

export const renderTile = (view: TileView): HTMLElement => {
  const { tile, page } = view
  const title = tile.title || 'Visual'
  const render = RENDERERS[tile.visualType] ?? renderChartTile
  const { followed, unfollowed } = followFilters(tile, page.filters)
  const isFiltered = followed.length > 0
  const notes = [tile.subtitle, describeUnfollowed(unfollowed)].filter(Boolean).join(' · ')
  return html(
    'section',
    {
      class: classes('bf-tile', isFiltered && 'bf-tile--filtered'),
      'aria-label': title,
      style: `--columns: ${clamp(tile.colSpan || 6, 2, 12)}; --rows: ${tile.rowSpan === 2 ? 2 : 1}`,
    },
    html(
      'div.bf-tile-header',
      html('div', html('h2.bf-tile-title', { title }, title), notes && html('p.bf-tile-subtitle', notes)),
      isFiltered && html('span.bf-tile-badge', 'Filtered'),
    ),
    html('div.bf-tile-body', render(view)),
  )
}
