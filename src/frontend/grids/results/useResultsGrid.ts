/*
 * Derives all that a result grid shows from its result and its view state. Columns are described,
 * then narrowed to the visible ones and placed by their widths, while the typed filters are read
 * into plain ones. Sorting, filters and visible names form one transform, which goes two ways:
 * deferred, it picks the rows to show, and undeferred, it goes to the host through a report that
 * waits for typing to pause. The view itself belongs to the caller and is changed only through
 * setView.
 */
import {
  type Dispatch,
  type SetStateAction,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { placeColumns } from '@/frontend/common/grid/placedColumns'
import { describeColumns } from '@/frontend/grids/body/gridColumn'
import { chosenRows } from '@/frontend/grids/body/rowPlaces'
import { shownRows } from '@/frontend/grids/shownRows'
import type { SqlResultsGridProps } from '@/frontend/grids/sqlResultsGridProps'
import type { ResultsGridViewState } from '@/frontend/state/workbench/sql/resultsGridViewState'
import type { GridQueryTransform } from '@/shared/grid/gridQueryTransform'
import type { ActiveCell } from './activeCell'
import { hasActiveFilter, visibleColumnsOf } from './resultsView'
import { createTransformReport } from './transformReport'
import { readColumnFilters } from './typedFilters'
import { useColumnWidths } from './useColumnWidths'

/** Returns a function that sends a waiting report at once. */
const useTransformReport = (
  transform: GridQueryTransform,
  onChange: ((transform: GridQueryTransform) => void) | undefined,
): (() => void) => {
  // The report outlives many renders, so it calls the host's newest callback through this ref.
  const latest = useRef(onChange)
  useLayoutEffect(() => {
    latest.current = onChange
  })
  // Made once, with the first transform as the state that later ones are compared with.
  const [report] = useState(() => createTransformReport(transform, (next) => latest.current?.(next)))
  useEffect(() => report.update(transform), [report, transform])
  // Unmounting drops a report that still waits.
  useEffect(() => report.stop, [report])
  return report.flush
}

export interface ResultsGridProps extends SqlResultsGridProps {
  view: ResultsGridViewState
  setView: Dispatch<SetStateAction<ResultsGridViewState>>
}

/** What a result grid shows of its rows, for one list of columns. */
export const useResultsGrid = ({
  resultSet,
  columnSizingStorageKey,
  onViewStateChange,
  onQueryTransformChange,
  view,
  setView,
}: ResultsGridProps) => {
  const { rows } = resultSet
  const [active, setActive] = useState<ActiveCell>()
  const sizing = useColumnWidths(resultSet, columnSizingStorageKey)
  const { sorting, globalFilter, columnVisibility } = view

  const columns = useMemo(() => describeColumns(resultSet.columns, rows), [resultSet.columns, rows])
  const visibleColumns = useMemo(
    () => visibleColumnsOf(columns, { columnVisibility }),
    [columns, columnVisibility],
  )
  // A column that has no width yet gets 110.
  const placedColumns = useMemo(
    () => placeColumns(visibleColumns, ({ name }) => sizing.widths.get(name) ?? 110),
    [visibleColumns, sizing.widths],
  )
  // Only the readable filters reach the transform, and the others are kept as problems by column.
  const { columnFilters, problems } = useMemo(
    () => readColumnFilters(view.columnFilters, columns, rows),
    [view.columnFilters, columns, rows],
  )
  // The report compares sorting and filters by identity, so a render that changes neither must
  // hand on the same arrays.
  const transform = useMemo<GridQueryTransform>(
    () => ({
      sorting,
      columnFilters,
      globalFilter,
      visibleColumnNames: visibleColumns.map(({ name }) => name),
    }),
    [sorting, columnFilters, globalFilter, visibleColumns],
  )
  // The key that was typed shows before the rows are searched.
  const searched = useDeferredValue(transform)
  // One unreadable filter empties the grid, since rows that ignore it would look like its matches.
  const places = useMemo(
    () => (problems.size > 0 ? chosenRows([]) : shownRows(rows, searched)),
    [rows, searched, problems],
  )

  const flushTransformNow = useTransformReport(transform, onQueryTransformChange)
  // An effect event, so that a new callback from the host doesn't report an unchanged view again.
  const report = useEffectEvent((state: ResultsGridViewState) => onViewStateChange?.(state))
  useEffect(() => report(view), [view])

  // Merges into the newest view, so two changes in one event don't undo each other.
  const changeView = (change: Partial<ResultsGridViewState>) =>
    setView((previous) => ({ ...previous, ...change }))
  return {
    rows,
    view,
    changeView,
    // Sorting and hidden columns stay as they are.
    handleClearAllFilters: () => changeView({ globalFilter: '', columnFilters: [] }),
    isFiltered: problems.size > 0 || hasActiveFilter(searched),
    problems,
    searched,
    visibleColumns,
    placedColumns,
    sizing,
    places,
    active,
    setActive,
    flushTransformNow,
  }
}

export type ResultsGridState = ReturnType<typeof useResultsGrid>
