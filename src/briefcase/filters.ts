import type { BriefcasePivotRow } from '@/shared/exports/briefcaseBlocks'
import type { BriefcasePayloadTile } from '@/shared/exports/briefcasePayload'
import type { BriefcaseCrossFilterRow, BriefcaseDimension } from '@/shared/exports/briefcaseTile'
import { LEVEL_SEPARATOR } from '@/shared/insights/engine/chart/levelLabels'

export interface Filter extends BriefcaseDimension {
  value: string
}

/** By field, in the order of the chips. */
export type Filters = ReadonlyMap<string, Filter>

type Tile = Pick<
  BriefcasePayloadTile,
  'dimensionColumn' | 'dateBuckets' | 'crossFilterTarget' | 'crossFilterRows'
>

/** An empty value lifts the field's filter. */
export const setFilter = (filters: Filters, filter: Filter): Filters => {
  const next = new Map(filters)
  if (filter.value) next.set(filter.field, filter)
  else next.delete(filter.field)
  return next
}

/** A chart of months has no "2024": a date filter applies only to tiles that group dates the same way. */
export const selectedValue = (
  filters: Filters,
  { field, dateBucket }: BriefcaseDimension,
): string | undefined => {
  const filter = filters.get(field)
  return filter?.dateBucket === dateBucket ? filter?.value : undefined
}

export const toggleFilter = (filters: Filters, filter: Filter): Filters =>
  setFilter(filters, selectedValue(filters, filter) === filter.value ? { ...filter, value: '' } : filter)

export const dimensionOf = ({ dateBuckets }: Tile, field: string): BriefcaseDimension =>
  dateBuckets?.find((dimension) => dimension.field === field) ?? { field }

/** The selected value of the field that the tile's own marks filter by. */
export const ownSelection = (tile: Tile, filters: Filters): string | undefined =>
  tile.dimensionColumn ? selectedValue(filters, dimensionOf(tile, tile.dimensionColumn)) : undefined

/** The same value, but nothing for a tile that ignores the filters. */
export const followedSelection = (tile: Tile, filters: Filters): string | undefined =>
  tile.crossFilterTarget === false ? undefined : ownSelection(tile, filters)

/** Columns called "User" or "Host" are left out as possible secrets: the category replaces them. */
export const labelOf = (tile: Tile, { dimensions, category }: BriefcaseCrossFilterRow, field: string) => {
  if (Object.hasOwn(dimensions, field)) return dimensions[field]
  return field === tile.dimensionColumn ? category.split(LEVEL_SEPARATOR)[0] : undefined
}

/** The marks that pass the filters, in their order; nothing when no filter concerns the chart. */
export const narrowRows = (tile: Tile, filters: Filters): BriefcaseCrossFilterRow[] | undefined => {
  const rows = tile.crossFilterRows ?? []
  const [first] = rows
  if (!first || tile.crossFilterTarget === false) return undefined
  const touching = [...filters.values()].filter(
    ({ field, dateBucket }) =>
      labelOf(tile, first, field) !== undefined && dimensionOf(tile, field).dateBucket === dateBucket,
  )
  if (touching.length === 0) return undefined
  return rows.filter((row) => touching.every(({ field, value }) => labelOf(tile, row, field) === value))
}

/** Subtotals have no key and are always kept. */
export const narrowPivotRows = (
  tile: Tile,
  rows: BriefcasePivotRow[],
  filters: Filters,
): BriefcasePivotRow[] => {
  const selected = followedSelection(tile, filters)
  return selected === undefined
    ? rows
    : rows.filter(({ dimensionKey = selected }) => dimensionKey === selected)
}
