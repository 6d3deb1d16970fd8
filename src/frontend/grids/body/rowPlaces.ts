import { pickAt } from '@/shared/grid/rows/sortRowIndexes'

/** A row's place in the result as it came: what edits, exports and deletes take. */
export type LoadedIndex = number & { readonly of: 'loaded rows' }

/** A row's place on the screen, sorted and filtered: what selection and striping take. */
export type DisplayedPosition = number & { readonly of: 'displayed rows' }

const loadedIndex = (index: number) => index as LoadedIndex
export const displayedPosition = (position: number) => position as DisplayedPosition

/** The way from one place to the other. */
export interface RowPlaces {
  /** The displayed rows. */
  count: number
  loadedIndexAt: (position: DisplayedPosition) => LoadedIndex | undefined
  /** Nothing for a row that is filtered out. */
  positionOf: (index: LoadedIndex) => DisplayedPosition | undefined
  /** The displayed ones of the loaded rows, in their order. */
  pick: <Row>(rows: Row[]) => Row[]
}

const within = <Place extends number>(place: number, count: number, make: (place: number) => Place) =>
  place >= 0 && place < count ? make(place) : undefined

/** Rows that all are displayed as they came need no list of their own. */
export const everyRow = (count: number): RowPlaces => ({
  count,
  loadedIndexAt: (position) => within(position, count, loadedIndex),
  positionOf: (index) => within(index, count, displayedPosition),
  pick: (rows) => rows,
})

export const chosenRows = (indexes: number[]): RowPlaces => ({
  count: indexes.length,
  loadedIndexAt: (position) => {
    const index = indexes[position]
    return index === undefined ? undefined : loadedIndex(index)
  },
  positionOf: (index) => within(indexes.indexOf(index), indexes.length, displayedPosition),
  pick: (rows) => pickAt(rows, indexes),
})
