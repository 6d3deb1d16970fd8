import { renderChartTile } from '@/briefcase/charts/chartTile'
import { classes, emptyNote, html } from '@/briefcase/elements'
import { followFilters } from '@/briefcase/filters'
import { clamp } from '@/shared/clamp'
import { describeUnfollowed } from '@/shared/insights/engine/rows/followCrossFilters'
import { renderCalendarTile } from './calendarTile'
import { renderDecompTile } from './decompTile'
import { renderGeoStaticTile } from './geoStaticTile'
import { renderKpiTile } from './kpiTile'
import { renderPivotTile } from './pivotTile'
import { renderScorecardTile } from './scorecardTile'
import type { TileView } from './tileView'

const renderVisual = (view: TileView): HTMLElement => {
  switch (view.tile.visualType) {
    case 'kpi':
      return renderKpiTile(view)
    case 'scorecard':
      return renderScorecardTile(view)
    case 'pivot_grid':
      return renderPivotTile(view)
    case 'decomp':
      return renderDecompTile(view)
    case 'calendar':
      return renderCalendarTile(view)
    case 'geo_region':
    case 'geo_points':
      return renderGeoStaticTile(view)
    default:
      return view.tile.chartOption ? renderChartTile(view) : emptyNote('No visual data embedded.')
  }
}

export const renderTile = (view: TileView): HTMLElement => {
  const { tile, page } = view
  const title = tile.title || 'Visual'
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
      'div',
      'bf-tile-header',
      html(
        'div',
        '',
        html('h2', { class: 'bf-tile-title', title }, title),
        notes && html('p', 'bf-tile-subtitle', notes),
      ),
      isFiltered && html('span', 'bf-tile-badge', 'Filtered'),
    ),
    html('div', 'bf-tile-body', renderVisual(view)),
  )
}
