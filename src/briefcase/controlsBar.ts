/*
 * Builds the bar with a dropdown for each slicer and a removable chip for each active filter.
 * Controls never alter the filters they were drawn with: each makes a new map and hands it to the
 * page's change. Slicers and chips read the same map, so a filter set by clicking a mark can show
 * in both.
 */
import type { BriefcaseSlicer } from '@/shared/exports/briefcaseExport'
import type { BriefcasePayload } from '@/shared/exports/briefcasePayload'
import { button, html } from './elements'
import { type Filter, selectedValue, setFilter } from './filters'
import type { Page } from './pageState'

const renderSlicer = (slicer: BriefcaseSlicer, { filters, change }: Page): HTMLElement => {
  const { field, dateBucket, label, values } = slicer
  // Undefined when the field is filtered by another date grouping. No value is then preselected
  // and the dropdown shows "All", whose empty value lifts the filter when chosen.
  const selected = selectedValue(filters, slicer)
  const select = html(
    'select.bf-slicer-select',
    { 'aria-label': `Filter by ${label}`, 'data-key': `slicer ${field}` },
    new Option('All', ''),
    ...values.map((value) => new Option(value, value, false, value === selected)),
  )
  select.addEventListener('change', ({ target }) => {
    if (target instanceof HTMLSelectElement)
      change({ filters: setFilter(filters, { field, dateBucket, value: target.value }) })
  })
  return html('label.bf-slicer-pill', html('span.bf-slicer-label', `${label}:`), select)
}

/**
 * The field alone is enough to remove a filter, since there is at most one per field, whatever its
 * date grouping.
 */
const renderChip = ({ field, value }: Filter, { filters, change }: Page): HTMLElement =>
  html(
    'span.bf-filter-chip',
    html('span', `${field} = ${value}`),
    button(
      `chip ${field}`,
      { class: 'bf-chip-remove', 'aria-label': `Clear filter ${field}` },
      () => change({ filters: setFilter(filters, { field, value: '' }) }),
      '×',
    ),
  )

export const renderControlsBar = (payload: BriefcasePayload, page: Page): HTMLElement | undefined => {
  // Switching slicers off hides only the dropdowns. Chips still appear, so filters set by clicks
  // can be seen and cleared.
  const slicers = payload.includeSlicers === false ? [] : (payload.slicers ?? [])
  const chips = Array.from(page.filters.values(), (filter) => renderChip(filter, page))
  if (slicers.length === 0 && chips.length === 0) return undefined
  const clearFilters = () => page.change({ filters: new Map() })
  return html(
    'section.bf-controls-bar.bf-no-print',
    { 'aria-label': 'Filters' },
    slicers.length > 0 && html('div.bf-slicer-group', ...slicers.map((one) => renderSlicer(one, page))),
    chips.length > 0 &&
      html('div.bf-chips-group', ...chips, button('clear', { class: 'bf-clear-btn' }, clearFilters, 'Clear')),
  )
}
