import { emptyNote, html, makePressable } from '@/briefcase/elements'
import { dimensionOf, narrowPivotRows, ownSelection } from '@/briefcase/filters'
import { getContrastingTextColor } from '@/shared/appearance/contrast'
import { clamp } from '@/shared/clamp'
import type { BriefcasePivot, BriefcasePivotRow } from '@/shared/exports/briefcaseBlocks'
import { resolveAccent, select, type TileView } from './tileView'

const renderBar = ({ showDataBars, maxCellValue }: BriefcasePivot, value: number | null | undefined) => {
  if (!showDataBars || !(maxCellValue > 0) || typeof value !== 'number') return undefined
  const width = clamp(Math.abs(value) / maxCellValue, 0, 1) * 88
  return html('span.bf-pivot-bar', { style: `width: ${width.toFixed(1)}%` })
}

const renderRow = (view: TileView, pivot: BriefcasePivot, row: BriefcasePivotRow): HTMLElement => {
  const { tile, page, key, isSource } = view
  const { id, cells, numericCells, isSubtotal, dimensionKey: value } = row
  const element = html(
    isSubtotal ? 'tr.bf-pivot-subtotal' : 'tr',
    ...cells.map((text, column) => html('td', renderBar(pivot, numericCells[column - 1]), text)),
  )
  if (isSource && tile.dimensionColumn && value) {
    const filter = { ...dimensionOf(tile, tile.dimensionColumn), value }
    element.classList.add('bf-clickable')
    element.classList.toggle('bf-row-active', ownSelection(tile, page.filters) === value)
    makePressable(element, `${key} row ${id}`, () => select(view, filter))
  }
  return element
}

/** In pixels, the room for a table that has a sheet's whole width. */
const SHEET_WIDTH = 1380

/** Paper can't be scrolled: a table that is too wide for its tile gets the sheet's width, and is set smaller beyond that. */
const showAllColumns = (box: HTMLElement): void => {
  const { scrollWidth, clientWidth } = box
  if (scrollWidth <= clientWidth) return
  box.closest<HTMLElement>('.bf-tile')?.style.setProperty('--columns', '12')
  box.style.setProperty('zoom', String(Math.min(1, SHEET_WIDTH / scrollWidth)))
}

export const renderPivotTile = (view: TileView): HTMLElement => {
  const { tile, page, key, onMount } = view
  const { pivot, heightPx = 360 } = tile
  if (!pivot?.headers.length) return emptyNote('No table rows available.')
  const rows = narrowPivotRows(tile, pivot.rows, page.filters)
  const totals = rows.length === pivot.rows.length && pivot.totalsRow
  const accent = resolveAccent(view, pivot.accentColor)
  const box = html(
    'div',
    {
      class: 'bf-pivot',
      'data-key': `${key} table`,
      // When no row can take the focus, the box does, so that the keyboard can scroll it.
      tabindex: view.isSource ? undefined : 0,
      style: `--accent: ${accent}; --on-accent: ${getContrastingTextColor(accent)}; --height: ${heightPx}px`,
    },
    html(
      'table',
      pivot.cut && html('caption', pivot.cut),
      html('thead', html('tr', ...pivot.headers.map((text) => html('th', { scope: 'col' }, text)))),
      html('tbody', ...rows.map((row) => renderRow(view, pivot, row))),
      totals && html('tfoot', html('tr', ...totals.map((text) => html('td', text)))),
    ),
  )
  if (page.isPrinted) onMount(() => void showAllColumns(box))
  return box
}
