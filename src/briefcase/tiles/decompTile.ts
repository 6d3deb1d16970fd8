import { button, classes, emptyNote, html } from '@/briefcase/elements'
import { selectedValue } from '@/briefcase/filters'
import { clamp } from '@/shared/clamp'
import type {
  BriefcaseDecompLevel,
  BriefcaseDecompNode,
  BriefcaseDecompRoot,
} from '@/shared/exports/briefcaseBlocks'
import { select, type TileView } from './tileView'

type Card = BriefcaseDecompRoot | BriefcaseDecompNode

const describeShare = ({ percentOfParent, percentOfTotal }: Card): string => {
  if (percentOfParent !== null) return `${percentOfParent.toFixed(1)}% of parent`
  return percentOfTotal === null ? '' : `${percentOfTotal.toFixed(1)}% of total`
}

const renderFace = (card: Card): HTMLElement[] => [
  html(
    'span.bf-decomp-line',
    html('span', { title: card.label }, card.label),
    html('strong', card.valueFormatted),
  ),
  html(
    'span.bf-track',
    html('span', { style: `width: ${(clamp(card.barFraction, 0.03, 1) * 100).toFixed(1)}%` }),
  ),
  html('span.bf-decomp-share', describeShare(card)),
]

const renderNode = (
  view: TileView,
  { field, dateBucket }: BriefcaseDecompLevel,
  node: BriefcaseDecompNode,
) => {
  const filter = { field, dateBucket, value: node.filterValue }
  const isSelectable = view.isSource && !node.isOtherBucket
  const isSelected = isSelectable && selectedValue(view.page.filters, filter) === filter.value
  const look = classes(
    'bf-decomp-node',
    (node.isActive || isSelected) && 'bf-decomp-node--active',
    node.isNegative && 'bf-decomp-node--negative',
  )
  return isSelectable
    ? button(
        `${view.key} node ${node.id}`,
        { class: look, 'aria-pressed': isSelected },
        () => select(view, filter),
        ...renderFace(node),
      )
    : html('div', { class: look }, ...renderFace(node))
}

const renderColumn = (heading: string, nodes: HTMLElement[]): HTMLElement =>
  html('div.bf-decomp-column', html('h3.bf-decomp-heading', heading), ...nodes)

export const renderDecompTile = (view: TileView): HTMLElement => {
  const { decomp } = view.tile
  if (!decomp?.root) return emptyNote('No decomposition tree data available.')
  return html(
    'div.bf-decomp',
    { 'data-key': `${view.key} tree` },
    renderColumn(decomp.measureLabel || 'Root', [
      html('div.bf-decomp-node.bf-decomp-node--active', ...renderFace(decomp.root)),
    ]),
    ...decomp.levels.map((level) =>
      renderColumn(
        level.label || level.field,
        level.nodes.map((node) => renderNode(view, level, node)),
      ),
    ),
  )
}
