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
  'visualType' | 'dimensionColumn' | 'dateBuckets' | 'crossFilterTarget' | 'crossFilterRows'
>

/** Tiles on different tables may spell a field differently. */
const keyOf = (field: string): string => field.toLowerCase()

/** An empty value lifts the field's filter. */
export const setFilter = (filters: Filters, filter: Filter): Filters => {
  const next = new Map(filters)
  if (filter.value) next.set(keyOf(filter.field), filter)
  else next.delete(keyOf(filter.field))
  return next
}

/** A chart of months has no "2024": a date filter means only dates that are grouped the same way. */
export const selectedValue = (
  filters: Filters,
  { field, dateBucket }: BriefcaseDimension,
): string | undefined => {
  const filter = filters.get(keyOf(field))
  return filter?.dateBucket === dateBucket ? filter?.value : undefined
}

export const toggleFilter = (filters: Filters, filter: Filter): Filters =>
  setFilter(filters, selectedValue(filters, filter) === filter.value ? { ...filter, value: '' } : filter)

export const dimensionOf = ({ dateBuckets }: Tile, field: string): BriefcaseDimension =>
  dateBuckets?.find((dimension) => dimension.field === field) ?? { field }

/** The selected value of the field that the tile's own marks filter by. */
export const ownSelection = (tile: Tile, filters: Filters): string | undefined =>
  tile.dimensionColumn ? selectedValue(filters, dimensionOf(tile, tile.dimensionColumn)) : undefined

/** The columns by which the file can narrow a tile. The figures of most visuals are fixed. */
const listNarrowingColumns = ({ visualType, dimensionColumn, crossFilterRows }: Tile): string[] => {
  const [mark] = crossFilterRows ?? []
  const isNarrowed = mark !== undefined || visualType === 'pivot_grid' || visualType === 'scatter'
  return [...Object.keys(mark?.dimensions ?? {}), ...(isNarrowed && dimensionColumn ? [dimensionColumn] : [])]
}

interface Narrowing {
  column: string
  value: string
}

/** What the filters mean for a tile: those that narrow it, and the fields of the others, which it has to name. */
export const followFilters = (
  tile: Tile,
  filters: Filters,
): { followed: Narrowing[]; unfollowed: string[] } => {
  const columns = tile.crossFilterTarget === false ? [] : listNarrowingColumns(tile)
  const followed: Narrowing[] = []
  const unfollowed: string[] = []
  for (const { field, dateBucket, value } of filters.values()) {
    const column = columns.find((name) => keyOf(name) === keyOf(field))
    if (column !== undefined && dimensionOf(tile, column).dateBucket === dateBucket)
      followed.push({ column, value })
    else unfollowed.push(field)
  }
  return { followed, unfollowed }
}

/** The selected value of a tile that can be narrowed by one column only. */
export const followedSelection = (tile: Tile, filters: Filters): string | undefined =>
  followFilters(tile, filters).followed[0]?.value

/** Columns called "User" or "Host" are left out as possible secrets: the category replaces them. */
export const labelOf = (tile: Tile, { dimensions, category }: BriefcaseCrossFilterRow, field: string) => {
  if (Object.hasOwn(dimensions, field)) return dimensions[field]
  return field === tile.dimensionColumn ? category.split(LEVEL_SEPARATOR)[0] : undefined
}

/** The marks that pass the filters, in their order; nothing when no filter concerns the chart. */
export const narrowRows = (tile: Tile, filters: Filters): BriefcaseCrossFilterRow[] | undefined => {
  const { followed } = followFilters(tile, filters)
  return followed.length > 0
    ? tile.crossFilterRows?.filter((row) =>
        followed.every(({ column, value }) => labelOf(tile, row, column) === value),
      )
    : undefined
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
