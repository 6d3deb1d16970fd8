import { button, emptyNote, html, svg } from '@/briefcase/elements'
import { clamp } from '@/shared/clamp'
import type { BriefcaseMetric } from '@/shared/exports/briefcaseBlocks'
import type { TileView } from './tileView'

const RING = { cx: 23, cy: 23, r: 18 }
const CIRCUMFERENCE = 2 * Math.PI * RING.r

const PILLS = [
  ['all', 'All'],
  ['exceeded', 'Exceeded'],
  ['on_track', 'On Track'],
  ['at_risk', 'At Risk'],
  ['off_track', 'Off Track'],
] as const

const renderHealth = (score: number, text: string, periodLabel: string | undefined): HTMLElement =>
  html(
    'div.bf-sc-health',
    svg(
      'svg',
      { class: 'bf-sc-ring', width: 46, height: 46, 'aria-hidden': true },
      svg('circle', RING),
      svg('circle', {
        ...RING,
        'stroke-dasharray': CIRCUMFERENCE.toFixed(1),
        'stroke-dashoffset': (CIRCUMFERENCE * (1 - score / 100)).toFixed(1),
        transform: 'rotate(-90 23 23)',
      }),
    ),
    html('div', html('div.bf-sc-score', `${text}%`), html('div.bf-sc-note', periodLabel || 'Overall Health')),
  )

const renderMetric = (metric: BriefcaseMetric): HTMLElement => {
  const { name, perspective, owner, gaps, actualFormatted, targetFormatted, attainmentPercent, status } =
    metric
  const note = (text: string | undefined) => text && html('div.bf-sc-note', text)
  // There is a target, but the actual or some of its rows are missing.
  const isUnjudged = status === 'no_target' && targetFormatted !== undefined
  const filled = attainmentPercent === null ? 0 : clamp(attainmentPercent, 4, 100)
  return html(
    `li.bf-sc-row.bf-status--${status}`,
    html('div', html('div.bf-sc-name', name), note([perspective, owner].filter(Boolean).join(' · '))),
    html(
      'div.bf-sc-values',
      html('div.bf-sc-name', actualFormatted),
      note(targetFormatted && `Target: ${targetFormatted}`),
      note(gaps),
    ),
    html('div.bf-track', html('div', { style: `width: ${filled}%` })),
    html('span.bf-status', isUnjudged ? 'not scored' : status.replaceAll('_', ' ')),
  )
}

export const renderScorecardTile = ({ tile, page, key }: TileView): HTMLElement => {
  if (!tile.scorecard?.metrics) return emptyNote('No scorecard metrics available.')
  const { overallScore, overallScoreText, periodLabel, metrics } = tile.scorecard
  const chosen = page.scorecardStatusFilter.get(tile.id) ?? 'all'
  const visible = metrics.filter(({ status }) => chosen === 'all' || status === chosen)
  const pills = PILLS.map(([status, label]) =>
    button(
      `${key} ${status}`,
      { class: 'bf-sc-pill', 'aria-pressed': status === chosen },
      () => page.change({ scorecardStatusFilter: new Map(page.scorecardStatusFilter).set(tile.id, status) }),
      status === 'all' ? `${label} (${metrics.length})` : label,
    ),
  )
  return html(
    'div.bf-sc',
    html(
      'div.bf-sc-band',
      overallScore !== null && renderHealth(overallScore, overallScoreText, periodLabel),
      html('div.bf-sc-pills', ...pills),
    ),
    visible.length > 0
      ? html('ul.bf-sc-list', { style: `--count: ${visible.length}` }, ...visible.map(renderMetric))
      : emptyNote('No scorecard metrics match the active filter.'),
  )
}
