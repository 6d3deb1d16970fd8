import type { LoadedIndex } from '@/frontend/grids/body/rowPlaces'

/** It belongs to its row: sorting and filtering move it along. */
export interface ActiveCell {
  row: LoadedIndex
  columnName: string
  /** Its text stands in a box where parts of it can be selected. */
  isSelecting: boolean
}
