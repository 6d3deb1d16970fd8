/*
 * Lays out a query result: a toolbar with notes, filters, column choice and hand-offs above the
 * table of rows. The state lives in useResultsGrid, and the toolbar, the cell menu and the table
 * all read it and change it through changeView. Row indexes passed around here are those of the
 * loaded rows, while places tells which of them are displayed. Copies from the table and from the
 * menu share one notice, shown among the notes.
 */
import { Braces, ChartColumn, Copy, Download, ListFilter, Rows3, Search, Sheet } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import type { GridColumn } from '@/frontend/grids/body/gridColumn'
import type { LoadedIndex } from '@/frontend/grids/body/rowPlaces'
import { FilterBox } from '@/frontend/grids/FilterBox'
import { ResultsHeightButton } from '@/frontend/grids/ResultsHeightButton'
import { WorksheetButton } from '@/frontend/grids/WorksheetButton'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import { Button } from '@/frontend/ui/Button'
import { copyText } from '@/frontend/ui/clipboard/copyText'
import { cx } from '@/frontend/ui/cx'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { Toolbar } from '@/frontend/ui/Toolbar'
import { ColumnsMenu } from './ColumnsMenu'
import { ResultsNotes } from './ResultsNotes'
import { ResultsTable } from './ResultsTable'
import { countColumnFilters, withColumnFilter } from './resultsView'
import { copiedText, rowAsJson, rowAsTsv } from './rowText'
import { typedFilterFor } from './typedFilters'
import { useHandOffs } from './useHandOffs'
import { type ResultsGridProps, useResultsGrid } from './useResultsGrid'

const NOTICE_MS = 1500

/** Copies a text and says so for a moment, with the given words. */
const useCopiedNotice = () => {
  const [notice, setNotice] = useState<string>()
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // Clears a pending timer on unmount, so it does not set state afterwards.
  useEffect(() => () => clearTimeout(timer.current), [])
  const copyToClipboard = async (text: string, label: string) => {
    // A copy that did not succeed gives no notice.
    if (!(await copyText(text))) return
    // The earlier timer would cut the new notice short. With copies at 0 and 1000 ms it would end
    // the second notice at 1500 ms; cleared, the notice stays until 2500 ms.
    clearTimeout(timer.current)
    setNotice(label)
    timer.current = setTimeout(() => setNotice(undefined), NOTICE_MS)
  }
  return { notice, copyToClipboard }
}

export const ResultsGrid = (props: ResultsGridProps) => {
  const { resultSet, view, onVisualize } = props
  const { rows } = resultSet
  const { showColumnFilters, columnFilters } = view
  const grid = useResultsGrid(props)
  const { places, isFiltered, changeView, handleClearAllFilters, active, flushTransformNow } = grid
  // Both may be undefined, and their buttons and menu entries are then left out.
  const { handleExportClick, worksheets } = useHandOffs(props, grid)
  const { notice, copyToClipboard } = useCopiedNotice()
  // Counts towards the button's label and its highlight, so filters still show while their row of
  // inputs is closed.
  const filterCount = countColumnFilters(view)
  const results = useRef<HTMLDivElement>(null)
  const filterBox = useRef<HTMLInputElement>(null)
  // The SQL beside the results has a search of its own.
  useShortcut('CmdOrCtrl+F', () => {
    // Acts only while the focus is inside the results, the toolbar included.
    if (results.current?.contains(document.activeElement)) filterBox.current?.select()
  })
  // The active cell outlives a filter that hides its row, so the row counts as selected only while
  // it is displayed. The comparison is with undefined because position 0, the first row, is a
  // valid place.
  const selectedRow = active && places.positionOf(active.row) !== undefined ? rows[active.row] : undefined

  // Builds the context menu for one cell. The table calls it when the menu opens, so the entries
  // hold the row, the value and the filters of that moment.
  const menuOf = (index: LoadedIndex, column: GridColumn): MenuEntries => {
    const row = rows[index]
    // An index without a loaded row gives a menu without entries.
    if (!row) return []
    const value = column.read(row)
    // Undefined when the value cannot be put as a filter on this column; the filter entry is then
    // disabled.
    const filterText = typedFilterFor(value, column)
    return [
      {
        label: 'Copy Cell Value',
        icon: Copy,
        // Uses the same text as the copy shortcut and the copy button of the active cell in the
        // table.
        onSelect: () => copyToClipboard(copiedText(value, column.dataType), 'Copied cell'),
      },
      {
        label: 'Copy Row (TSV)',
        icon: Rows3,
        // Only visible columns are passed on, so hidden ones stay out of the copied row.
        onSelect: () => copyToClipboard(rowAsTsv(row, grid.visibleColumns), 'Copied row'),
      },
      {
        label: 'Copy Row (JSON)',
        icon: Braces,
        // Takes the visible columns too, as the TSV entry does.
        onSelect: () => copyToClipboard(rowAsJson(row, grid.visibleColumns), 'Copied JSON'),
      },
      { kind: 'separator' },
      {
        label: 'Filter by This Value',
        icon: ListFilter,
        disabled: filterText === undefined,
        // Sets the filter of this column among the present ones and opens the filter row, so that
        // the new text can be seen and edited. The empty text only satisfies the type, since the
        // entry is disabled while the filter text is undefined.
        onSelect: () =>
          changeView({
            columnFilters: withColumnFilter(columnFilters, column.name, filterText ?? ''),
            showColumnFilters: true,
          }),
      },
      { kind: 'separator' },
      worksheets && { label: 'Send Grid to Worksheet', icon: Sheet, onSelect: worksheets.openShown },
      worksheets && { label: 'Send Row to Worksheet', icon: Sheet, onSelect: () => worksheets.openRow(row) },
    ]
  }

  // The message in place of rows depends on why there are none: the first filter problem if there
  // is one, else that no row matches, else that the query returned nothing. The button to clear
  // filters goes with either of the first two as long as the grid is filtered.
  return (
    <div ref={results} className="flex h-full min-h-0 flex-col">
      <Toolbar aria-label="Results" size="small" wraps className="@container bg-subtle">
        {props.leftToolbar}
        <ResultsNotes
          grid={grid}
          isSqlAhead={props.sqlSyncedFromGrid}
          onRerun={props.onRerunQuery}
          copied={notice}
        />
        <span className="ml-auto flex min-w-0 items-center gap-0.5">
          <FilterBox
            ref={filterBox}
            label="Filter result rows"
            placeholder="Filter rows…"
            clearLabel="Clear search filter"
            icon={Search}
            value={view.globalFilter}
            onChange={(text) => changeView({ globalFilter: text })}
            onEnter={flushTransformNow}
            className="mr-1 w-36 shrink"
          />
          <Button
            size="small"
            variant="quiet"
            icon={ListFilter}
            title="Toggle per-column filter inputs"
            aria-pressed={showColumnFilters}
            iconWhen="compact"
            className={cx((showColumnFilters || filterCount > 0) && 'bg-pick')}
            onClick={() => changeView({ showColumnFilters: !showColumnFilters })}
          >
            {filterCount > 0 ? `Filter (${filterCount})` : 'Filter'}
          </Button>
          <ColumnsMenu grid={grid} names={resultSet.columns.map(({ name }) => name)} />
          {onVisualize && rows.length > 0 && (
            <Button
              size="small"
              variant="quiet"
              icon={ChartColumn}
              title="Visualize results in Vuzuveru"
              iconWhen="small"
              onClick={() => onVisualize()}
            >
              Visualize
            </Button>
          )}
          {worksheets && (
            <WorksheetButton
              title="Open results in Worksheet (local sandbox copy with Refresh)"
              iconWhen="narrow"
              onPull={worksheets.pull}
              shownCount={places.count}
              onOpenShown={worksheets.openShown}
              onOpenSelected={selectedRow && (() => worksheets.openRow(selectedRow))}
            />
          )}
          {handleExportClick && (
            <Button
              size="small"
              variant="quiet"
              icon={Download}
              title="Export"
              iconWhen="narrow"
              onClick={handleExportClick}
            >
              Export
            </Button>
          )}
          <ResultsHeightButton maximized={props.resultsMaximized} onToggle={props.onToggleMaximize} />
        </span>
      </Toolbar>
      <ResultsTable
        grid={grid}
        copy={copyToClipboard}
        menuOf={menuOf}
        empty={
          <p className="p-6 text-center text-secondary">
            {[...grid.problems.values()][0] ??
              (isFiltered ? 'No rows match your active filters.' : 'Query returned 0 rows.')}
            {isFiltered && (
              <Button size="small" className="ml-3" onClick={handleClearAllFilters}>
                Clear filters
              </Button>
            )}
          </p>
        }
      />
    </div>
  )
}
