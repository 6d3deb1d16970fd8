import { classes, emptyNote, html, svg } from '@/briefcase/elements'
import type { BriefcaseKpi } from '@/shared/exports/briefcaseBlocks'
import { resolveAccent, type TileView } from './tileView'

const renderSparkline = (values: number[]): SVGElement => {
  const min = values.reduce((least, value) => Math.min(least, value))
  const span = values.reduce((most, value) => Math.max(most, value)) - min || 1
  const points = values.map((value, index) => {
    const x = 4 + (232 * index) / (values.length - 1)
    const y = 38 - (32 * (value - min)) / span
    return `${x.toFixed(1)},${y.toFixed(1)}`
  })
  return svg(
    'svg',
    { class: 'bf-kpi-sparkline', viewBox: '0 0 240 44', preserveAspectRatio: 'none', 'aria-hidden': true },
    svg('polyline', { points: points.join(' ') }),
  )
}

const renderCard = (view: TileView, kpi: BriefcaseKpi): HTMLElement => {
  const { title } = view.tile
  const { label, value, delta, deltaPositive, subtitle, accentColor, sparkline = [] } = kpi
  const isTitle = !label || label.toLowerCase() === title.toLowerCase()
  const tone = deltaPositive === undefined ? 'neutral' : deltaPositive ? 'positive' : 'negative'
  return html(
    'div.bf-kpi',
    { style: `--accent: ${resolveAccent(view, accentColor)}` },
    html('div.bf-kpi-stripe'),
    html('div', { class: classes('bf-kpi-label', isTitle && 'bf-kpi-label--title') }, label || title),
    html('div.bf-kpi-value', value),
    html(
      'div.bf-kpi-meta',
      delta && html(`span.bf-kpi-delta.bf-kpi-delta--${tone}`, delta),
      subtitle && html('span', subtitle),
    ),
    sparkline.length > 1 && renderSparkline(sparkline.map((point) => point.value)),
  )
}

export const renderKpiTile = (view: TileView): HTMLElement => {
  const { kpis = [] } = view.tile
  return kpis.length > 0
    ? html('div.bf-kpis', ...kpis.map((kpi) => renderCard(view, kpi)))
    : emptyNote('No KPI metrics available.')
}
