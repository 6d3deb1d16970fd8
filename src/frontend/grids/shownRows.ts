/*
 * Chooses which loaded rows a grid shows: indexes are worked out for a sort or an active filter,
 * while otherwise the row count is enough.
 */
import type { RowValues } from '@/shared/data/cellValue'
import type { GridQueryTransform } from '@/shared/grid/gridQueryTransform'
import { shownRowIndexes } from '@/shared/grid/rows/shownRowIndexes'
import { chosenRows, everyRow, type RowPlaces } from './body/rowPlaces'
import { hasActiveFilter } from './results/resultsView'

export const shownRows = (rows: RowValues[], transform: GridQueryTransform): RowPlaces =>
  transform.sorting.length > 0 || hasActiveFilter(transform)
    ? chosenRows(shownRowIndexes(rows, transform))
    : everyRow(rows.length)
